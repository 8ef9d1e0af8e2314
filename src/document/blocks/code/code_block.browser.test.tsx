import { afterEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { standardCommandShortcuts } from '~/editor/commands/standard_command_shortcuts.ts';
import { caretAt } from '~/editor/core/selection.ts';
import { showEditor } from '~/editor/services/testing/show_editor.tsx';
import { blockWith } from '~/editor/services/testing/stored_blocks.ts';

let editor: ReturnType<typeof showEditor>;
afterEach(() => editor.close());

test('the caret finds its place on each line of code, empty ones too, and moves from line to line', async () => {
  const text = 'ab\n\n  c\n';
  editor = showEditor([blockWith('code', text, { language: 'python' })], {
    commandShortcuts: standardCommandShortcuts,
  });
  const caret = (offset: number) => editor.geometry.caretRect({ path: [0], offset })!;
  const tops = [0, 2, 3, 4, 7, 8].map((offset) => caret(offset).top - caret(0).top);
  const line = caret(0).height;
  expect(tops).toEqual([0, 0, line, 2 * line, 2 * line, 3 * line]);
  expect(caret(3).left).toBe(caret(0).left);
  expect(caret(8).left).toBe(caret(0).left);

  await editor.state.updateSelectionWithReason(caretAt([0], 1), { reason: 'uiEvent' });
  await userEvent.keyboard('{ArrowDown}{ArrowDown}');
  expect(editor.state.selection).toEqual(caretAt([0], 5));
  await userEvent.keyboard('{End}{Enter}d{Home}{Tab}');
  expect(editor.state.getNodeAtPath([0])!.delta!.toPlainText()).toBe('ab\n\n  c\n  d\n');
});
