/*
 * Checks how the text of shortcuts.json is read and laid over the usual commands, with the
 * resulting keys joined into one string in the order of the commands.
 */
import { expect, test } from 'vitest';
import { CommandShortcutEvent } from '~/editor/services/keyboard/command_shortcut_event.ts';
import { readShortcuts, updateCommandShortcuts } from './custom_shortcuts.ts';

const shortcut = (key: string, command: string) =>
  new CommandShortcutEvent({ key, command, description: '', handler: () => 'handled' });

test.each([
  [[], 'ctrl+b ctrl+i ctrl+k'],
  [[{ key: 'bold', command: 'ctrl+x,alt+x' }], 'ctrl+x,alt+x ctrl+i ctrl+k'],
  [[{ key: 'unknown', command: 'ctrl+x' }, { key: 'bold' }], 'ctrl+b ctrl+i ctrl+k'],
  // Two commands go by one name.
  [[{ key: 'italic', command: 'ctrl+x' }], 'ctrl+b ctrl+x ctrl+k'],
  [[{ key: 'italic', command: 'ctrl+i' }], 'ctrl+b ctrl+i ctrl+i'],
])('shortcuts.json with %j makes the keys %s', (commandShortcuts, expected) => {
  // Both commands named "italic" matter: an entry with "ctrl+i" passes over the first, which
  // already has those keys, and changes the second.
  const usual = [shortcut('bold', 'ctrl+b'), shortcut('italic', 'ctrl+i'), shortcut('italic', 'ctrl+k')];
  const custom = updateCommandShortcuts(usual, readShortcuts(JSON.stringify({ commandShortcuts })));
  expect(custom.map(({ command }) => command).join(' ')).toBe(expected);
  // The usual commands must keep their keys, since the changes belong on copies.
  expect(usual.map(({ command }) => command).join(' ')).toBe('ctrl+b ctrl+i ctrl+k');
});

test.each(['{', 'null', '[]', '{"commandShortcuts": 1}', '{"commandShortcuts": [{"command": "ctrl+x"}]}'])(
  'a text such as %s has no shortcuts',
  (text) => {
    // Each text fails at its own step, from parsing to the entry without a key.
    expect(() => readShortcuts(text)).toThrow();
  },
);
