import {
  type ClipboardEvent,
  type FocusEvent,
  type FormEvent,
  type KeyboardEvent,
  type RefObject,
  useEffect,
  useRef,
  useState,
} from 'react';
import { belongsToWord } from '~/platform/belongs_to_word.ts';
import { keptWords } from '~/ui_kit/draft_text_field/draft.ts';
import { emptyField, isInOpenText } from '~/ui_kit/elements/open_text.ts';
import { useIsOnTop } from '~/ui_kit/stack/use_page.ts';
import { hasMouse } from '~/ui_kit/wide/is_wide.ts';
import { emptyCell } from '../../../cells/cell_contents.ts';
import type { CellProps } from '../../../cells/cell_kind.ts';
import { idsOf, textPlaceOf } from '../../../cells/ids_of_cell.ts';
import type { FieldInfo } from '../../../core/fields/field_info.ts';
import type { RowInfo } from '../../../core/rows/row_info.ts';
import type { TableHistory } from '../../history/table_history.ts';
import { copyCell } from '../clipboard/copy_cell.ts';
import { holdsCells } from '../clipboard/holds_cells.ts';
import { pasteInto } from '../clipboard/paste_cells.ts';
import { measures } from '../grid_measures.ts';
import { isStep, type Step, stepFrom, steps } from './cell_steps.ts';
import { commandOf, historyCommandOf, type KeyCommand, type PressedKey } from './grid_keys.ts';
import { focusOn, placeOf, type SelectedCell, useSelectedCell } from './use_selected_cell.ts';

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
  /** Fills the cells from this one on, unless what is pasted into its text are words. Answers whether it does. */
  readonly paste: (cell: CellProps, pasted: DataTransfer, into: 'text' | 'cell') => boolean;
  /** For keys beside the cells. Answers whether they are for the table as a whole, as to undo what was done there. */
  readonly press: (event: PressedKey) => boolean;
}

interface Grid {
  readonly history: TableHistory;
  readonly rows: readonly RowInfo[];
  readonly fields: readonly FieldInfo[];
  /** While a row or field is dragged, the keys are the drag's. */
  readonly isDragging: boolean;
  /** It has a page of its own, and the keys that no text there has. */
  readonly hasPage: boolean;
  /** Behind the last cell. `below` names the field whose column somebody fills downwards. */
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

/** Lets people walk through the cells, fill and change them with keys. */
export function useGridKeys(element: RefObject<HTMLElement | null>, grid: Grid): GridKeys {
  const { history } = grid;
  const { selected, select, cellAt, placeAt, follow } = useSelectedCell(element, grid);

  const go = (from: Element, step: Step) => {
    const { rows, fields, onEnd } = grid;
    const page = Math.floor(document.documentElement.clientHeight / measures.rowHeight) - 3;
    const next = stepFrom(placeOf(from), step, { rows: rows.length, columns: fields.length, page });
    if (next === 'start') element.current?.focus();
    else if (next === 'end') onEnd(step === 'below' ? cellAt(placeOf(from)).fieldId : undefined);
    else select(cellAt(next));
  };
  /** Shows what has changed, unless somebody has gone on elsewhere meanwhile. */
  const undoOrRedo = async (command: 'undo' | 'redo') => {
    const { activeElement } = document;
    const changed = await history[command]();
    if (changed && [activeElement, document.body].includes(document.activeElement)) select(changed);
  };
  const latest = useRef({ go, undoOrRedo });
  latest.current = { go, undoOrRedo };
  const cells = useRef(new WeakMap<Element, KeyedCell>()).current;
  const [keys] = useState<CellKeys>(() => ({
    enter: (place, cell) => void cells.set(place, cell),
    go: (from, step) => latest.current.go(from, step),
    paste: (cell, pasted, into) => {
      if (into === 'text' && !holdsCells(pasted, cell.field.field.fieldType)) return false;
      void pasteInto(cell.database, idsOf(cell), pasted);
      return true;
    },
    press: (event) => {
      const command = historyCommandOf(event);
      if (command) void latest.current.undoOrRedo(command);
      return command !== undefined;
    },
  }));

  const commands = {
    write: (cell) => cell.write(),
    tap: (cell) => cell.tap(),
    empty: ({ cell }) => void emptyCell(cell),
    undo: () => void undoOrRedo('undo'),
    redo: () => void undoOrRedo('redo'),
    menu: (cell) => cell.openMenu(),
    leave: () => element.current?.focus(),
    giveBack: (cell) => cell.stopWriting(),
    newLine: () => document.execCommand('insertText', false, '\n'),
  } satisfies Record<KeyCommand, (cell: KeyedCell) => void>;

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

  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    const { target, currentTarget, key, nativeEvent } = event;
    if (grid.isDragging || belongsToWord(nativeEvent)) return;
    if (target === currentTarget) {
      if (keys.press(event)) event.preventDefault();
      if (!/^(Enter|Arrow.*)$/.test(key)) return;
      event.preventDefault();
      const isThere = selected && placeAt(selected);
      return select(isThere ? selected : cellAt({ row: Math.min(0, grid.rows.length - 1), column: 0 }));
    }
    const place = cellAround(target as Element);
    const isWriting = isText(target as Element);
    const pressed =
      place &&
      (isWriting || hasKeys(place)) &&
      (commandOf(event, isWriting) ?? (isOnlyOpen(place) ? historyCommandOf(event) : undefined));
    if (!pressed) return;
    const command = pressed === 'newLine' && !(target instanceof HTMLTextAreaElement) ? 'below' : pressed;
    const cell = cells.get(place);
    // A field's name has keys of its own, as has what lifts a row.
    const isForAll = command in steps || command === 'leave';
    if ((!cell && !isForAll) || (key === ' ' && event.defaultPrevented)) return;
    event.preventDefault();
    if (isStep(command) && !(command === 'below' && !hasMouse())) go(place, command);
    // On a phone the key that ends a line puts its keyboard away.
    else if (isStep(command)) cell!.stopWriting();
    else commands[command](cell!);
  };

  /** The cell whose keys an event comes from, unless they write in it. */
  const keyedCell = (event: { target: EventTarget }) => {
    const place = cellAround(event.target as Element);
    return place && !isInOpenText(event) && hasKeys(place) ? cells.get(place)?.cell : undefined;
  };

  /** The cell in which somebody has typed since they came there. */
  const written = useRef<Element>(null);

  /** Whether a click has opened the cell's text, but nothing was typed there. What then comes may be for the table. */
  const isOnlyOpen = (place: Element): boolean => {
    const cell = cells.get(place)?.cell;
    return cell !== undefined && written.current !== place && !keptWords(textPlaceOf(cell));
  };

  /** Ends the writing when cells are pasted. */
  const leaveForCells = ({ target, clipboardData }: ClipboardEvent): boolean => {
    const place = cellAround(target as Element);
    const keyed = place && isOnlyOpen(place) && cells.get(place);
    if (!keyed || !keys.paste(keyed.cell, clipboardData, 'text')) return false;
    keyed.stopWriting();
    return true;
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
        follow(place);
        if (target === place) focusOn(place);
      },
      onBlur: ({ target }: FocusEvent) => {
        // Who only looks into another window comes back to the same words.
        if (document.activeElement !== target) written.current = null;
      },
      // The first letter on a cell.
      onInput: (event: FormEvent) => {
        written.current = cellAround(event.target as Element);
      },
      onCopy: (event: ClipboardEvent) => {
        const cell = keyedCell(event);
        if (cell) void copyCell(cell, event.nativeEvent);
      },
      onCut: async (event: ClipboardEvent) => {
        const cell = keyedCell(event);
        if (cell && (await copyCell(cell, event.nativeEvent))) void emptyCell(cell);
      },
      // Before the open text takes the cells for its own words.
      onPasteCapture: (event: ClipboardEvent) => {
        const cell = keyedCell(event);
        if (!(cell ? keys.paste(cell, event.clipboardData, 'cell') : leaveForCells(event))) return;
        event.preventDefault();
        event.stopPropagation();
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
