/*
 * Follows a shortcut from both sides to where they meet: `keyDown` makes browser-like events that
 * `keyPressOf` turns into key numbers, `parseKeybinding` reads the written form, and
 * `matchesKeybinding` compares the two. Before that the name table is checked for doubles, and at
 * the end a command's keys are changed to see that its copy holds on to the old ones.
 */
import { describe, expect, test } from 'vitest';
import { CommandShortcutEvent } from './command_shortcut_event.ts';
import { keyNameTable } from './key_names.ts';
import { keyPressOf } from './key_press.ts';
import { matchesKeybinding, parseKeybinding } from './keybinding.ts';

test('each key has a name and a number of its own', () => {
  expect(keyNameTable.size).toBe(444);
  // The map's size shows that no label was given twice, which the Map would hide; this shows that
  // no two labels share a number.
  expect(new Set(keyNameTable.values()).size).toBe(444);
  const numbers = ['z', 'tilde', 'backspace', 'arrow down', 'page up', 'f24', 'meta right', 'game button z'];
  // f24 is the 24th of its row: 0x801 + 23 = 0x818, on top of 1 * 2 ** 32.
  expect(numbers.map((name) => keyNameTable.get(name)?.toString(16))).toEqual([
    '7a',
    '7e',
    '100000008',
    '100000301',
    '100000308',
    '100000818',
    '200000107',
    '20000031f',
  ]);
});

const modifiers = { ctrlKey: false, shiftKey: false, altKey: false, metaKey: false };
const keyDown = (key: string, held = {}, code = '', location = 0) =>
  keyPressOf({ key, code, location, ...modifiers, ...held });
const [ctrl, shift, alt, meta] = [{ ctrlKey: true }, { shiftKey: true }, { altKey: true }, { metaKey: true }];

describe('a keybinding', () => {
  // Enter on the number pad carries both 0x10000000d and 0x20000020d, so it meets enter and numpad
  // enter alike, while a plus from the main keys has no second number for numpad add.
  test.each([
    ['ctrl+z', keyDown('z', ctrl), true],
    ['ctrl+z', keyDown('Z', { ...ctrl, ...shift }), false],
    ['ctrl+A', keyDown('a', ctrl), true],
    ['shift+Ctrl+z', keyDown('Z', { ...ctrl, ...shift }), true],
    ['Ctrl-Alt-Delete', keyDown('Delete', { ...ctrl, ...alt }), true],
    ['alt+alt+x', keyDown('x', alt), true],
    ['meta+cmd+a', keyDown('a', meta), true],
    ['win+s', keyDown('s', meta), true],
    [' arrow left ', keyDown('ArrowLeft'), true],
    ['page down', keyDown('PageDown'), true],
    ['enter', keyDown('Enter', {}, 'NumpadEnter', 3), true],
    ['numpad enter', keyDown('Enter', {}, 'NumpadEnter', 3), true],
    ['numpad add', keyDown('+', {}, 'NumpadAdd', 3), true],
    ['numpad add', keyDown('+'), false],
    ['ctrl+b', keyDown('и', ctrl, 'KeyB'), true],
    ['ctrl+', keyDown('Control', ctrl), false],
    ['ctrl+no such key', keyDown('Unidentified', ctrl), false],
  ])('%s and %o: %s', (text, press, matches) => {
    expect(matchesKeybinding(parseKeybinding(text), press)).toBe(matches);
  });

  test('reads and writes as plain data', () => {
    const undo = parseKeybinding('CTRL+shift+Z');
    expect(JSON.stringify(undo)).toBe(
      '{"isAltPressed":false,"isControlPressed":true,"isMetaPressed":false,"isShiftPressed":true,"keyLabel":"z"}',
    );
  });
});

test('a command takes new keys, but never none, and its copy keeps its own', () => {
  const bold = new CommandShortcutEvent({
    key: 'toggle bold',
    command: 'ctrl+b',
    description: 'toggle bold',
    handler: () => 'handled',
  });
  const copy = bold.copy();
  // The blank after the comma is trimmed when each part is parsed.
  bold.updateCommand('backspace, shift+backspace');
  bold.updateCommand('');
  expect(bold.keybindings).toEqual([parseKeybinding('backspace'), parseKeybinding('shift+backspace')]);
  expect(copy.command).toBe('ctrl+b');
});
