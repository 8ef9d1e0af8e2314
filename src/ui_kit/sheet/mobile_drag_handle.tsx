import css from './bottom_sheet.module.css';

/** Shows that a sheet can be pulled down. */
export const MobileDragHandle = () => <div className={css.handle} data-sheet-grip />;
