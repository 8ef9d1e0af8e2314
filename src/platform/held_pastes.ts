import { plainTextIn } from './copied_cell.ts';

/** What was pasted before its text was there. In the words that wait, a letter that nobody types stands for each. */
const held = new Map<string, DataTransfer>();
let nextLetter = 0xf0000;

/** Keeps what a paste event brings, with its formatting and pictures. Returns the letter for it. */
export function holdPaste(clipboard: DataTransfer): string {
  // The event's own is empty once the event is over.
  const kept = new DataTransfer();
  for (const type of clipboard.types) if (type !== 'Files') kept.setData(type, clipboard.getData(type));
  for (const file of clipboard.files) kept.items.add(file);
  const letter = String.fromCodePoint(nextLetter++);
  held.set(letter, kept);
  return letter;
}

/** The waiting words for those who can only read them. */
export const withPastedWords = (text: string): string =>
  text.replace(/\p{Co}/gu, (letter) => {
    const clipboard = held.get(letter);
    return clipboard ? plainTextIn(clipboard) : letter;
  });

/** Pastes it where the focus is, as if that happened only now. False for a letter that somebody has typed. */
export function pasteHeld(letter: string): boolean {
  const clipboard = held.get(letter);
  if (!clipboard) return false;
  held.delete(letter);
  const place = document.activeElement!;
  const event = new Event('paste', { bubbles: true, cancelable: true });
  // Firefox ignores it in the constructor of a `ClipboardEvent`.
  Object.defineProperty(event, 'clipboardData', { value: clipboard });
  if (!place.dispatchEvent(event)) return true;
  // A plain field leaves the paste to the browser, which takes none but a person's.
  const text = plainTextIn(clipboard);
  const isLine = place instanceof HTMLInputElement;
  document.execCommand('insertText', false, isLine ? text.replace(/\s*\n\s*/g, ' ') : text);
  return true;
}
