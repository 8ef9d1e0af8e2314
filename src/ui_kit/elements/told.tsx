import type { ReactNode } from 'react';
import css from './told.module.css';

/** Says to a screen reader what everybody else sees without words, each time that it changes. */
export const Told = ({ children }: { children: ReactNode }) => (
  <span className={css.told} aria-live="polite">
    {children}
  </span>
);
