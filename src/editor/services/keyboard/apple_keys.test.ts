/*
 * Checks which shortcuts a key press on Apple’s keyboards stands for, by matching each of its
 * meanings against a parsed keybinding.
 */
import { expect, test } from 'vitest';
import { meaningsOnApple } from './apple_keys.ts';
import { keyPressOf } from './key_press.ts';
import { matchesKeybinding, parseKeybinding } from './keybinding.ts';

// A press may have several meanings, of which one has to match. Without a command there must be
// none: Control with b may not pass for ctrl+b, which belongs to Meta.
test.each([
  ['Meta', 'b', 'ctrl+b'],
  ['Meta Shift', 'z', 'ctrl+shift+z'],
  ['Meta', 'ArrowLeft', 'cmd+arrow left'],
  ['Control', 'a', 'home'],
  ['Control Shift', 'E', 'shift+end'],
  ['Control', 'b', undefined],
  ['Control', 'Enter', 'ctrl+enter'],
  ['Alt Shift', 'ArrowRight', 'ctrl+shift+arrow right'],
  ['Alt', 'Backspace', 'ctrl+backspace'],
  ['Alt', 'Enter', 'alt+enter'],
])('on Apple’s keyboards %s and %s mean %s', (held, key, command) => {
  const [altKey, ctrlKey, metaKey, shiftKey] = ['Alt', 'Control', 'Meta', 'Shift'].map((name) =>
    held.includes(name),
  ) as [boolean, boolean, boolean, boolean];
  const press = keyPressOf({ key, code: '', location: 0, altKey, ctrlKey, metaKey, shiftKey });
  const meanings = meaningsOnApple(press);
  if (!command) expect(meanings).toEqual([]);
  else expect(meanings.some((one) => matchesKeybinding(parseKeybinding(command), one))).toBe(true);
});
