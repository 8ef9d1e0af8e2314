import { expect, test } from 'vitest';
import { commandOf } from './grid_keys.ts';

const pressed = { ctrlKey: false, metaKey: false, altKey: false, shiftKey: false };

test('neither a blank nor a line break is written in place of a cell’s text', () => {
  for (const held of ['shiftKey', 'ctrlKey', 'metaKey', 'altKey'])
    expect(commandOf({ ...pressed, key: 'Enter', code: 'Enter', [held]: true }, false)).toBeDefined();
  expect(commandOf({ ...pressed, key: ' ', code: 'Space', shiftKey: true }, false)).toBeDefined();
});

test.each([
  ['a Latin keyboard', 'z', 'KeyZ'],
  ['a French one, whose letters stand elsewhere', 'z', 'KeyW'],
  ['a Russian one', 'я', 'KeyZ'],
  ['an Arabic one', 'ئ', 'KeyZ'],
  ['a locked Greek one', 'Ζ', 'KeyZ'],
])('Control and the Z key undo on %s', (_, key, code) => {
  expect(commandOf({ ...pressed, key, code, ctrlKey: true }, false)).toBe('undo');
  expect(commandOf({ ...pressed, key, code, ctrlKey: true, shiftKey: true }, false)).toBe('redo');
});
