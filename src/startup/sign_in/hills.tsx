import css from './sign_in_screen.module.css';

/** Faint hills on the lower edge, behind everything. */
export const Hills = () => (
  <svg className={css.hills} viewBox="0 0 390 92" preserveAspectRatio="none" aria-hidden="true">
    <path
      opacity=".09"
      d="M0 26c18 6 32 7 52 4 34-5 46-11 84-12 40 0 54-1 82-10 24-8 50-9 74 0 36 14 56 26 98 23v61H0Z"
    />
    <path
      opacity=".1"
      d="M0 45c30-7 46-4 74-7 32-4 46-11 82-7 34 4 50 20 84 22 34 1 46-4 78-4 28-1 46-8 72-8v51H0Z"
    />
    <path opacity=".14" d="M0 62c36-1 60-3 92-1 42 3 66 12 108 10 40-2 62-9 100-9 36 0 56-2 90-2v32H0Z" />
  </svg>
);
