import {
  type FocusEvent,
  type FormEvent,
  type KeyboardEvent,
  type RefObject,
  type SyntheticEvent,
  useEffect,
  useRef,
  useState,
} from 'react';
import { belongsToWord } from '~/platform/belongs_to_word.ts';
import { watchPresses } from '~/platform/watch_presses.ts';
import { keptWords } from '~/ui_kit/draft_text_field/draft.ts';
import { isInOpenText } from '~/ui_kit/elements/open_text.ts';
import { useIsOnTop } from '~/ui_kit/stack/use_page.ts';
import { hasMouse } from '~/ui_kit/wide/is_wide.ts';
import type { CellProps } from '../../../cells/cell_kind.ts';
import { idsOf, textPlaceOf } from '../../../cells/ids_of_cell.ts';
import type { TableHistory } from '../../history/table_history.ts';
import { clipboardHandlers } from '../clipboard/clipboard_handlers.ts';
import { holdsCells } from '../clipboard/holds_cells.ts';
import { pasteInto } from '../clipboard/paste_cells.ts';
import { isInWriting, keyFieldIn } from '../field/key_field.tsx';
import { putWords } from '../field/put_words.ts';
import type { Step } from './cell_steps.ts';
import {
  anywhere,
  behindCells,
  inOpenedText,
  inTable,
  inText,
  type KeyedCell,
  nameOfKey,
  onCell,
  type PressedKey,
} from './grid_keys.ts';
import { type SelectedCell, type Shown, useSelectedCell } from './use_selected_cell.ts';
import { useWalk } from './use_walk.ts';

/** What cells tell the keys, and ask of them. It stays the same, and so draws none of them again. */
export interface CellKeys {
  readonly enter: (place: Element, cell: KeyedCell) => void;
  /** Gives the keys to a cell. */
  readonly select: (cell: SelectedCell) => void;
  /** Goes from a cell to another one. */
  readonly go: (from: Element, step: Step) => void;
  /** Fills the cells from this one on, unless what is pasted into its text are words. Answers whether it does. */
  readonly paste: (cell: CellProps, pasted: DataTransfer, into: 'text' | 'cell') => boolean;
  /** Puts in words that were typed for a cell before it could take them, those behind a Tab into the next one. */
  readonly put: (cell: CellProps, words: string) => void;
  /** For keys beside the cells. Answers whether they are for the table as a whole, as to undo what was done there. */
  readonly press: (event: PressedKey) => boolean;
  /** The same for keys in the field behind the last cell. */
  readonly pressBehind: (event: PressedKey) => boolean;
}

interface Grid extends Shown {
  readonly history: TableHistory;
  /** While a row or field is dragged, the keys are the drag's. */
  readonly isDragging: boolean;
  /** It has a page of its own, and the keys that no text there has. */
  readonly hasPage: boolean;
  /** Behind the last cell. `below` names the field that somebody goes on with in a new row. */
  readonly onEnd: (below: string | undefined) => void;
}

interface GridKeys {
  /** The cell that the keys are in, or were in last. It is drawn wherever the grid is scrolled to. */
  readonly selected: SelectedCell | undefined;
  /** Scrolls to a cell and gives it the keys. */
  readonly select: (cell: SelectedCell) => void;
  readonly keys: CellKeys;
  /** For the grid: it is one stop of the Tab key, and Enter or an arrow leads into its cells. */
  readonly handlers: object;
}

/** Handles the keys of a grid. `grid_keys.ts` lists what each of them does. */
export function useGridKeys(element: RefObject<HTMLElement | null>, grid: Grid): GridKeys {
  const { selected, select, cellAt, placeAt, follow } = useSelectedCell(element, grid);
  const leave = () => element.current?.focus();
  const walk = useWalk(grid, { select, cellAt, leave });

  /** Shows what has changed, unless somebody has gone on elsewhere meanwhile. */
  const turn = async (way: 'undo' | 'redo') => {
    const { activeElement } = document;
    const hasPressed = watchPresses();
    const changed = await grid.history[way]();
    const isThere = !hasPressed() && [activeElement, document.body].includes(document.activeElement);
    if (changed && isThere) select(changed);
  };
  const table = { undo: () => void turn('undo'), redo: () => void turn('redo'), leave };
  const comeBack = () => (selected ? select(selected) : leave());
  const latest = useRef({ select, walk, table, comeBack });
  latest.current = { select, walk, table, comeBack };
  const cells = useRef(new WeakMap<Element, KeyedCell>()).current;
  const [keys] = useState<CellKeys>(() => ({
    enter: (place, cell) => void cells.set(place, cell),
    select: (cell) => latest.current.select(cell),
    go: (from, step) => latest.current.walk.go(from, step),
    paste: (cell, pasted, into) => {
      if (into === 'text' && !holdsCells(pasted, cell.field.field.fieldType)) return false;
      void pasteInto(cell.database, idsOf(cell), pasted);
      return true;
    },
    put: (cell, words) => {
      const { rowId, fieldId } = idsOf(cell);
      void putWords(cell.database, { rowId, fieldId }, words, latest.current.walk.startOf(fieldId));
    },
    press: (event) => {
      const action = anywhere[nameOfKey(event)];
      action?.(latest.current.table);
      return action !== undefined;
    },
    pressBehind: (event) => {
      const { table, comeBack } = latest.current;
      const action = behindCells[nameOfKey(event)];
      action?.({ ...table, comeBack });
      return action !== undefined;
    },
  }));

  const isOnTop = useIsOnTop();
  useEffect(() => {
    if (!grid.hasPage || !isOnTop) return;
    const onKeyDown = (event: globalThis.KeyboardEvent) => {
      const isInText = isInOpenText({ target: event.target! });
      if (!event.defaultPrevented && !isInText && keys.press(event)) event.preventDefault();
    };
    document.addEventListener('keydown', onKeyDown);
    return () => document.removeEventListener('keydown', onKeyDown);
  }, [grid.hasPage, isOnTop, keys]);

  /** The text in which something was typed since it got the focus. */
  const written = useRef<EventTarget>(null);
  /** The cell whose text is open, if nothing was typed there yet: undoing and pasting are the table's then. */
  const openedCell = ({ target }: Pick<SyntheticEvent, 'target'>): KeyedCell | undefined => {
    const keyed = cells.get(cellAround(target as Element)!);
    const isUntouched = keyed && written.current !== target && !keptWords(textPlaceOf(keyed.cell))?.isRefused;
    return isUntouched && isInWriting({ target }) ? keyed : undefined;
  };
  /** The cell that an event is for, unless its text is being edited. */
  const selectedCell = (event: Pick<SyntheticEvent, 'target'>): KeyedCell | undefined => {
    const place = cellAround(event.target as Element);
    return place && hasKeys(place) && !isInWriting(event) ? cells.get(place) : undefined;
  };

  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    const { target, currentTarget, key } = event;
    if (grid.isDragging || belongsToWord(event.nativeEvent)) return;
    const name = nameOfKey(event);
    if (target === currentTarget) {
      if (keys.press(event)) event.preventDefault();
      if (!/^(Enter|Arrow.*)$/.test(key)) return;
      event.preventDefault();
      const isThere = selected && placeAt(selected);
      return select(isThere ? selected : cellAt({ row: Math.min(0, grid.rows.length - 1), column: 0 }));
    }
    const place = cellAround(target as Element);
    // On a phone Enter has already taken the focus from the text.
    const isLeft = !hasMouse() && (target as Element).matches('textarea, input:not([type="checkbox"])');
    const isWriting = isLeft || isInWriting(event);
    if (!place || !(isWriting || hasKeys(place))) return;
    if (!isWriting) written.current = null;
    const cell = cells.get(place);
    // On a phone Enter only closes the keyboard.
    const go = (step: Step) => (step === 'below' && !hasMouse() ? cell?.stopWriting() : walk.go(place, step));
    const around = { ...table, go, isFillingRow: walk.isFillingRow(place) };
    const ofCell = isWriting ? (openedCell(event) ? inOpenedText : inText) : onCell;
    // The space bar may have lifted a row.
    const isTaken = key === ' ' && event.defaultPrevented;
    const act = cell ? !isTaken && ofCell[name] : inTable[name];
    if (!act) return;
    const done = act({ ...around, ...cell! });
    if (done !== 'andWrites') event.preventDefault();
  };

  return {
    selected,
    select: (cell) => {
      walk.endRow();
      select(cell);
    },
    keys,
    handlers: {
      tabIndex: 0,
      onKeyDown,
      onPointerDown: walk.endRow,
      onFocus: ({ target }: FocusEvent) => {
        const place = cellAround(target);
        if (place) follow(place, target);
      },
      onBlur: ({ target }: FocusEvent) => {
        // Who only looks into another window comes back to the same words.
        if (document.activeElement !== target) written.current = null;
      },
      onInput: ({ target }: FormEvent) => {
        written.current = target;
      },
      ...clipboardHandlers({ selectedCell, openedCell, paste: keys.paste }),
    },
  };
}

const cellAround = (element: Element) => element.closest<HTMLElement>('td, th');

/** Whether the keys are the cell's, not those of a button in it. */
const hasKeys = (place: Element) => [place, keyFieldIn(place)].includes(document.activeElement);
