import { type ReactNode, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react';
import { TapArea, type TapAreaProps } from '~/ui_kit/elements/tap_area.tsx';
import { showAboveSheet } from '~/ui_kit/sheet/show_above_sheet.ts';
import { hasMouse } from '~/ui_kit/wide/is_wide.ts';
import { isEditorForsaken } from './cell_editor.ts';
import { CellFrame, isInRowDetail } from './cell_frame.tsx';
import type { EditableCellProps, KeyedEditing } from './cell_kind.ts';
import css from './sheet_cell.module.css';

interface SheetCellProps extends EditableCellProps {
  /** Opens the editor, under a mouse beside the given place. Ends when it closes. */
  readonly onOpen: (place: Element, keyed?: KeyedEditing) => Promise<void> | void;
  /** For a cell that does something else when it is held. */
  readonly holding?: Partial<TapAreaProps>;
  readonly children: ReactNode;
}

/** A cell that isn't edited in its place. In a grid what is around it hands taps on; on a row's page it is a button. */
export function SheetCell({ field, style, ref, onOpen, holding, children }: SheetCellProps) {
  const place = useRef<HTMLDivElement>(null);
  const [opened, setOpened] = useState<symbol>();
  const isOpen = opened !== undefined;
  const open = async (keyed?: KeyedEditing) => {
    // The second of two quick clicks, while the editor is being loaded. But who types here has just called that off.
    if (isOpen && keyed?.typed === undefined && !isEditorForsaken()) return;
    const own = Symbol();
    setOpened(own);
    await onOpen(place.current!, keyed);
    setOpened((last) => (last === own ? undefined : last));
  };
  useLayoutEffect(() => {
    return isOpen && !hasMouse() ? showAboveSheet(place.current!) : undefined;
  }, [isOpen]);
  useImperativeHandle(ref, () => ({ requestFocus: (keyed) => void open(keyed) }));
  const frame = (
    <CellFrame ref={place} style={style} isOpen={isOpen}>
      {children}
    </CellFrame>
  );
  if (!isInRowDetail(style)) return frame;
  return (
    <TapArea
      className={css.button}
      // What an empty cell says isn't a text of the page.
      title={field.field.name}
      aria-haspopup="dialog"
      onTap={() => void open()}
      {...holding}
    >
      {frame}
    </TapArea>
  );
}
