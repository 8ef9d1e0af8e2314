import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { caretAt, position, selectionIn } from '~/editor/core/selection.ts';
import { paragraph } from '~/editor/core/testing/check_transaction.ts';
import type { CommandShortcutEvent } from '../services/keyboard/command_shortcut_event.ts';
import { blockWith } from '../services/testing/stored_blocks.ts';
import { cutCommand, pasteCommand, selectAllCommand } from './clipboard_commands.ts';
import { EditorOnScreen, nextFrame } from './testing/editor_on_screen.tsx';

let editor: EditorOnScreen;
let clipboard = '';
beforeEach(() => {
  editor = new EditorOnScreen([paragraph('Pack the kettle'), paragraph('last'), paragraph('xyz')]);
  vi.spyOn(navigator.clipboard, 'writeText').mockImplementation(async (text) => {
    clipboard = text;
  });
  vi.spyOn(navigator.clipboard, 'read').mockImplementation(async () => [
    new ClipboardItem({ 'text/plain': clipboard }),
  ]);
});
afterEach(() => {
  vi.restoreAllMocks();
  editor.close();
});

const run = (command: CommandShortcutEvent) => command.execute(editor.state);

test('what is cut over several blocks comes back as as many lines', async () => {
  await editor.select({ start: position([0], 5), end: position([1], 2) });
  run(cutCommand);
  await expect.poll(() => editor.texts).toEqual(['Pack st', 'xyz']);
  expect(clipboard).toBe('the kettle\nla');

  await editor.select(caretAt([1], 2));
  run(pasteCommand);
  await expect.poll(() => editor.texts).toEqual(['Pack st', 'xythe kettle', 'laz']);
  await editor.checkScreen();
});

test('what is pasted takes the place of a selection over several blocks, and of nothing else', async () => {
  clipboard = 'cup';
  for (const [start, end, texts] of [
    [position([0], 9), position([1], 2), ['Pack the cupst', 'xyz']],
    [position([0], 1), position([1], 3), ['Pcup']],
  ] as const) {
    await editor.select({ start, end });
    run(pasteCommand);
    await expect.poll(() => editor.texts).toEqual(texts);
  }
});

test('what the browser refuses to copy is not cut', async () => {
  vi.spyOn(navigator.clipboard, 'writeText').mockRejectedValue(new Error('refused'));
  const told = vi.spyOn(console, 'warn').mockReturnValue();
  await editor.select(selectionIn([0], 0, 4));
  run(cutCommand);
  await expect.poll(() => told.mock.calls).toHaveLength(1);
  await nextFrame();
  expect(editor.texts[0]).toBe('Pack the kettle');
});

test('all is selected, from the first letter to the last', async () => {
  await editor.select(caretAt([1]));
  run(selectAllCommand);
  expect(editor.state.selection).toEqual({ start: position([0]), end: position([2], 3) });
});

test('what is folded away is copied with the rest', async () => {
  editor.close();
  const folded = blockWith('toggle_list', 'folded', { collapsed: true }, paragraph('hidden'));
  editor = new EditorOnScreen([paragraph('a'), folded]);
  await editor.select(caretAt([0]));
  run(selectAllCommand);
  run(cutCommand);
  await expect.poll(() => editor.texts).toEqual(['']);
  expect(clipboard).toBe('a\nfolded\nhidden');
});
