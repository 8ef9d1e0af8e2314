/*
 * Drives a table by keys, mouse and soft keyboard in a real editor with the standard shortcuts,
 * and checks where the caret and the words end up. Tests call open with blocks and a selection,
 * then press, which sends a key and returns the table as one string from shown: commas between
 * cells, semicolons between rows, a bar for the caret. One editor at a time is held in a shared
 * variable, so a test has to open it before anything else, and it is closed after each test.
 */
import { afterEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { standardCharacterShortcuts } from '~/editor/commands/standard_character_shortcuts.ts';
import { standardCommandShortcuts } from '~/editor/commands/standard_command_shortcuts.ts';
import { commit, compose, deleteBySoftKeyboard } from '~/editor/commands/testing/editor_on_screen.tsx';
import type { NodeJson } from '~/editor/core/node.ts';
import { caretAt, type Selection } from '~/editor/core/selection.ts';
import { nextFrame, showEditor } from '~/editor/services/testing/show_editor.tsx';
import { block, table } from '~/editor/services/testing/stored_blocks.ts';
import { gridOf } from './table_grid.ts';

let editor: ReturnType<typeof showEditor>;
afterEach(() => editor.close());

async function open(blocks: NodeJson[], selection: Selection, layoutDirection: 'ltr' | 'rtl' = 'ltr') {
  editor = showEditor(blocks, {
    layoutDirection,
    commandShortcuts: standardCommandShortcuts,
    characterShortcuts: standardCharacterShortcuts,
  });
  await select(selection);
}

async function select(selection: Selection) {
  await editor.state.updateSelectionWithReason(selection, { reason: 'uiEvent' });
  await nextFrame();
}

/** Presses a key, and tells what people then see: the words row by row, with a bar for the caret. */
async function press(key: string): Promise<string> {
  await userEvent.keyboard(key);
  return shown();
}

function shown(): string {
  const { document, selection } = editor.state;
  // The end of the selection counts as the caret, also when the selection spans several cells.
  const caret = selection && document.nodeAtPath(selection.end.path);
  return gridOf(document.root.children.find(({ type }) => type === 'table')!)
    .rows.map((cells) =>
      cells
        .map((cell) => {
          // "?" is a place without a stored cell, while "" is a cell without words. Only the first
          // block of a cell is told.
          const text = cell?.childAt(0)?.delta?.toPlainText() ?? '?';
          // Without a selection there is no caret, and a missing cell has no block either. The
          // first check keeps these two from being taken for the same node.
          if (!caret || cell?.childAt(0) !== caret) return text;
          const { offset } = selection!.end;
          return `${text.slice(0, offset)}|${text.slice(offset)}`;
        })
        .join(', '),
    )
    .join('; ');
}

test('arrows go through the words and lines of a cell, and then on to the next one', async () => {
  // The words are given column by column, and cells are stored in that order: [0, 1, 0] is beneath
  // the first cell, [0, 2, 0] beside it.
  await open([table(['a\nb\nc', 'd'], ['ef', 'gh'])], caretAt([0, 0, 0], 1));
  expect(await press('{ArrowDown}')).toBe('a\nb|\nc, ef; d, gh');
  expect(await press('{ArrowDown}')).toBe('a\nb\nc|, ef; d, gh');
  expect(await press('{ArrowDown}')).toBe('a\nb\nc, ef; d|, gh');
  expect(await press('{ArrowDown}')).toBe('a\nb\nc, ef; d|, gh');
  expect(await press('{ArrowUp}')).toBe('a\nb\nc|, ef; d, gh');
  expect(await press('{ArrowRight}')).toBe('a\nb\nc, |ef; d, gh');
  expect(await press('{ArrowRight}')).toBe('a\nb\nc, e|f; d, gh');
  expect(await press('{Tab}')).toBe('a\nb\nc, ef; |d, gh');
  expect(await press('{ArrowLeft}')).toBe('a\nb\nc, ef|; d, gh');
});

test('a mouse sets the caret in a short word beside the mark with which the caret’s column is made wider', async () => {
  await open([table(['Milk'], ['No'])], caretAt([0, 0, 0]));
  const cell = document.querySelectorAll('[role="cell"]')[1]!;
  const words = document.createRange();
  // The text node gives the edges of the word itself, not of its cell. The click lands 2 pixels
  // inside the left edge, so the caret belongs before the "N".
  words.selectNodeContents(document.createTreeWalker(cell, NodeFilter.SHOW_TEXT).nextNode()!);
  const [box, word] = [cell.getBoundingClientRect(), words.getBoundingClientRect()];
  await userEvent.click(cell, { position: { x: word.left - box.left + 2, y: box.height / 2 } });
  await expect.poll(shown).toBe('Milk, |No');
});

test('words that run to the left are left on that side', async () => {
  await open([table(['אב'], ['ג'])], caretAt([0, 0, 0], 0), 'rtl');
  // Here left is forwards: from offset 0 to 1 and 2, and then to the next column, which stands on
  // the left.
  expect(await press('{ArrowLeft}')).toBe('א|ב, ג');
  expect(await press('{ArrowLeft}')).toBe('אב|, ג');
  expect(await press('{ArrowLeft}')).toBe('אב, |ג');
});

test('whatever a soft keyboard does, also in the middle of a word, the table stays whole', async () => {
  await open([table(['one', 'two'], ['three', ''])], caretAt([0, 0, 0], 3));
  await compose('wor');
  expect(shown()).toBe('onewor|, three; two, ');
  await commit('word');
  expect(await press('{Enter}')).toBe('oneword, three; |two, ');
  // The caret is at the start of a cell, which must not be joined with the one before it.
  await deleteBySoftKeyboard();
  expect(shown()).toBe('oneword, three; |two, ');
  // Over the words from cell to cell.
  await select({ start: { path: [0, 0, 0], offset: 3 }, end: { path: [0, 2, 0], offset: 2 } });
  // Of "oneword" the first 3 letters stay, and of "three" what follows the first 2. "two" is
  // stored between these cells but lies in another row, and it keeps its words.
  await compose('x');
  await compose('xy');
  await commit('xyz');
  expect(shown()).toBe('onexyz|, ree; two, ');
});

test('all blocks of a cell are seen, and keys lead through them', async () => {
  const whole = table(['a', 'c'], ['d', 'e']);
  const [first, ...others] = whole.children!;
  const cells = [{ ...first!, children: [...first!.children!, block('paragraph', 'b')] }, ...others];
  await open([{ ...whole, children: cells }], caretAt([0, 0, 0], 1));
  expect(document.querySelector('[role="cell"]')!.textContent).toBe('ab');
  // shown puts the bar only into the first block of a cell, so the end of the selection is told
  // instead.
  const caretAfter = async (key: string) => {
    await press(key);
    return editor.state.selection!.end;
  };
  expect(await caretAfter('{ArrowDown}')).toEqual({ path: [0, 0, 1], offset: 1 });
  expect(await caretAfter('{ArrowDown}')).toEqual({ path: [0, 1, 0], offset: 1 });
  // Going up enters a cell by its last block, not by its first.
  expect(await caretAfter('{ArrowUp}')).toEqual({ path: [0, 0, 1], offset: 1 });
  expect(await caretAfter('{ArrowRight}')).toEqual({ path: [0, 2, 0], offset: 0 });
  expect(await caretAfter('{ArrowLeft}')).toEqual({ path: [0, 0, 1], offset: 1 });
  await press('{ArrowLeft}');
  // The caret is before "b", so the second block joins the first one of the same cell.
  expect(await press('{Backspace}')).toBe('a|b, d; c, e');
});

test('the caret finds the words in a cell that begins with another table', async () => {
  const whole = table(['a'], ['b']);
  const [first, second] = whole.children!;
  await open(
    [{ ...whole, children: [first!, { ...second!, children: [table(['c'])] }] }],
    caretAt([0, 0, 0], 1),
  );
  await press('{Tab}');
  // The path leads through the table, its second cell, the inner table and that one's cell to the
  // paragraph.
  expect(editor.state.selection!.end).toEqual({ path: [0, 1, 0, 0, 0], offset: 0 });
});

test('a cell that the stored table lacks is there as soon as one writes in it', async () => {
  const whole = table(['a', 'b'], ['c', 'd']);
  await open([{ ...whole, children: whole.children!.slice(0, 2) }], caretAt([0, 0, 0], 1));
  expect(shown()).toBe('a|, ?; b, ?');
  // Tab fills the place it enters, and the one beneath it is no longer "?" either.
  expect(await press('{Tab}')).toBe('a, |; b, ');
});

test.each(['above', 'למעלה'])('Tab leads to a column beyond the edge, beneath "%s"', async (words) => {
  const columns = Array.from({ length: 9 }, (_, index) => [`a${index}`]);
  // Names such as "a0" are English and don't set the direction, so the words above decide over
  // which edge the columns run.
  await open([block('paragraph', words), table(...columns)], caretAt([1, 0, 0]));
  for (let at = 1; at < columns.length; at++) {
    await press('{Tab}');
    await press('x');
    await nextFrame();
    const cell = document.querySelectorAll('[role="cell"]')[at]!.getBoundingClientRect();
    expect(cell.left).toBeGreaterThanOrEqual(0);
    expect(cell.right).toBeLessThanOrEqual(window.innerWidth);
    // scrollLeft is negative where the content runs to the left, so anything but 0 counts as
    // moved. Only text areas and what is meant to scroll sideways may do so.
    const moved = [...document.querySelectorAll('*')].filter(
      (element) => element.scrollLeft !== 0 && !element.matches('textarea, [data-scrolls-sideways]'),
    );
    expect(moved, 'the page itself stays').toEqual([]);
  }
});

test.each([
  ['ltr', '{ArrowRight}', '{ArrowLeft}'],
  ['rtl', '{ArrowLeft}', '{ArrowRight}'],
] as const)('keys alone reach what changes a table, %s', async (direction, wider, narrower) => {
  await open([table(['1', '2'], ['3', '4'])], caretAt([0, 2, 0]), direction);
  // After Escape, Tab leads to the controls instead of from cell to cell.
  await press('{Escape}');
  const line = document.querySelector('[role="separator"]')!;
  expect(line.getAttribute('aria-label')).toBe('Width of column 2');
  // At most nine presses, so that a line out of reach fails the check below instead of looping for
  // ever.
  for (let step = 0; step < 9 && document.activeElement !== line; step++) await press('{Tab}');
  expect(document.activeElement).toBe(line);
  const width = () => Number(line.getAttribute('aria-valuenow'));
  const before = width();
  await press(wider);
  await press(wider);
  await expect.poll(width).toBe(before + 20);
  await press(narrower);
  await expect.poll(width).toBe(before + 10);
  // Takes back only the last press, from 10 to 20 pixels above the first width, so that press was
  // a step of its own.
  editor.state.undoManager.undo();
  await expect.poll(width).toBe(before + 20);
});
