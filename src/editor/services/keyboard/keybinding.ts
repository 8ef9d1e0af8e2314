import { keyNameTable } from './key_names.ts';
import type { KeyPress } from './key_press.ts';

/** One key with the modifiers that must be held, and no others. */
export type Keybinding = {
  readonly isAltPressed: boolean;
  readonly isControlPressed: boolean;
  readonly isMetaPressed: boolean;
  readonly isShiftPressed: boolean;
  /** The key's name in the key-name table. A name that isn't there matches no key. */
  readonly keyLabel: string;
};

const modifiers = {
  alt: 'isAltPressed',
  ctrl: 'isControlPressed',
  shift: 'isShiftPressed',
  meta: 'isMetaPressed',
  cmd: 'isMetaPressed',
  win: 'isMetaPressed',
} as const;

/** Reads "ctrl+shift+z": modifiers in any order, then the key's name. */
export function parseKeybinding(text: string): Keybinding {
  const pressed = {
    isAltPressed: false,
    isControlPressed: false,
    isMetaPressed: false,
    isShiftPressed: false,
  };
  const keyLabel = text
    .toLowerCase()
    .trim()
    .replace(/^(?:(?:alt|ctrl|shift|meta|cmd|win)[+-])+/, (held) => {
      for (const name of held.split(/[+-]/)) {
        if (name in modifiers) pressed[modifiers[name as keyof typeof modifiers]] = true;
      }
      return '';
    });
  return { ...pressed, keyLabel };
}

export function matchesKeybinding(binding: Keybinding, press: KeyPress): boolean {
  const key = keyNameTable.get(binding.keyLabel);
  return (
    key !== undefined &&
    press.keys.includes(key) &&
    binding.isMetaPressed === press.meta &&
    binding.isControlPressed === press.control &&
    binding.isAltPressed === press.alt &&
    binding.isShiftPressed === press.shift
  );
}
