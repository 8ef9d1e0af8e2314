/*
 * Checks that nameOfKey gives key presses the names under which onCell and anywhere keep their
 * actions, which are looked up but not run.
 */
import { expect, test, vi } from 'vitest';
import { anywhere, nameOfKey, onCell } from './grid_keys.ts';

vi.stubGlobal('document', { documentElement: { dir: 'ltr' } });

const pressed = { ctrlKey: false, metaKey: false, altKey: false, shiftKey: false };

test('neither a blank nor a line break is written in place of a cell’s text', () => {
  // Ctrl and Meta both give 'Control+Enter'. The array makes toHaveProperty take the name as one
  // key, not as a path.
  for (const held of ['shiftKey', 'ctrlKey', 'metaKey', 'altKey'])
    expect(onCell).toHaveProperty([nameOfKey({ ...pressed, key: 'Enter', code: 'Enter', [held]: true })]);
  expect(onCell).toHaveProperty([nameOfKey({ ...pressed, key: ' ', code: 'Space', shiftKey: true })]);
});

// A Latin letter counts by its key, even on KeyW; the others count by their code.
test.each([
  ['a Latin keyboard', 'z', 'KeyZ'],
  ['a French one, whose letters stand elsewhere', 'z', 'KeyW'],
  ['a Russian one', 'я', 'KeyZ'],
  ['an Arabic one', 'ئ', 'KeyZ'],
  ['a locked Greek one', 'Ζ', 'KeyZ'],
])('Control and the Z key undo on %s', (_, key, code) => {
  const control = { ...pressed, key, code, ctrlKey: true };
  expect(anywhere[nameOfKey(control)]).toBe(anywhere['Control+z']);
  expect(anywhere[nameOfKey({ ...control, shiftKey: true })]).toBe(anywhere['Control+Shift+z']);
});
