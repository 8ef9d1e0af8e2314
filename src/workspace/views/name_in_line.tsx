import css from './name_in_line.module.css';
import { type NamedView, viewName } from './view_icon.tsx';

/**
 * A page's name where a list has one line for it. A short remark in brackets at its end stays in sight, however long the
 * name is: only "(copy)" tells a copy from its original.
 */
export function NameInLine({ view }: { view: NamedView }) {
  const name = viewName(view);
  const [, start, remark] = /^(.+)( \([^()]{1,12}\))$/su.exec(name) ?? [];
  if (!remark) return name;
  return (
    <span className={css.name} dir="auto">
      <span className={css.start}>{start}</span>
      <span className={css.remark}>{remark}</span>
    </span>
  );
}
