/*
 * Checks how looks are set on selected text, and how a style is switched at a caret for what is
 * typed next. Bold goes through the Control+b shortcut, so the way from key to command is tested
 * along with it; links use the functions of text_formats directly. Edits of blocks are compared
 * before and after, toggled styles are read from the state.
 */
import { expect, test } from 'vitest';
import type { Attributes } from '~/editor/core/attributes.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { NodeJson } from '~/editor/core/node.ts';
import { caretAt, selectionIn } from '~/editor/core/selection.ts';
import { paragraph } from '~/editor/core/testing/check_transaction.ts';
import { checkEdit, editorWith } from '../services/testing/check_edit.ts';
import { block, divider } from '../services/testing/stored_blocks.ts';
import { press } from './testing/press_key.ts';
import { canHaveLooks, formatDelta, getDeltaAttributeValueInSelection, isStyleOn } from './text_formats.ts';

const rich = (...runs: [string, Attributes?][]): NodeJson => ({
  type: 'paragraph',
  data: { delta: runs.map(([insert, attributes]) => ({ insert, ...(attributes && { attributes }) })) },
});
const bold = { bold: true };

test('a style covers all of the selected text, and next time none', () => {
  // Runs backwards, from the third block up to the first. In reading order it covers "b" and "c";
  // "b" is plain, so the first press makes both bold.
  const selection = { start: { path: [2], offset: 1 }, end: { path: [0], offset: 1 } };
  const covered = [rich(['a'], ['b', bold]), divider, rich(['c', bold], ['d'])];
  checkEdit({
    before: [paragraph('ab'), divider, rich(['c', bold], ['d'])],
    selection,
    edit: press('Control+b'),
    after: covered,
    selectionAfter: selection,
  });
  // Switching off writes false; only a null takes the attribute away.
  checkEdit({
    before: covered,
    selection,
    edit: press('Control+b'),
    after: [rich(['a'], ['b', { bold: false }]), divider, rich(['c', { bold: false }], ['d'])],
  });
});

test('empty lines have no style, and can be given none', () => {
  const edit = (state: EditorState) => {
    expect(isStyleOn(state, 'bold')).toBe(false);
    press('Control+b')(state);
  };
  // Both blocks give the empty range 0 to 0, so there are no selected texts. That must count as
  // not bold, although a test of every text in an empty list would succeed.
  const selection = { start: { path: [0], offset: 0 }, end: { path: [1], offset: 0 } };
  checkEdit({ before: [paragraph(''), paragraph('a')], selection, edit });
});

test.each([
  ['behind bold text, bold goes off', 1, false],
  ['behind plain text it comes on', 2, true],
  ['as it does at the start', 0, true],
])('at a caret %s, and back with the next press', (_, offset, on) => {
  const state = editorWith([rich(['a', bold], ['b'])], caretAt([0], offset));
  press('Control+b')(state);
  expect(state.toggledStyles.state).toEqual({ bold: on });
  // The toggled style now outweighs the letter before the caret, so this press turns it round.
  press('Control+b')(state);
  expect(state.toggledStyles.state).toEqual({ bold: !on });
});

test('code has no looks, neither the selected one nor what is typed next', () => {
  const code = block('code', 'ab');
  for (const selection of [selectionIn([0], 0, 1), caretAt([0], 1)]) {
    const state = editorWith([code], selection);
    press('Control+b')(state);
    expect([canHaveLooks(state), state.toggledStyles.state]).toEqual([false, {}]);
    expect(state.document.toJson().document.children).toEqual([code]);
  }
  // Over several blocks looks are allowed, and the code among them is passed over.
  checkEdit({
    before: [paragraph('a'), code],
    selection: { start: { path: [0], offset: 0 }, end: { path: [1], offset: 2 } },
    edit: press('Control+b'),
    after: [rich(['a', bold]), code],
  });
});

test('the first value in the selection counts', () => {
  const state = editorWith([rich(['a', { href: 'x' }], ['b'], ['c', { href: 'y' }])]);
  expect(getDeltaAttributeValueInSelection(state, 'href', selectionIn([0], 1, 3))).toBe('y');
  // Backwards from 3 to 0, yet the search still begins at the start of the text and finds "x".
  expect(getDeltaAttributeValueInSelection(state, 'href', selectionIn([0], 3, 0))).toBe('x');
  expect(getDeltaAttributeValueInSelection(state, 'bold', selectionIn([0], 0, 3))).toBeNull();
});

test('null takes an attribute away', () => {
  checkEdit({
    before: [rich(['ab', { href: 'x', bold: true }])],
    selection: selectionIn([0], 0, 1),
    edit: (state) => formatDelta(state, { href: null }),
    after: [rich(['a', bold], ['b', { href: 'x', bold: true }])],
  });
});
