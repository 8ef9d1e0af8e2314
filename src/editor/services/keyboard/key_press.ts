import { shortcutLetter } from '~/platform/shortcut_letter.ts';
import { keyNameTable, numberPad } from './key_names.ts';

/** A key that has gone down, and the modifiers held meanwhile. */
export type KeyPress = {
  /** The key's numbers in the key-name table: one on a number pad also counts as its twin. */
  readonly keys: readonly number[];
  readonly alt: boolean;
  readonly control: boolean;
  readonly meta: boolean;
  readonly shift: boolean;
};

type KeyEvent = Pick<
  KeyboardEvent,
  'key' | 'code' | 'location' | 'altKey' | 'ctrlKey' | 'metaKey' | 'shiftKey'
>;

export const keyPressOf = (event: KeyEvent): KeyPress => ({
  keys: keysOf(event),
  alt: event.altKey,
  control: event.ctrlKey,
  meta: event.metaKey,
  shift: event.shiftKey,
});

/** The key by itself. */
export const pressOf = (keyLabel: 'enter' | 'backspace'): KeyPress => ({
  keys: [keyNameTable.get(keyLabel)!],
  alt: false,
  control: false,
  meta: false,
  shift: false,
});

/** The browser names keys as the table does, but without blanks: "ArrowLeft". */
const byBrowserName = new Map(
  Array.from(keyNameTable, ([label, identifier]) => [label.replaceAll(' ', ''), identifier]),
);

function keysOf({ key, code, location, ctrlKey, metaKey }: KeyEvent): number[] {
  const isCharacter = [...key].length === 1;
  const name = isCharacter && (ctrlKey || metaKey) ? shortcutLetter({ key, code }) : key.toLowerCase();
  const identifier = isCharacter ? name.codePointAt(0) : byBrowserName.get(name);
  if (identifier === undefined) return [];
  if (location !== onNumberPad) return [identifier];
  return [identifier, numberPad + (isCharacter ? identifier : identifier % 0x100)];
}

const onNumberPad = 3;
