import type { ReactNode } from 'react';
import { classes } from '~/ui_kit/elements/classes.ts';
import { t } from '~/ui_kit/translations/index.ts';
import css from './cell_frame.module.css';
import type { EditableCellStyle } from './cell_kind.ts';

/** The room around a cell's content. A property on a row's page says when it is empty; a grid's cell is blank. */
export const CellFrame = ({ style, children }: { style: EditableCellStyle; children?: ReactNode }) => (
  <div className={classes(css.frame, css[style])}>
    {children ||
      (isInRowDetail(style) && <span className={css.placeholder}>{t('grid.row.textPlaceholder')}</span>)}
  </div>
);

export const isInRowDetail = (style: EditableCellStyle): boolean =>
  style === 'desktopRowDetail' || style === 'mobileRowDetail';
