import css from './spaced_divider.module.css';

/** A line between the parts of a field's editor, with free height above and below. */
export const SpacedDivider = ({ space }: { space: number }) => (
  <hr className={css.divider} style={{ marginBlock: space }} />
);
