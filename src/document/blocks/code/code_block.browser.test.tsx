/*
 * Tests the code block in a real browser, where carets and lines have measured places. Covered are
 * caret movement over empty lines, long code whose lines differ much in height, and the places of
 * the two buttons in both directions. The tests share one variable for the editor, which is closed
 * after each of them.
 */
import { afterEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { standardCommandShortcuts } from '~/editor/commands/standard_command_shortcuts.ts';
import { caretAt } from '~/editor/core/selection.ts';
import { nextFrame, showEditor } from '~/editor/services/testing/show_editor.tsx';
import { blockWith } from '~/editor/services/testing/stored_blocks.ts';

let editor: ReturnType<typeof showEditor>;
afterEach(() => editor.close());

test('the caret finds its place on each line of code, empty ones too, and moves from line to line', async () => {
  const text = 'ab\n\n  c\n';
  editor = showEditor([blockWith('code', text, { language: 'python' })], {
    commandShortcuts: standardCommandShortcuts,
  });
  const caret = (offset: number) => editor.geometry.caretRect({ path: [0], offset })!;
  // Offsets 0 and 2 are the ends of "ab", 3 is the empty line, 4 and 7 are the ends of "  c", and
  // 8 is the empty line after the last break.
  const tops = [0, 2, 3, 4, 7, 8].map((offset) => caret(offset).top - caret(0).top);
  const line = caret(0).height;
  expect(tops).toEqual([0, 0, line, 2 * line, 2 * line, 3 * line]);
  expect(caret(3).left).toBe(caret(0).left);
  expect(caret(8).left).toBe(caret(0).left);

  await editor.state.updateSelectionWithReason(caretAt([0], 1), { reason: 'uiEvent' });
  await userEvent.keyboard('{ArrowDown}{ArrowDown}');
  // The column outlasts the empty line: from column 1 the caret passes offset 3 and lands at 4 + 1
  // = 5.
  expect(editor.state.selection).toEqual(caretAt([0], 5));
  await userEvent.keyboard('{End}{Enter}d{Home}{Tab}');
  expect(editor.state.getNodeAtPath([0])!.delta!.toPlainText()).toBe('ab\n\n  c\n  d\n');
});

test('in long code one gets to each place, however much the lines off the screen differ', async () => {
  // Each ninth line has 750 letters and wraps, the others have ten, so one height can't stand for
  // all lines.
  const words = (line: number) => 'word '.repeat(line % 9 === 0 ? 150 : 2);
  const text = Array.from({ length: 150 }, (_, line) => `${line}: ${words(line)}`).join('\n');
  editor = showEditor([blockWith('code', text, { language: 'python' })], {
    commandShortcuts: standardCommandShortcuts,
  });
  const isInSight = () => {
    const { top, bottom } = editor.scroll.visiblePart;
    const caret = editor.geometry.caretRect(editor.state.selection!.start)!;
    return caret.top >= top && caret.bottom <= bottom;
  };
  // The caret must stay in sight for several frames, as heights can still change once lines are
  // drawn. The first frame without it ends the loop, and the poll tries again.
  const staysInSight = async () => {
    for (let frame = 0; frame < 5 && isInSight(); frame++) await nextFrame();
    return isInSight();
  };
  for (const offset of [text.length, text.indexOf('\n80:') + 1, text.indexOf('\n99:') + 300, 0]) {
    await editor.state.updateSelectionWithReason(caretAt([0], offset), { reason: 'uiEvent' });
    await expect.poll(staysInSight).toBe(true);
    const { left, top, height } = editor.geometry.caretRect({ path: [0], offset })!;
    // Goes the other way round: the point in the middle of the caret must lead back to the same
    // offset.
    expect(editor.geometry.positionAt({ x: left, y: top + height / 2 })).toEqual({ path: [0], offset });
    // At the very beginning there is no line above, so the way out goes down first.
    const way = offset === 0 ? ['{ArrowDown}', '{ArrowUp}'] : ['{ArrowUp}', '{ArrowDown}'];
    await userEvent.keyboard(way[0]!.repeat(3));
    expect(editor.state.selection!.start.offset).not.toBe(offset);
    await userEvent.keyboard(way[1]!.repeat(3));
    expect(editor.state.selection).toEqual(caretAt([0], offset));
  }
});

test.each([
  ['ltr', 'const a = 1;'],
  ['rtl', 'const a = 1;'],
  ['ltr', 'شيفرة'],
  ['rtl', 'شيفرة'],
] as const)('in an app that runs %s, language and dots stand at the two ends of "%s"', (direction, text) => {
  editor = showEditor([blockWith('code', text, {})], { layoutDirection: direction });
  editor.place.dir = direction;
  const [one, other] = [...editor.place.querySelectorAll('button')].map((button) => {
    const { left, right } = button.getBoundingClientRect();
    return { left, right };
  });
  // The gap between the two buttons, whichever stands on the left: the larger left edge minus the
  // smaller right edge.
  expect(Math.max(one!.left, other!.left) - Math.min(one!.right, other!.right)).toBeGreaterThan(50);
});
