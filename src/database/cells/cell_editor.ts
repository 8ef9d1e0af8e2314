import { type ComponentType, createElement } from 'react';
import { logError } from '~/bridge/log.ts';
import { callKeyboard } from '~/platform/call_keyboard.ts';
import { openPopover } from '~/ui_kit/popover/open_popover.tsx';
import { isWide } from '~/ui_kit/wide/is_wide.ts';
import type { CellProps } from './cell_kind.ts';

/** Edits a cell beside it, in a wide window. */
export interface WideCellEditor {
  readonly Editor: ComponentType<CellProps>;
  readonly width: number;
  readonly maxHeight: number;
}

/** Edits what needs more room than its cell has. */
export interface CellEditor {
  readonly openSheet: (cell: CellProps) => Promise<void>;
  /** A phone never loads it. */
  readonly loadWide: () => Promise<WideCellEditor>;
  /** Whether one writes in the wide one as soon as it is open. */
  readonly beginsWithText?: boolean;
}

/** Opens a cell's editor: below the cell's place on the screen in a wide window, else in a sheet. Ends when it closes. */
export async function openCellEditor(editor: CellEditor, cell: CellProps, target: Element): Promise<void> {
  if (!isWide()) return editor.openSheet(cell);
  // People write at once, though the text that takes it may still have to be loaded.
  const endCall = editor.beginsWithText ? callKeyboard(cell.field.field.name) : undefined;
  const wide = await editor.loadWide().catch(logError);
  if (!wide) {
    // What can't be loaded has its sheet, which is there already.
    endCall?.();
    return editor.openSheet(cell);
  }
  const { Editor, width, maxHeight } = wide;
  await openPopover({
    // A cell may stand in a popover itself.
    asBarrier: true,
    target: () => (target.isConnected ? target : null),
    offset: { x: 0, y: 4 },
    surface: { inlineSize: width, maxBlockSize: maxHeight },
    label: cell.field.field.name,
    draw: () => createElement(Editor, cell),
  }).result;
}
