/*
 * Checks the two directions between a block and the hidden field without any browser: a change in
 * the field's text becomes an edit of the block, and the editor's selection becomes the field's
 * text. Both tables draw a field as a string with bars, which one helper turns into a value with
 * offsets. Offsets in such a value count the blank at the front, those expected of an edit don't.
 */
import { describe, expect, test } from 'vitest';
import { blankDocument } from '~/editor/core/document.ts';
import { EditorState } from '~/editor/core/editor_state.ts';
import { Node } from '~/editor/core/node.ts';
import { paragraphNode } from '~/editor/core/node_builders.ts';
import { caretAt, type Selection, selectionIn } from '~/editor/core/selection.ts';
import { fieldValueOf, textEditBetween } from './field_value.ts';

/** A field as it looks: "|" is the caret, or two of them the ends of the selection. */
function field(drawn: string) {
  const [before = '', selected = '', after] = drawn.split('|');
  // With one bar the third part is undefined and the field has a caret. An empty third part still
  // means two bars: ' a|bc|' gives the text ' abc', selected from 2 to 4.
  if (after === undefined) return { text: before + selected, start: before.length, end: before.length };
  return { text: before + selected + after, start: before.length, end: before.length + selected.length };
}

describe('what was typed', () => {
  // The caret decides between equal letters. From ' aaa' to ' aa|aa' the text grows by 1 with the
  // caret at 3, so both ends of the edit meet at 2, which is 1 without the blank.
  test.each([
    ['a letter at the end', ' abc', ' abcd|', [3, 3, 'd']],
    ['a letter among its like', ' aaa', ' aa|aa', [1, 1, 'a']],
    ['one of several equal letters taken away', ' aaa', ' a|a', [1, 2, '']],
    ['the letter behind the caret taken away', ' aab', ' a|b', [1, 2, '']],
    ['Backspace at the start', ' abc', '|abc', [0, 0, '']],
    ['Backspace at the start of an indented text', '  abc', '| abc', [0, 0, '']],
    ['everything typed over, the blank as well', ' abc', 'x|', [0, 3, 'x']],
    ['a corrected word behind which more was typed', ' teh cat', ' the cat|', [1, 3, 'he']],
    ['a corrected word ahead of the caret', ' a teh', ' a| the', [3, 5, 'he']],
    ['a word in place of a composed sound', ' にほん', ' 日本|', [0, 3, '日本']],
    ['one emoji in place of another', ' 😀', ' 😁|', [0, 2, '😁']],
    ['another emoji with the same second half', ' 😀', ' 🨀|', [0, 2, '🨀']],
    ['several lines', ' ab', ' a1\n2|b', [1, 1, '1\n2']],
  ] as const)('%s', (_, before, after, [start, end, text]) => {
    expect(textEditBetween(before, field(after))).toEqual({ start, end, text });
  });
});

describe('the field', () => {
  const state = new EditorState(blankDocument());
  state.document.insert(
    [0],
    [paragraphNode({ text: 'abc' }), new Node({ type: 'divider' }), paragraphNode({ text: 'one\r\ntwo' })],
  );
  const across: Selection = { start: { path: [0], offset: 1 }, end: { path: [2], offset: 5 } };

  test.each([
    ['a caret', caretAt([0], 3), ' abc|'],
    ['a selection made backwards', selectionIn([0], 3, 1), ' a|bc|'],
    ['a selection over blocks, joined', across, ' a|two'],
    ['the same, made backwards', { start: across.end, end: across.start }, ' a|two'],
    ['line ends that a field would shorten', caretAt([2], 5), ' one\n\n|two'],
    ['a block without text, the caret behind it', caretAt([1], 1), ' |'],
    ['nothing selected', null, ' |'],
  ])('for %s', (_, selection, drawn) => {
    state.selection = selection;
    expect(fieldValueOf(state)).toEqual(field(drawn));
  });
});
