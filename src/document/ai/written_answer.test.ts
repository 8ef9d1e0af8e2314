/*
 * Checks how `WrittenAnswer` puts Markdown into a document and takes it away again while people
 * edit around it. Each test opens a small document, lets an answer be written beside one of its
 * lines, mixes in edits or undo steps, and compares what is left. Paths count from zero: `[1]` is
 * the second block, `[3, 0]` the first child of the fourth.
 */
import { expect, test } from 'vitest';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import { paragraphNode } from '~/editor/core/node_builders.ts';
import { nodesBetween } from '~/editor/core/node_iterator.ts';
import { editorWith } from '~/editor/services/testing/check_edit.ts';
import { block, bullet } from '~/editor/services/testing/stored_blocks.ts';
import { WrittenAnswer } from './written_answer.ts';

const open = (...texts: string[]) => editorWith(texts.map((text) => block('paragraph', text)));
/**
 * Reads the top level alone and needs a text in each block there, so the test with a table gathers
 * its words another way.
 */
const texts = ({ document }: EditorState) => document.root.children.map(({ delta }) => delta!.toPlainText());
const type = (state: EditorState, line: number, offset: number, text: string) => {
  const transaction = createTransaction(state);
  transaction.insertText(state.getNodeAtPath([line])!, offset, text);
  state.apply(transaction);
};

test('comes as blocks, in the place of an empty line or below another, as one step to undo', () => {
  const state = open('above', '', 'below');
  new WrittenAnswer(state, state.getNodeAtPath([1])!).write('**one**\n\n- two');
  const [, one, two] = state.document.toJson().document.children!;
  expect(one).toEqual({
    type: 'paragraph',
    data: { delta: [{ insert: 'one', attributes: { bold: true } }] },
  });
  expect(two).toEqual(bullet('two'));
  // "above" isn't empty, so this answer goes below it and pushes the first one down.
  new WrittenAnswer(state, state.getNodeAtPath([0])!).write('three\r\n\r\nfour');
  expect(texts(state).slice(0, 3)).toEqual(['above', 'three', 'four']);
  state.undoManager.undo();
  // Two undos for two answers, and the stack is empty: each `write` was a single step.
  state.undoManager.undo();
  expect(texts(state)).toEqual(['above', '', 'below']);
  expect(state.undoManager.undoStack).toEqual([]);
});

test.each<[string, (answer: WrittenAnswer) => void, string]>([
  ['another answer', (answer) => answer.write('new'), 'new'],
  ['an empty line', (answer) => answer.discard(), ''],
])(
  'gives way to %s, and leaves what people have written around it, in it and beneath it',
  (_, replace, text) => {
    const state = open('above', '', 'below');
    const answer = new WrittenAnswer(state, state.getNodeAtPath([1])!);
    answer.write('first\n\nsecond line\n\nthird');
    // The answer stands at 1 to 3, so this goes beneath "third". Offset 7 further down is right
    // behind "second ".
    const beneath = createTransaction(state);
    beneath.insertNode([3, 0], paragraphNode({ text: 'mine, too' }));
    state.apply(beneath);
    type(state, 0, 5, ', and more');
    type(state, 2, 7, 'mine ');
    expect(answer.text).toBe('first\nsecond mine line\nthird');
    replace(answer);
    // "first" is gone and its place taken. Of "second mine line" only "mine " stays, and "third"
    // loses its text but remains as an empty block, because it holds a child that isn't the
    // answer's.
    expect(texts(state)).toEqual(['above, and more', text, 'mine ', '', 'below']);
    expect(state.getNodeAtPath([3, 0])?.delta?.toPlainText()).toBe('mine, too');
  },
);

test('takes lists and tables away with all that it has put there, and only that', () => {
  const state = open('above', '', 'below');
  const answer = new WrittenAnswer(state, state.getNodeAtPath([1])!);
  answer.write('- a\n  - b\n- c\n\n| d | e |\n| - | - |\n| f | g |\n\n---');
  const insert = (path: number[]) => {
    const transaction = createTransaction(state);
    transaction.insertText(state.getNodeAtPath(path)!, 1, 'mine');
    state.apply(transaction);
  };
  // `[1, 0]` is "b" beneath "a", and `[3, 0, 0]` is the line in the table's first cell, "d". They
  // become "bmine" and "dmine".
  insert([1, 0]);
  insert([3, 0, 0]);
  answer.discard();
  // The empty line is back in second place. "a" stays without its text to hold "mine", and the
  // table stays for the other "mine"; "c" and the divider go.
  expect(state.document.root.children.map(({ type }) => type)).toEqual([
    ...['paragraph', 'paragraph', 'bulleted_list', 'table', 'paragraph'],
  ]);
  const words = [...nodesBetween(state.document.root)].map(({ delta }) => delta?.toPlainText() ?? '');
  expect(words.filter(Boolean)).toEqual(['above', 'mine', 'mine', 'below']);
});

test('finds a place also when its line is gone, and forgets an answer that was undone', () => {
  const state = open('above', '', 'below');
  const answer = new WrittenAnswer(state, state.getNodeAtPath([1])!);
  const transaction = createTransaction(state);
  transaction.deleteNodesAtPath([1]);
  state.apply(transaction);
  answer.write('one');
  // With its line deleted, the answer has nothing to stand beside and goes to the end of the
  // document.
  expect(texts(state)).toEqual(['above', 'below', 'one']);
  state.undoManager.undo();
  // Undo took out "one" but not the earlier deletion, which is a step of its own. The next answer
  // finds nothing to replace and goes to the end again.
  expect(answer.isThere).toBe(false);
  answer.write('two');
  expect(texts(state)).toEqual(['above', 'below', 'two']);
});
