/*
 * Runs the edits on whole editor states and compares the blocks, the selection and the undo stack
 * afterwards. The helpers build stored blocks and selections in short form. The cases cover the
 * three ways an answer can go: line by line into the blocks, in place of the whole selection, or
 * below it.
 */
import { expect, test } from 'vitest';
import type { NodeJson } from '~/editor/core/node.ts';
import type { Selection } from '~/editor/core/selection.ts';
import { editorWith } from '~/editor/services/testing/check_edit.ts';
import { block, blockWith, bullet, divider, table } from '~/editor/services/testing/stored_blocks.ts';
import { insertBelowSelection, replaceSelectedWords, selectedWords } from './smart_edit.ts';
import { smartEditActions } from './smart_edit_actions.ts';

const line = (text: string) => block('paragraph', text);
/**
 * Each pair is the index of a top block and an offset in its text.
 */
const select = (start: readonly [number, number], end: readonly [number, number]): Selection => ({
  start: { path: [start[0]], offset: start[1] },
  end: { path: [end[0]], offset: end[1] },
});
/**
 * A piece that isn't bold gets no attributes at all, as spreading false adds nothing.
 */
const bold = (...insert: [string, boolean][]): NodeJson =>
  blockWith('paragraph', '', {
    delta: insert.map(([text, isBold]) => ({ insert: text, ...(isBold && { attributes: { bold: true } }) })),
  });

// The selection runs backwards, from the last block to the first, so this also checks that it is
// put in order. Offset 4 leaves "two" of the first block and "four" of the last; the divider and
// the empty line have no words to send.
test('sends the selected words alone, a block at a time or all at once', () => {
  const blocks = [line('one two'), divider, line(''), bullet('three'), line('four five')];
  const texts = selectedWords(editorWith(blocks, select([4, 4], [0, 4]))).map(({ text }) => text);
  expect(texts).toEqual(['two', 'three', 'four']);
  expect(smartEditActions.fixSpelling.prompts(texts)).toEqual(
    texts.map((text) => `Correct this to standard English:\n\n${text}`),
  );
  expect(smartEditActions.summarize.prompts(texts)).toEqual(['two\nthree\nfour\n\nTl;dr']);
});

// The first four answers have as many lines as there are blocks with selected words, so each block
// is rewritten in place; the last three differ in number and replace the whole selection. The end
// of the selection follows the growth: "Fridy" to "Friday" moves it from 8 to 9, "twoo" to "two"
// from 4 to 3. In the fourth case "5*3*2" had its stars before, so its line isn't read as
// Markdown, while the line beside it is.
test.each<[string, NodeJson[], Selection, string, NodeJson[], Selection]>([
  [
    'within a line',
    [line('on Fridy, at eight')],
    select([0, 3], [0, 8]),
    'Friday',
    [line('on Friday, at eight')],
    select([0, 3], [0, 9]),
  ],
  [
    'a line for each block, of whatever kind',
    [bullet('wone'), divider, line(''), bullet('twoo three')],
    select([0, 1], [3, 4]),
    'one\n\ntwo',
    [bullet('wone'), divider, line(''), bullet('two three')],
    select([0, 1], [3, 3]),
  ],
  [
    'words whose neighbors look otherwise',
    [bold(['See ', false], ['the van', true], [' on fridy', false])],
    select([0, 0], [0, 20]),
    'See the van on Friday',
    [bold(['See ', false], ['the van', true], [' on Friday', false])],
    select([0, 0], [0, 21]),
  ],
  [
    'what has got signs for its looks, and what has had them before',
    [line('on Fridy'), line('5*3*2')],
    select([0, 0], [1, 5]),
    'on **Friday**\n5*3*2 m',
    [bold(['on ', false], ['Friday', true]), line('5*3*2 m')],
    select([0, 0], [1, 7]),
  ],
  [
    'one line by two',
    [line('before old after')],
    select([0, 7], [0, 10]),
    'new\nand newer',
    [line('before new'), line('and newer after')],
    select([0, 7], [1, 9]),
  ],
  [
    'a line by a list',
    [line('old')],
    select([0, 0], [0, 3]),
    'Do:\n\n- a\n- b',
    [line('Do:'), bullet('a'), bullet('b')],
    select([0, 0], [2, 1]),
  ],
  [
    'three lines by one, and nothing beneath them',
    [line('a one'), line('two'), block('paragraph', 'three b', bullet('child'))],
    select([0, 2], [2, 5]),
    'all',
    [block('paragraph', 'a all b', bullet('child'))],
    select([0, 2], [0, 5]),
  ],
])('replaces %s', (_, before, selection, answer, after, selected) => {
  const state = editorWith(before, selection);
  replaceSelectedWords(state, answer);
  // Both sides come out of an editor, so they are compared in the same stored form.
  expect(state.document.root.toJson().children).toEqual(editorWith(after).document.root.toJson().children);
  expect(state.selection).toEqual(selected);
  // A single undo must bring everything back and leave the stack empty: the replacement is one
  // step, however many blocks it touches.
  state.undoManager.undo();
  expect(state.document.root.toJson().children).toEqual(editorWith(before).document.root.toJson().children);
  expect(state.undoManager.undoStack).toEqual([]);
});

// A formula is one letter in the block but several in the words sent, so the 26 selected letters
// become 28. The words "a^2" are found in the answer, and that formula stays. "b" isn't found
// behind it, so its letter is replaced like plain text. The new end is 9 + 1 + 20 = 30.
test('sends the words of a formula, and keeps it where they are still there', () => {
  const formula = (text: string) => ({ insert: '$', attributes: { formula: text } });
  const delta = [{ insert: 'Teh area ' }, formula('a^2'), { insert: ' costs $5, not ' }, formula('b')];
  const state = editorWith([blockWith('paragraph', '', { delta })], select([0, 0], [0, 26]));
  expect(selectedWords(state).map(({ text }) => text)).toEqual(['Teh area a^2 costs $5, not b']);
  replaceSelectedWords(state, 'The area a^2 costs $5, and not c');
  expect(state.getNodeAtPath([0])!.delta!.toJson()).toEqual([
    { insert: 'The area ' },
    formula('a^2'),
    { insert: ' costs $5, and not c' },
  ]);
  expect(state.selection).toEqual(select([0, 0], [0, 30]));
});

// The path leads from the table to the cell to its paragraph. Two lines for one block would
// otherwise become two paragraphs, but here they are joined by a line break.
test('leaves a table whole: several lines stay in their cell, or come below it', () => {
  const cell: Selection = { start: { path: [0, 0, 0], offset: 0 }, end: { path: [0, 0, 0], offset: 3 } };
  const state = editorWith([table(['one', 'two'])], cell);
  replaceSelectedWords(state, 'a\nb');
  expect(state.document.root.toJson().children).toEqual(
    editorWith([table(['a\nb', 'two'])]).document.root.toJson().children,
  );
  // Goes on with the selection that the replacement left in the cell. The new blocks start at path
  // 1, behind the whole table.
  insertBelowSelection(state, 'c\n\nd');
  expect(state.document.root.children.slice(1).map(({ delta }) => delta!.toPlainText())).toEqual(['c', 'd']);
  expect(state.selection).toEqual(select([1, 0], [2, 1]));
});

// Three lines match the three visible texts, so each is rewritten and the folded child isn't
// touched. "all" is one line for three: replacing would delete the child, so it goes below and the
// old blocks stay.
test('notes that are folded away between the words are neither sent nor changed, nor lost', () => {
  const notes = blockWith('toggle_list', 'two', { collapsed: true }, line('nobody sees this'));
  const open = () => editorWith([line('one'), notes, line('three')], select([0, 0], [2, 5]));
  expect(selectedWords(open()).map(({ text }) => text)).toEqual(['one', 'two', 'three']);
  for (const [answer, after] of [
    ['1\n2\n3', [line('1'), { ...notes, data: { ...notes.data, delta: [{ insert: '2' }] } }, line('3')]],
    ['all', [line('one'), notes, line('three'), line('all')]],
  ] as const) {
    // Each answer gets an editor of its own, as the replacement changes the document.
    const state = open();
    replaceSelectedWords(state, answer);
    expect(state.document.toJson().document.children, answer).toEqual(after);
  }
});
