/*
 * Checks how toggle lists behave under editing: what Enter does in open, folded and empty ones,
 * that other keys and folding leave neither text nor caret out of sight, and that deletion and
 * undo treat folded content properly. Most cases give a document, a caret and an edit, and compare
 * the document and the caret afterwards. The rest drive an editor state directly, since they fold
 * lists or need several steps.
 */
import { describe, expect, test } from 'vitest';
import { press, type } from '~/editor/commands/testing/press_key.ts';
import type { NodeJson } from '~/editor/core/node.ts';
import { caretAt } from '~/editor/core/selection.ts';
import { paragraph } from '~/editor/core/testing/check_transaction.ts';
import { deleteSelection } from '~/editor/services/input/delete_selection.ts';
import { checkEdit, editorWith } from '~/editor/services/testing/check_edit.ts';
import { blockWith, bullet } from '~/editor/services/testing/stored_blocks.ts';
import { toggleCollapsed } from './toggle_collapsed.ts';

/**
 * Takes the fold first, so that `open` and `folded` below read like the other block builders in
 * the expected documents.
 */
const list =
  (collapsed: boolean) =>
  (text: string, ...children: NodeJson[]) =>
    blockWith('toggle_list', text, { collapsed }, ...children);
const [open, folded] = [list(false), list(true)];

describe('Enter', () => {
  // A row holds its title, the document before, the caret's offset in the first block, the
  // document after, and the path of the block where the caret ends.
  test.each<[string, NodeJson[], number, NodeJson[], readonly number[]]>([
    [
      'in an open list begins its first line',
      [open('abcd', bullet('e'))],
      2,
      [open('ab', paragraph('cd'), bullet('e'))],
      [0, 0],
    ],
    [
      'in a folded one begins another, and a line to go on with',
      [folded('abcd', bullet('e'))],
      2,
      [folded('ab', bullet('e')), folded('cd'), paragraph('')],
      [1],
    ],
    [
      'behind a folded one needs no second empty line',
      [folded('a'), paragraph('')],
      1,
      [folded('a'), folded(''), paragraph('')],
      [1],
    ],
    [
      'before a folded one moves it down',
      [folded('a', bullet('b'))],
      0,
      [paragraph(''), folded('a', bullet('b'))],
      [1],
    ],
    [
      'in an empty folded one ends it, and shows what was in it',
      [folded('', bullet('a'))],
      0,
      [paragraph('', bullet('a'))],
      [0],
    ],
  ])('%s', (_, before, offset, after, caret) => {
    const selection = caretAt([0], offset);
    expect(checkEdit({ before, selection, edit: type('\n'), after, selectionAfter: caretAt(caret) })).toBe(
      true,
    );
  });
});

test('Enter in its empty last line leads out of it, and in no other', () => {
  // The caret stands in the second of two empty lines. Enter moves that line out from [0, 1] to
  // [1] and leaves the first one in the list.
  const before = [open('a', paragraph(''), paragraph(''))];
  const after = [open('a', paragraph('')), paragraph('')];
  checkEdit({ before, selection: caretAt([0, 1]), edit: type('\n'), after, selectionAfter: caretAt([1]) });
  // From [0, 0] another empty line still follows, so Enter adds a third and the caret steps on to
  // [0, 1].
  const longer = [open('a', paragraph(''), paragraph(''), paragraph(''))];
  checkEdit({
    before,
    selection: caretAt([0, 0]),
    edit: type('\n'),
    after: longer,
    selectionAfter: caretAt([0, 1]),
  });
});

describe('no edit puts words where nobody sees them', () => {
  // Backspace and Delete join `b` to the visible heading, not to the hidden bullet. Tab does put
  // `b` beneath the list, so there the list has to open.
  const before = [folded('a', bullet('hidden')), paragraph('b')];
  test.each<[string, ReturnType<typeof caretAt>, NodeJson[], ReturnType<typeof caretAt>]>([
    ['Backspace', caretAt([1]), [folded('ab', bullet('hidden'))], caretAt([0], 1)],
    ['Delete', caretAt([0], 1), [folded('ab', bullet('hidden'))], caretAt([0], 1)],
    ['Tab', caretAt([1], 1), [open('a', bullet('hidden'), paragraph('b'))], caretAt([0, 1], 1)],
  ])('%s', (key, selection, after, selectionAfter) => {
    checkEdit({ before, selection, edit: press(key), after, selectionAfter });
  });

  test('folding takes the caret out to the heading', () => {
    // The caret starts in the child, the part that is about to be hidden.
    const state = editorWith([open('abc', bullet('d'))], caretAt([0, 0], 1));
    toggleCollapsed(state, state.getNodeAtPath([0])!);
    expect(state.document.root.toJson().children).toEqual([folded('abc', bullet('d'))]);
    // The end of the heading `abc` is offset 3.
    expect(state.selection).toEqual(caretAt([0], 3));
    toggleCollapsed(state, state.getNodeAtPath([0])!);
    expect(state.document.root.toJson().children).toEqual([open('abc', bullet('d'))]);
  });
});

test('a folded list that is selected among others goes with all that is in it', () => {
  const state = editorWith([paragraph('ab'), folded('c', bullet('d')), paragraph('e')]);
  // The start lies behind the end, as in a selection made upwards. It covers `b` and the whole
  // heading `c`, so the list goes, and the hidden `d` must go with it instead of moving up into
  // sight.
  deleteSelection(state, { start: { path: [1], offset: 1 }, end: { path: [0], offset: 1 } });
  expect(state.document.root.toJson().children).toEqual([paragraph('a'), paragraph('e')]);
});

test('after an undo one can fold and unfold lists, and still do again what was undone, in sight', () => {
  const before = [open('a', paragraph('b')), folded('c', paragraph('d'))];
  const state = editorWith(before, caretAt([0, 0], 1));
  type('\n')(state);
  // Kept from right after Enter, because the undo below changes the state's selection and the last
  // check needs this one.
  const { selection } = state;
  state.undoManager.undo();
  // The second list is turned twice and ends folded as it began. The first is turned once, so it
  // is folded over the very line that Enter was typed in.
  for (const index of [0, 1, 1]) toggleCollapsed(state, state.getNodeAtPath([index])!);
  // What one has only looked at can be taken back, too.
  state.undoManager.undo();
  state.undoManager.redo();
  state.undoManager.redo();
  // Enter has been done again, and the first list stands open, since the caret is back inside it.
  expect([state.document.root.toJson().children, state.selection]).toEqual([
    [open('a', paragraph('b'), paragraph('')), before[1]],
    selection,
  ]);
});
