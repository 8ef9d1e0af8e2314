import { keyNameTable } from './key_names.ts';
import type { KeyPress } from './key_press.ts';

/**
 * What a key on one of Apple's keyboards may mean, by the names that keys have elsewhere. Command does what Control does
 * elsewhere, and Option goes by words. Control with a letter moves the caret, which the text field does by itself.
 */
export function meaningsOnApple(press: KeyPress): readonly KeyPress[] {
  const { keys, alt, control, meta } = press;
  const isOneOf = (...names: string[]) => names.some((name) => keys.includes(keyNameTable.get(name)!));
  if (meta) return [press, { ...press, meta: false, control: true }];
  if (alt && !control && isOneOf('arrow left', 'arrow right', 'backspace', 'delete')) {
    return [{ ...press, alt: false, control: true }];
  }
  if (!control || alt) return [press];
  const edge = isOneOf('a') ? 'home' : isOneOf('e') && 'end';
  if (edge) return [{ ...press, control: false, keys: [keyNameTable.get(edge)!] }];
  return isOneOf(...letters) ? [] : [press];
}

const letters = 'abcdefghijklmnopqrstuvwxyz';
