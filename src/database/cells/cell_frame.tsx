import type { ReactNode, Ref } from 'react';
import { classes } from '~/ui_kit/elements/classes.ts';
import { t } from '~/ui_kit/translations/index.ts';
import type { TextKey } from '~/ui_kit/translations/text_keys.ts';
import css from './cell_frame.module.css';
import type { EditableCellStyle } from './cell_kind.ts';

interface CellFrameProps {
  readonly style: EditableCellStyle;
  /** Whether the cell's editor is open beside it. */
  readonly isOpen?: boolean;
  readonly ref?: Ref<HTMLDivElement>;
  readonly children: ReactNode;
}

/** The room around a cell's content. On a row's page an empty one says so; in a grid it is blank. */
export const CellFrame = ({ style, isOpen = false, ref, children }: CellFrameProps) => (
  <div
    ref={ref}
    data-open={isOpen || undefined}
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
