import { shortcutLetter } from '~/platform/shortcut_letter.ts';
import { inReadingOrder } from '~/ui_kit/elements/is_reversed.ts';
import { type Step, steps } from './cell_steps.ts';

/** What keys do besides going from cell to cell. */
export type KeyCommand =
  /** Writes on behind what is there, or opens the cell's editor. */
  | 'write'
  /** Does what a tap does. */
  | 'tap'
  /** Empties the cell. */
  | 'empty'
  | 'undo'
  | 'redo'
  | 'menu'
  /** Back to the grid as a whole, which the next Tab leaves. */
  | 'leave'
  /** Ends the writing with the text that was there before. */
  | 'giveBack'
  /** Begins a line where the text can have several, and else leads on. */
  | 'newLine';

type KeyTable = Readonly<Record<string, Step | KeyCommand>>;

/** On a selected cell. All other keys write in it, in place of what was there. */
const onCell: KeyTable = {
  ...Object.fromEntries(Object.keys(steps).map((step) => [step, step as Step])),
  Tab: 'next',
  'Shift+Tab': 'previous',
  // As in spreadsheets.
  F2: 'write',
  ' ': 'tap',
  'Shift+ ': 'tap',
  Delete: 'empty',
  Backspace: 'empty',
  'Control+z': 'undo',
  'Control+Shift+z': 'redo',
  'Control+y': 'redo',
  'Shift+F10': 'menu',
  ContextMenu: 'menu',
  Escape: 'leave',
};

/** In a cell's text. All other keys are the text's own. */
const inText: KeyTable = {
  Tab: 'next',
  'Shift+Tab': 'previous',
  Enter: 'below',
  Escape: 'giveBack',
};

export type PressedKey = Pick<KeyboardEvent, 'key' | 'code' | 'ctrlKey' | 'metaKey' | 'altKey' | 'shiftKey'>;

/** Undoes and redoes what was done to the table, also where no cell has the keys. */
export function historyCommandOf(pressed: PressedKey): 'undo' | 'redo' | undefined {
  const command = commandOf(pressed, false);
  return command === 'undo' || command === 'redo' ? command : undefined;
}

export function commandOf(
  { key, code, ctrlKey, metaKey, altKey, shiftKey }: PressedKey,
  isWriting: boolean,
): Step | KeyCommand | undefined {
  // However it is pressed: left to itself it would put a line break in place of what was there.
  if (key === 'Enter' && !isWriting) return shiftKey ? 'ArrowUp' : 'write';
  // By itself it leads on.
  if (key === 'Enter' && (altKey || shiftKey)) return 'newLine';
  // With Alt there are signs that the keyboard has no key for.
  if (altKey) return undefined;
  const hasControl = ctrlKey || metaKey;
  // Capital letters may be locked.
  const isLetter = key.length === 1;
  const shift = shiftKey && (isLetter || !hasControl) ? 'Shift+' : '';
  const letter = hasControl ? shortcutLetter({ key, code }) : key;
  const name = isLetter ? letter : inReadingOrder(key);
  return (isWriting ? inText : onCell)[(hasControl ? 'Control+' : '') + shift + name];
}
