import type { ClipboardEvent } from 'react';
import { emptyCell } from '../../../cells/cell_contents.ts';
import type { KeyedCell } from '../keyboard/grid_keys.ts';
import type { CellKeys } from '../keyboard/use_grid_keys.ts';
import { copyCell } from './copy_cell.ts';

interface ClipboardPlace extends Pick<CellKeys, 'paste'> {
  /** The cell that an event is for, unless its text is being edited. */
  readonly selectedCell: (event: ClipboardEvent) => KeyedCell | undefined;
  /** The cell whose text is open, if nothing was typed there yet. */
  readonly openedCell: (event: ClipboardEvent) => KeyedCell | undefined;
}

/** Copies, cuts and fills the cells of a grid. */
export const clipboardHandlers = ({ selectedCell, openedCell, paste }: ClipboardPlace) => ({
  onCopy: (event: ClipboardEvent) => {
    const keyed = selectedCell(event);
    if (keyed) void copyCell(keyed.cell, event.nativeEvent);
  },
  onCut: async (event: ClipboardEvent) => {
    const keyed = selectedCell(event);
    if (keyed && (await copyCell(keyed.cell, event.nativeEvent))) void emptyCell(keyed.cell);
  },
  // Before the open text takes the cells for its own words.
  onPasteCapture: (event: ClipboardEvent) => {
    const keyed = selectedCell(event);
    const opened = keyed ? undefined : openedCell(event);
    const { cell } = keyed ?? opened ?? {};
    if (!cell || !paste(cell, event.clipboardData, keyed ? 'cell' : 'text')) return;
    opened?.stopWriting();
    event.preventDefault();
    event.stopPropagation();
  },
});
