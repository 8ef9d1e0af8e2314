import { type FocusEvent, type KeyboardEvent, type RefObject, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { isReversed } from '~/ui_kit/elements/is_reversed.ts';
import { isKeyWalk } from '~/ui_kit/stack/key_walk.ts';
import type { FieldInfo } from '../../../core/fields/field_info.ts';
import type { RowInfo } from '../../../core/rows/row_info.ts';
import { measures } from '../grid_measures.ts';
import { type CellPlace, stepFrom } from './cell_steps.ts';

/** A cell by what it belongs to: it stays the same when rows and fields change places. */
export interface FocusedCell {
  /** Undefined in the header. */
  readonly rowId: string | undefined;
  readonly fieldId: string;
}

interface CellFocus {
  /** The cell that has the focus, or something in it. It is drawn wherever the grid is scrolled to. */
  readonly focused: FocusedCell | undefined;
  /** Scrolls to a cell, gives it the focus, and returns it. */
  readonly focusCell: (place: CellPlace) => HTMLElement | undefined;
  /** For the grid: one stop of the Tab key, with arrow keys inside. */
  readonly handlers: {
    readonly tabIndex: number;
    readonly onKeyDown: (event: KeyboardEvent<HTMLElement>) => void;
    readonly onFocus: (event: FocusEvent<HTMLElement>) => void;
    readonly onBlur: (event: FocusEvent<HTMLElement>) => void;
  };
}

/** Lets people walk through the cells with the keyboard. */
export function useCellFocus(
  grid: RefObject<HTMLElement | null>,
  rows: readonly RowInfo[],
  fields: readonly FieldInfo[],
  /** While a row or field is dragged, the keys are the drag's. */
  isDragging: boolean,
): CellFocus {
  const [focused, setFocused] = useState<FocusedCell>();
  // A cell can get the focus some time after it was asked for.
  const latest = useRef({ rows, fields });
  latest.current = { rows, fields };
  const cellAt = ({ row, column }: CellPlace): FocusedCell => ({
    rowId: latest.current.rows[row]?.rowId,
    fieldId: latest.current.fields[column]?.field.id ?? '',
  });

  const focusCell = (place: CellPlace) => {
    // Drawn first, as it may be out of sight.
    flushSync(() => setFocused(cellAt(place)));
    const row = `[aria-rowindex="${place.row + 2}"]`;
    const cell = grid.current?.querySelector<HTMLElement>(`${row} > [aria-colindex="${place.column + 1}"]`);
    cell?.focus({ preventScroll: true });
    cell?.scrollIntoView({ block: 'nearest', inline: 'nearest' });
    return cell ?? undefined;
  };

  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    const { key, ctrlKey, metaKey, altKey, shiftKey } = event;
    const cell = cellAround(event.target as HTMLElement);
    // Keys that are pressed in a text are the text's own.
    if (!cell || cell !== event.target || isDragging || altKey || shiftKey) return;
    const page = Math.floor(document.documentElement.clientHeight / measures.rowHeight) - 3;
    const next = stepFrom(placeOf(cell), ctrlKey || metaKey ? `Control+${key}` : inReadingOrder(key), {
      rows: rows.length,
      columns: fields.length,
      page,
    });
    if (!next) return;
    event.preventDefault();
    focusCell(next);
  };

  const onFocus = ({ target, currentTarget }: FocusEvent<HTMLElement>) => {
    const cell = cellAround(target);
    if (cell) {
      const next = cellAt(placeOf(cell));
      const isKnown = next.rowId === focused?.rowId && next.fieldId === focused?.fieldId;
      if (!isKnown) setFocused(next);
    } else if (target === currentTarget && isKeyWalk()) {
      focusCell({ row: Math.min(0, rows.length - 1), column: 0 });
    }
  };

  const onBlur = ({ currentTarget, relatedTarget }: FocusEvent<HTMLElement>) => {
    if (!currentTarget.contains(relatedTarget)) setFocused(undefined);
  };

  return { focused, focusCell, handlers: { tabIndex: focused ? -1 : 0, onKeyDown, onFocus, onBlur } };
}

const cellAround = (element: Element) => element.closest<HTMLElement>('td, th');

const placeOf = (cell: HTMLElement): CellPlace => ({
  row: Number(cell.parentElement?.ariaRowIndex) - 2,
  column: Number(cell.ariaColIndex) - 1,
});

const inReadingOrder = (key: string) => {
  return (isReversed() && { ArrowLeft: 'ArrowRight', ArrowRight: 'ArrowLeft' }[key]) || key;
};
