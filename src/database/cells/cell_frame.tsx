import type { ReactNode } from 'react';
import { classes } from '~/ui_kit/elements/classes.ts';
import { t } from '~/ui_kit/translations/index.ts';
import type { TextKey } from '~/ui_kit/translations/text_keys.ts';
import css from './cell_frame.module.css';
import type { EditableCellStyle } from './cell_kind.ts';

/** The room around a cell's content. On a row's page an empty one says so; in a grid it is blank. */
export const CellFrame = ({ style, children }: { style: EditableCellStyle; children: ReactNode }) => (
  <div
    className={classes(css.frame, css[style])}
    data-empty={isInRowDetail(style) ? t(emptyText(style)) : undefined}
  >
    {children}
  </div>
);

export const isInRowDetail = (style: EditableCellStyle): boolean =>
  style === 'desktopRowDetail' || style === 'mobileRowDetail' || style === 'rowTitle';

/** What an empty cell on a row's page says. */
export const emptyText = (style: EditableCellStyle): TextKey =>
  style === 'rowTitle' ? 'grid.row.titlePlaceholder' : 'grid.row.textPlaceholder';
