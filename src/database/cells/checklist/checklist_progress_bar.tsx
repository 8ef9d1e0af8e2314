import css from './checklist_progress_bar.module.css';

interface ChecklistProgressBarProps {
  readonly taskCount: number;
  readonly doneCount: number;
  /** The share that is done, from 0 to 1. What another core says beyond them counts as the nearer one. */
  readonly percent: number;
}

/** A segment for each task, or one bar when there are too many to count at a glance. */
export function ChecklistProgressBar({ taskCount, doneCount, ...progress }: ChecklistProgressBarProps) {
  const percent = Math.min(1, Math.max(0, progress.percent));
  const isSegmented = taskCount > 0 && taskCount <= 5;
  const filled = isSegmented
    ? Array.from({ length: taskCount }, (_, index) => (index < doneCount ? 1 : 0))
    : [percent];
  return (
    <span className={css.progress} data-finished={doneCount === taskCount}>
      <span className={css.bar}>
        {filled.map((share, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: segments have no other identity
          <span key={index} className={css.segment}>
            <span className={css.fill} style={{ inlineSize: `${share * 100}%` }} />
          </span>
        ))}
      </span>
      <span className={css.percent}>{Math.round(percent * 100)}%</span>
    </span>
  );
}
