/*
 * Checks how an edit that an input method made to its field is carried over to the document, the
 * selection and the undo stack. One table covers single edits: blocks and a selection go in, and
 * the resulting JSON and selection are compared as a pair. The tests after it hold on to the
 * editor state, because what they check builds up over several edits, such as a style that stays
 * switched on or steps that are undone one by one.
 */
import { describe, expect, test, vi } from 'vitest';
import type { NodeJson } from '~/editor/core/node.ts';
import { caretAt, type Selection, selectionIn } from '~/editor/core/selection.ts';
import { paragraph } from '~/editor/core/testing/check_transaction.ts';
import { standardDispatcher } from '../../commands/testing/press_key.ts';
import { CommandDispatcher } from '../keyboard/command_dispatcher.ts';
import { editorWith } from '../testing/check_edit.ts';
import { blockWith, bullet, divider, heading, table } from '../testing/stored_blocks.ts';
import type { TextEdit } from './field_value.ts';
import { applyTyping } from './typing.ts';

/**
 * Start and end are the same offset, so nothing is replaced. With an empty text, this is the edit
 * that applyTyping hands on as a Backspace.
 */
const insert = (offset: number, text: string): TextEdit => ({ start: offset, end: offset, text });
const bold = { bold: true };
const rich = (...delta: object[]): NodeJson => ({ type: 'paragraph', data: { delta } });

/** Types into an editor in which a star is a shortcut and all other signs are mere signs. */
function type(before: NodeJson[], selection: Selection, ...edits: TextEdit[]) {
  const state = editorWith(before, selection);
  const dispatcher = new CommandDispatcher(state);
  // Returning true takes the star: applyTyping then stops before it writes. Signs without an entry
  // here come through as text.
  dispatcher.shortcuts = { commands: [], characters: [{ key: 'star', character: '*', handler: () => true }] };
  for (const edit of edits) applyTyping(state, dispatcher, edit);
  return { blocks: state.document.root.toJson().children, selection: state.selection };
}

describe('typing', () => {
  // Traced for the star behind a backslash: the text up to the caret plus the sign is "a\*", and
  // the star shortcut would take the sign if the backslash were gone. The edit therefore becomes
  // start 1, end 2, text "*", which leaves "a*" with the caret at 2. Without the backslash the
  // shortcut takes the star, and block and caret stay as they were.
  test.each<[string, NodeJson[], Selection, TextEdit, NodeJson[], Selection]>([
    [
      'a sign that a shortcut takes',
      [paragraph('a')],
      caretAt([0], 1),
      insert(1, '*'),
      [paragraph('a')],
      caretAt([0], 1),
    ],
    [
      'the same behind a backslash',
      [paragraph('a\\')],
      caretAt([0], 2),
      insert(2, '*'),
      [paragraph('a*')],
      caretAt([0], 2),
    ],
    [
      'a blank behind a backslash and a sign',
      [paragraph('\\#')],
      caretAt([0], 2),
      insert(2, ' '),
      [paragraph('# ')],
      caretAt([0], 2),
    ],
    [
      'on a picture: in a line behind it',
      [divider],
      caretAt([0], 1),
      insert(0, 'a'),
      [divider, paragraph('a')],
      caretAt([1], 1),
    ],
    [
      'over a selection from a picture into a heading',
      [divider, heading('abc')],
      { start: { path: [0], offset: 1 }, end: { path: [1], offset: 1 } },
      insert(0, 'x'),
      [heading('xbc')],
      caretAt([0], 1),
    ],
    [
      'over a selection from a heading into a list',
      [heading('ab'), bullet('cd', bullet('e'))],
      { start: { path: [1], offset: 1 }, end: { path: [0], offset: 1 } },
      insert(1, 'x'),
      [heading('axd'), bullet('e')],
      caretAt([0], 2),
    ],
    [
      'lines in a list: an item each, and none of an empty one',
      [blockWith('bulleted_list', 'ab', { textDirection: 'rtl' }, bullet('c'))],
      caretAt([0], 1),
      insert(1, '1\n\n3'),
      [
        blockWith('bulleted_list', 'a1', { textDirection: 'rtl' }),
        blockWith('bulleted_list', '3b', { textDirection: 'rtl' }, bullet('c')),
      ],
      caretAt([1], 1),
    ],
    [
      'lines in a heading that folds: the others stand in it',
      [blockWith('toggle_list', 'a', { collapsed: false }, paragraph('c'))],
      caretAt([0], 1),
      insert(1, '1\n2'),
      [blockWith('toggle_list', 'a1', { collapsed: false }, paragraph('2'), paragraph('c'))],
      caretAt([0, 0], 1),
    ],
    [
      'lines behind an item: what is beneath it stays there',
      [bullet('a', bullet('b'))],
      caretAt([0], 1),
      insert(1, '\n1\n2'),
      [bullet('a', bullet('b')), bullet('1'), bullet('2')],
      caretAt([2], 1),
    ],
    [
      'lines in a paragraph',
      [blockWith('paragraph', 'ab', { textDirection: 'rtl' })],
      caretAt([0], 1),
      insert(1, '1\n\n3'),
      ['a1', '', '3b'].map((text) => blockWith('paragraph', text, { textDirection: 'rtl' })),
      caretAt([2], 1),
    ],
    [
      'lines in a table cell, as one block',
      [table(['ab'])],
      caretAt([0, 0, 0], 1),
      insert(1, '1\n2'),
      [table(['a1\n2b'])],
      caretAt([0, 0, 0], 4),
    ],
    [
      'a corrected word looks like the wrong one',
      [rich({ insert: 'teh', attributes: bold }, { insert: ' cat' })],
      caretAt([0], 4),
      { start: 0, end: 3, text: 'The' },
      [rich({ insert: 'The', attributes: bold }, { insert: ' cat' })],
      caretAt([0], 3),
    ],
    [
      'a letter over a mention is a mere letter',
      [rich({ insert: '$', attributes: { mention: { page: '1' } } })],
      selectionIn([0], 0, 1),
      { start: 0, end: 1, text: 'a' },
      [paragraph('a')],
      caretAt([0], 1),
    ],
  ])('%s', (_, before, selection, edit, after, selectionAfter) => {
    // No selection from the field is passed, so the caret is expected right behind the new text.
    // In the corrected word it moves from 4 to 3.
    expect(type(before, selection, edit)).toEqual({ blocks: after, selection: selectionAfter });
  });

  test('a style that was switched on holds until the caret goes elsewhere', () => {
    const state = editorWith([paragraph('a')], caretAt([0], 1));
    const dispatcher = new CommandDispatcher(state);
    state.toggledStyles.state = { code: true };
    applyTyping(state, dispatcher, insert(1, 'b'));
    applyTyping(state, dispatcher, insert(2, 'c'));
    // Typing has already brought the caret to 3. Setting the selection anew is what has to end the
    // style, even though the offset stays the same.
    state.selection = caretAt([0], 3);
    applyTyping(state, dispatcher, insert(3, 'd'));
    expect(state.getNodeAtPath([0])?.delta?.toJson()).toEqual([
      { insert: 'a' },
      { insert: 'bc', attributes: { code: true } },
      { insert: 'd' },
    ]);
  });

  test.each([
    ['another letter', 'recieved', { start: 3, end: 5, text: 'ei' }, 'received'],
    ['one more', 'dont', { start: 3, end: 3, text: "'" }, "don't"],
  ])('%s in a word behind the caret is none that a style was switched on for', (_, wrong, edit, right) => {
    const state = editorWith([paragraph(wrong)], caretAt([0], wrong.length));
    state.toggledStyles.state = bold;
    const dispatcher = new CommandDispatcher(state);
    // The edit lies away from the caret, so it is written without the bold, which stays switched
    // on for later. The last argument puts the caret at the word's end, 8 in "received". Otherwise
    // it would stand at 5, and " now" would count as written elsewhere and stay plain.
    applyTyping(state, dispatcher, edit, { start: right.length, end: right.length });
    applyTyping(state, dispatcher, insert(right.length, ' now'));
    expect(state.getNodeAtPath([0])?.delta?.toJson()).toEqual([
      { insert: right },
      { insert: ' now', attributes: bold },
    ]);
  });

  test('Enter and Backspace of a soft keyboard do what those keys do, also in a table', () => {
    const blocks = [table(['a', 'b'], ['c', 'd'])];
    const state = editorWith(blocks, caretAt([0, 2, 0]));
    // At the start of a cell there is no letter to take away, so this goes to the Backspace
    // command, which must neither leave the cell nor join it with another.
    applyTyping(state, standardDispatcher(state), insert(0, ''));
    expect(state.selection).toEqual(caretAt([0, 2, 0]));
    // The Enter command takes the line break and moves on to the next cell, so none is written
    // into the text.
    applyTyping(state, standardDispatcher(state), insert(0, '\n'));
    expect(state.selection).toEqual(caretAt([0, 3, 0]));
    expect(state.document.root.toJson().children).toEqual(blocks);
  });

  test('undo takes back one line after the other, however fast they were written', () => {
    // Nothing advances the faked clock, so all letters fall into the same instant and a pause
    // can't be what parts the undo steps.
    vi.useFakeTimers({ toFake: ['performance'] });
    const state = editorWith([paragraph('')], caretAt([0]));
    for (const letter of 'milk\neggs\nbread') {
      // The offset is read anew for each letter, since a line break puts the caret at the start of
      // a new block.
      applyTyping(state, standardDispatcher(state), insert(state.selection!.start.offset, letter));
    }
    const seen: number[] = [];
    while (state.undoManager.undoStack.length > 0) {
      state.undoManager.undo();
      seen.push(state.document.root.children.length);
    }
    // Three steps, one for each line. The first undo still leaves three blocks, so the break that
    // opened the last line goes only with the second.
    expect(seen).toEqual([3, 2, 1]);
    vi.useRealTimers();
  });
});
