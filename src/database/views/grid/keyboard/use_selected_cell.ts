import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { isKeyboardCalled } from '~/platform/call_keyboard.ts';
import { useIsOnTop } from '~/ui_kit/stack/use_page.ts';
import { hasMouse } from '~/ui_kit/wide/is_wide.ts';
import type { FieldInfo } from '../../../core/fields/field_info.ts';
import type { RowInfo } from '../../../core/rows/row_info.ts';
import { keyFieldIn } from '../field/key_field.tsx';
import type { CellPlace } from './cell_steps.ts';

/** A cell by what it belongs to: it stays the same when rows and fields change places. */
export interface SelectedCell {
  /** Undefined in the header. */
  readonly rowId: string | undefined;
  readonly fieldId: string;
}

export interface Shown {
  readonly rows: readonly RowInfo[];
  readonly fields: readonly FieldInfo[];
}

/** The cell of a grid that the keys are in, or were in last. */
export function useSelectedCell(element: RefObject<HTMLElement | null>, shown: Shown) {
  const [selected, setSelected] = useState<SelectedCell>();
  // A cell can be selected some time after it was asked for.
  const latest = useRef(shown);
  latest.current = shown;
  const cellAt = ({ row, column }: CellPlace): SelectedCell => ({
    rowId: latest.current.rows[row]?.rowId,
    fieldId: latest.current.fields[column]?.field.id ?? '',
  });
  /** Undefined for a cell that isn't in the view. */
  const placeAt = ({ rowId, fieldId }: SelectedCell): CellPlace | undefined => {
    const row = latest.current.rows.findIndex((row) => row.rowId === rowId);
    const column = latest.current.fields.findIndex(({ field }) => field.id === fieldId);
    return (row < 0 && rowId !== undefined) || column < 0 ? undefined : { row, column };
  };

  /** Scrolls to a cell and gives it the keys. */
  const select = (cell: SelectedCell) => {
    // Drawn first, as it may be out of sight, or in a row that has just come.
    flushSync(() => setSelected(cell));
    const place = placeAt(cell);
    const drawn =
      place &&
      element.current?.querySelector<HTMLElement>(
        `[aria-rowindex="${place.row + 2}"] > [aria-colindex="${place.column + 1}"]`,
      );
    if (!drawn) return;
    focusOn(drawn);
    drawn.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  };
  // The field of a cell comes with the selection, which a mouse gives to the cell itself.
  // biome-ignore lint/correctness/useExhaustiveDependencies: another cell is selected
  useLayoutEffect(() => {
    const { activeElement } = document;
    if (activeElement?.matches('td') && element.current?.contains(activeElement)) focusOn(activeElement);
  }, [element, selected]);

  // Whoever has gone on elsewhere on the same page, as in the text around the grid, isn't taken back.
  const isLeft = useRef(false);
  useEffect(() => {
    const look = ({ target }: FocusEvent) => {
      const [focused, grid] = [target as Element, element.current!];
      if (layerOf(focused) === layerOf(grid)) isLeft.current = !grid.contains(focused);
    };
    document.addEventListener('focusin', look);
    return () => document.removeEventListener('focusin', look);
  }, [element]);

  const lastPlace = useRef<CellPlace>(undefined);
  const goBeside = useEffectEvent(() => {
    const place = selected && placeAt(selected);
    const { current: last } = lastPlace;
    lastPlace.current = place;
    if (place || !selected || !last) return;
    const { rows, fields } = shown;
    const row = Math.min(last.row, rows.length - 1);
    const column = Math.min(last.column, fields.length - 1);
    const beside = cellAt({ row, column });
    // What asked before the deletion may still be closing, and have the focus.
    if (document.activeElement === document.body && !isLeft.current) queueMicrotask(() => select(beside));
    else setSelected(beside);
  });
  // Who deletes the selected cell with its row or field goes on beside it.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the cell may have gone
  useLayoutEffect(() => goBeside(), [selected, shown.rows, shown.fields]);

  // Who deletes a row on its own page comes back to a place that is gone.
  const isOnTop = useIsOnTop();
  const resume = useEffectEvent(() => {
    const isLost = layerOf(document.activeElement) !== layerOf(element.current) && !isLeft.current;
    if (selected && isLost && hasMouse() && !isKeyboardCalled()) select(selected);
  });
  useEffect(() => {
    if (isOnTop) resume();
  }, [isOnTop]);

  /** For the cell in which something has got the focus. */
  const follow = (cell: Element, focused: Element) => {
    const next = cellAt(placeOf(cell));
    const isKnown = next.rowId === selected?.rowId && next.fieldId === selected?.fieldId;
    if (!isKnown) setSelected(next);
    if (focused === cell) focusOn(cell);
  };
  return { selected, select, cellAt, placeAt, follow };
}

const layerOf = (place: Element | null) => place?.closest('[data-layer]');

/** The selected cell has a field for the keys. */
const focusOn = (cell: Element): void =>
  (keyFieldIn(cell) ?? (cell as HTMLElement)).focus({ preventScroll: true });

export const placeOf = (cell: Element): CellPlace => ({
  row: Number(cell.parentElement?.ariaRowIndex) - 2,
  column: Number(cell.ariaColIndex) - 1,
});
