import {
  type ClipboardEvent,
  type FocusEvent,
  type FormEvent,
  type KeyboardEvent,
  type RefObject,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { flushSync } from 'react-dom';
import { emptyField, isInOpenText } from '~/ui_kit/elements/open_text.ts';
import { isWide } from '~/ui_kit/wide/is_wide.ts';
import { emptyCell, keepCell, putIntoCell, textOfCell } from '../../../cells/cell_contents.ts';
import type { CellProps } from '../../../cells/cell_kind.ts';
import type { FieldInfo } from '../../../core/fields/field_info.ts';
import type { RowInfo } from '../../../core/rows/row_info.ts';
import { measures } from '../grid_measures.ts';
import { type CellPlace, isStep, type Step, stepFrom, steps } from './cell_steps.ts';
import { commandOf, type KeyCommand } from './grid_keys.ts';

/** A cell by what it belongs to: it stays the same when rows and fields change places. */
export interface SelectedCell {
  /** Undefined in the header. */
  readonly rowId: string | undefined;
  readonly fieldId: string;
}

/** What the keys ask of a cell on the screen. */
export interface KeyedCell {
  readonly cell: CellProps;
  readonly tap: () => void;
  readonly write: () => void;
  /** Ends the writing; the keys stay in the cell. */
  readonly stopWriting: () => void;
  readonly openMenu: () => void;
}

/** What cells tell the keys, and ask of them. It stays the same, and so draws none of them again. */
export interface CellKeys {
  readonly enter: (place: Element, cell: KeyedCell) => void;
  /** Goes from a cell to another one. */
  readonly go: (from: Element, step: Step) => void;
  /** Lets "undo" give back what the cell holds now. */
  readonly remember: (cell: CellProps) => void;
}

interface Grid {
  readonly rows: readonly RowInfo[];
  readonly fields: readonly FieldInfo[];
  /** While a row or field is dragged, the keys are the drag's. */
  readonly isDragging: boolean;
  /** Behind the last cell. */
  readonly onEnd: () => void;
}

interface Change {
  readonly at: SelectedCell;
  readonly giveBack: () => Promise<boolean>;
  isRefused?: boolean;
}

interface GridKeys {
  /** The cell that the keys are in, or were in last. It is drawn wherever the grid is scrolled to. */
  readonly selected: SelectedCell | undefined;
  /** Scrolls to a cell and gives it the keys. */
  readonly select: (place: CellPlace) => void;
  readonly keys: CellKeys;
  /** For the grid: it is one stop of the Tab key, and Enter or an arrow leads into its cells. */
  readonly handlers: object;
}

/** Lets people walk through the cells, fill and change them with keys. */
export function useGridKeys(element: RefObject<HTMLElement | null>, grid: Grid): GridKeys {
  const [selected, setSelected] = useState<SelectedCell>();
  // A cell can be selected some time after it was asked for.
  const latest = useRef(grid);
  latest.current = grid;
  const cellAt = ({ row, column }: CellPlace): SelectedCell => ({
    rowId: latest.current.rows[row]?.rowId,
    fieldId: latest.current.fields[column]?.field.id ?? '',
  });
  const placeAt = ({ rowId, fieldId }: SelectedCell): CellPlace => ({
    row: latest.current.rows.findIndex((row) => row.rowId === rowId),
    column: latest.current.fields.findIndex(({ field }) => field.id === fieldId),
  });

  const select = (place: CellPlace) => {
    // Drawn first, as it may be out of sight.
    flushSync(() => setSelected(cellAt(place)));
    const row = `[aria-rowindex="${place.row + 2}"]`;
    const cell = element.current?.querySelector<HTMLElement>(
      `${row} > [aria-colindex="${place.column + 1}"]`,
    );
    if (!cell) return;
    focusOn(cell);
    cell.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  };
  // The field of a cell comes with the selection, which a mouse gives to the cell itself.
  // biome-ignore lint/correctness/useExhaustiveDependencies: another cell is selected
  useLayoutEffect(() => {
    const { activeElement } = document;
    if (activeElement?.matches('td') && element.current?.contains(activeElement)) focusOn(activeElement);
  }, [element, selected]);

  const go = (from: Element, step: Step) => {
    const { rows, fields } = latest.current;
    const page = Math.floor(document.documentElement.clientHeight / measures.rowHeight) - 3;
    const next = stepFrom(placeOf(from), step, { rows: rows.length, columns: fields.length, page });
    if (next === 'start') element.current?.focus();
    else if (next === 'end') latest.current.onEnd();
    else select(next);
  };

  const cells = useRef(new WeakMap<Element, KeyedCell>()).current;
  const changed = useRef<Change[]>([]);
  const remember = (cell: CellProps) => {
    const at = { rowId: cell.row.rowId, fieldId: cell.field.field.id };
    changed.current = [...changed.current.slice(-99), { at, giveBack: keepCell(cell) }];
  };
  const undo = async () => {
    for (let last = changed.current.pop(); last; last = changed.current.pop()) {
      // Whoever takes back what was refused means nothing that was there before.
      if (!(await last.giveBack()) && !last.isRefused) continue;
      const place = placeAt(last.at);
      if (place.row >= 0 && place.column >= 0) select(place);
      return;
    }
  };
  const parts = useRef({ go, remember });
  parts.current = { go, remember };
  const [keys] = useState<CellKeys>(() => ({
    enter: (place, cell) => void cells.set(place, cell),
    go: (from, step) => parts.current.go(from, step),
    remember: (cell) => parts.current.remember(cell),
  }));

  const commands: Record<KeyCommand, (cell: KeyedCell) => void> = {
    write: (cell) => cell.write(),
    tap: (cell) => cell.tap(),
    empty: ({ cell }) => {
      remember(cell);
      emptyCell(cell);
    },
    undo: () => void undo(),
    menu: (cell) => cell.openMenu(),
    leave: () => element.current?.focus(),
    giveBack: (cell) => cell.stopWriting(),
  };

  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    const { target, currentTarget, key, nativeEvent } = event;
    if (grid.isDragging || nativeEvent.isComposing) return;
    if (target === currentTarget) {
      if (!/^(Enter|Arrow.*)$/.test(key)) return;
      event.preventDefault();
      const last = selected && placeAt(selected);
      const isThere = last && last.row >= 0 && last.column >= 0;
      return select(isThere ? last : { row: Math.min(0, grid.rows.length - 1), column: 0 });
    }
    const place = cellAround(target as Element);
    const isWriting = isText(target as Element);
    const command = place && (isWriting || hasKeys(place)) && commandOf(event, isWriting);
    if (!command) return;
    const cell = cells.get(place);
    // A field's name has keys of its own, as has what lifts a row.
    const isForAll = command in steps || command === 'leave';
    if ((!cell && !isForAll) || (key === ' ' && event.defaultPrevented)) return;
    event.preventDefault();
    if (isStep(command) && !(command === 'below' && !isWide())) go(place, command);
    // On a phone the key that ends a line puts its keyboard away.
    else if (isStep(command)) cell!.stopWriting();
    else commands[command](cell!);
  };

  /** The cell whose keys an event comes from, unless they write in it. */
  const keyedCell = (event: { target: EventTarget }) => {
    const place = cellAround(event.target as Element);
    return place && !isInOpenText(event) && hasKeys(place) ? cells.get(place)?.cell : undefined;
  };

  return {
    selected,
    select,
    keys,
    handlers: {
      tabIndex: 0,
      onKeyDown,
      onFocus: ({ target }: FocusEvent) => {
        const place = cellAround(target);
        if (!place) return;
        const next = cellAt(placeOf(place));
        const isKnown = next.rowId === selected?.rowId && next.fieldId === selected?.fieldId;
        if (!isKnown) setSelected(next);
        if (target === place) focusOn(place);
      },
      // The first letter on a cell.
      onInput: (event: FormEvent) => {
        const cell = keyedCell(event);
        if (cell) remember(cell);
      },
      onCopy: (event: ClipboardEvent) => {
        const cell = keyedCell(event);
        const text = cell && textOfCell(cell);
        if (!text) return;
        event.preventDefault();
        event.clipboardData.setData('text/plain', text);
      },
      onPaste: (event: ClipboardEvent) => {
        const cell = keyedCell(event);
        if (!cell) return;
        event.preventDefault();
        remember(cell);
        const pasted = changed.current.at(-1)!;
        void putIntoCell(cell, event.clipboardData.getData('text/plain')).then((isTaken) => {
          pasted.isRefused = !isTaken;
        });
      },
    },
  };
}

/** A text that is being written: one that waits for its first letter is none yet. */
const isText = (element: Element) =>
  element.matches(`textarea, input:not([type="checkbox"])`) && !element.hasAttribute(emptyField);

const cellAround = (element: Element) => element.closest<HTMLElement>('td, th');

/** Whether the keys are the cell's, not those of a button in it. */
const hasKeys = (place: Element) => {
  const { activeElement } = document;
  return (
    activeElement === place || (activeElement?.hasAttribute(emptyField) && place.contains(activeElement))
  );
};

const focusOn = (place: Element) =>
  (place.querySelector<HTMLElement>(`[${emptyField}]`) ?? (place as HTMLElement)).focus({
    preventScroll: true,
  });

const placeOf = (cell: Element): CellPlace => ({
  row: Number(cell.parentElement?.ariaRowIndex) - 2,
  column: Number(cell.ariaColIndex) - 1,
});
