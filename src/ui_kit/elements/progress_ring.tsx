import { t } from '../translations/index.ts';
import css from './progress_ring.module.css';

/** Says that something is on its way and can't tell how long it takes. */
export function ProgressRing({ size = 36, stroke = 4 }: { size?: number; stroke?: number }) {
  const circle = { cx: size / 2, cy: size / 2, r: (size - stroke) / 2, pathLength: 100 };
  return (
    <svg
      className={css.ring}
      width={size}
      height={size}
      fill="none"
      stroke="currentColor"
      strokeWidth={stroke}
      strokeLinecap="round"
      role="progressbar"
      aria-label={t('editor.loading')}
    >
      <circle {...circle} className={css.track} />
      <circle {...circle} strokeDasharray="26 100" />
    </svg>
  );
}
