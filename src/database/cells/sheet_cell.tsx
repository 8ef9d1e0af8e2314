import { type ReactNode, useImperativeHandle } from 'react';
import { TapArea, type TapAreaProps } from '~/ui_kit/elements/tap_area.tsx';
import { CellFrame, isInRowDetail } from './cell_frame.tsx';
import type { EditableCellProps } from './cell_kind.ts';
import css from './sheet_cell.module.css';

interface SheetCellProps extends EditableCellProps {
  readonly onOpen: () => void;
  /** For a cell that does something else when it is held. */
  readonly holding?: Partial<TapAreaProps>;
  readonly children: ReactNode;
}

/** A cell that is edited in a sheet. In a grid the place around it hands taps on; on a row's page it is a button. */
export function SheetCell({ field, style, ref, onOpen, holding, children }: SheetCellProps) {
  useImperativeHandle(ref, () => ({ requestFocus: onOpen }));
  const frame = <CellFrame style={style}>{children}</CellFrame>;
  if (!isInRowDetail(style)) return frame;
  return (
    <TapArea
      className={css.button}
      // What an empty cell says isn't a text of the page.
      title={field.field.name}
      aria-haspopup="dialog"
      onTap={onOpen}
      {...holding}
    >
      {frame}
    </TapArea>
  );
}
