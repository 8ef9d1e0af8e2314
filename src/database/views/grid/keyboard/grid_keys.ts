import { shortcutLetter } from '~/platform/shortcut_letter.ts';
import { inReadingOrder } from '~/ui_kit/elements/is_reversed.ts';
import { emptyCell } from '../../../cells/cell_contents.ts';
import type { CellProps } from '../../../cells/cell_kind.ts';
import { type Step, steps } from './cell_steps.ts';

/** What keys do with a cell. */
export interface KeyedCell {
  readonly cell: CellProps;
  /** Whether its text can have several lines. */
  readonly hasLines: boolean;
  /** Does what a click does. 'andWrites' when that has opened a text, in which the key is typed then. */
  readonly tap: () => 'andWrites' | undefined;
  /** Opens its text or its editor. */
  readonly write: () => void;
  /** Ends the writing. The cell stays selected. */
  readonly stopWriting: () => void;
  /** The same, and restores the text that was there before. */
  readonly giveBack: () => void;
  readonly openMenu: () => void;
}

/** What keys do with the table. */
interface KeyedTable {
  readonly go: (step: Step) => void;
  /** Gives the focus to the table as a whole: the next Tab leaves it. */
  readonly leave: () => void;
  readonly undo: () => void;
  readonly redo: () => void;
  /** Whether Tab has led here from the cell where a row was begun. */
  readonly isFillingRow: boolean;
}

type Keys<Place> = Readonly<Record<string, (place: Place) => unknown>>;

const go =
  (step: Step) =>
  (table: KeyedTable): void =>
    table.go(step);

/** On a field's name, and on a cell. */
export const inTable: Keys<KeyedTable> = {
  // The arrow keys, Home, End, and those for whole pages.
  ...Object.fromEntries(Object.keys(steps).map((step) => [step, go(step as Step)])),
  Escape: ({ leave }) => leave(),
};

/** Wherever the focus isn't in a text, also outside the table. */
export const anywhere: Keys<Pick<KeyedTable, 'undo' | 'redo'>> = {
  'Control+z': ({ undo }) => undo(),
  'Control+Shift+z': ({ redo }) => redo(),
  'Control+y': ({ redo }) => redo(),
};

/** In the field behind the last cell, where the next row begins. */
export const behindCells: Keys<Pick<KeyedTable, 'leave'> & { readonly comeBack: () => void }> = {
  ArrowUp: ({ comeBack }) => comeBack(),
  'Shift+Tab': ({ comeBack }) => comeBack(),
  Escape: ({ leave }) => leave(),
};

/** On a selected cell. All other keys write in its field, and replace what is there. */
export const onCell: Keys<KeyedTable & KeyedCell> = {
  ...inTable,
  ...anywhere,
  Tab: go('next'),
  'Shift+Tab': go('previous'),
  // As in spreadsheets: "Tea", Tab, "5", Tab, Enter, and the next row begins.
  Enter: ({ isFillingRow, go, write }) => (isFillingRow ? go('below') : write()),
  'Shift+Enter': go('ArrowUp'),
  // Otherwise they would replace the text by a line break.
  'Control+Enter': ({ write }) => write(),
  'Alt+Enter': ({ write }) => write(),
  F2: ({ write }) => write(),
  ' ': ({ tap }) => tap(),
  'Shift+ ': ({ tap }) => tap(),
  Delete: ({ cell }) => void emptyCell(cell),
  Backspace: ({ cell }) => void emptyCell(cell),
  'Shift+F10': ({ openMenu }) => openMenu(),
  ContextMenu: ({ openMenu }) => openMenu(),
};

/** In a cell's text. All other keys are the text's own. */
export const inText: Keys<KeyedTable & KeyedCell> = {
  Tab: go('next'),
  'Shift+Tab': go('previous'),
  Enter: go('below'),
  // By itself Enter leads on.
  'Shift+Enter': beginLine,
  'Alt+Enter': beginLine,
  Escape: ({ giveBack }) => giveBack(),
};

/** In a text that was only opened: nothing is typed yet that the browser could undo. */
export const inOpenedText: typeof inText = { ...inText, ...anywhere };

function beginLine({ hasLines, go }: KeyedTable & KeyedCell): void {
  if (hasLines) document.execCommand('insertText', false, '\n');
  else go('below');
}

export type PressedKey = Pick<KeyboardEvent, 'key' | 'code' | 'ctrlKey' | 'metaKey' | 'altKey' | 'shiftKey'>;

/** The key's name in the tables above. */
export function nameOfKey({ key, code, ctrlKey, metaKey, altKey, shiftKey }: PressedKey): string {
  const hasControl = ctrlKey || metaKey;
  const isLetter = key.length === 1;
  const name = isLetter ? (hasControl ? shortcutLetter({ key, code }) : key) : inReadingOrder(key);
  const held = [hasControl && 'Control+', altKey && 'Alt+'].filter(Boolean).join('');
  return held + (shiftKey && (isLetter || !held) ? 'Shift+' : '') + name;
}
