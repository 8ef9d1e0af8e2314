/*
 * Checks what Backspace, Delete, Enter, Tab and the arrow keys do to stored blocks and to the
 * selection. Most tests hand `checkEdit` the blocks before, a selection and a key press, together
 * with the blocks and the selection expected afterwards. Those that press several times or count
 * cells build a state with `editorWith` and look into it themselves. Numbers in brackets are
 * paths: [0, 1] is the second child of the first block.
 */
import { describe, expect, test } from 'vitest';
import { insertNewLine } from '~/editor/core/insert_new_line.ts';
import type { NodeJson } from '~/editor/core/node.ts';
import { caretAt, type Selection, selectionIn } from '~/editor/core/selection.ts';
import { paragraph } from '~/editor/core/testing/check_transaction.ts';
import { checkEdit, editorWith } from '../services/testing/check_edit.ts';
import { block, blockWith, bullet, divider, heading, table } from '../services/testing/stored_blocks.ts';
import { press } from './testing/press_key.ts';

/**
 * In order: title, keys, blocks before, selection, blocks after, selection after.
 */
type Case = [string, string, NodeJson[], Selection, NodeJson[], Selection | null];

/**
 * A block without a text, so no text can be joined to it.
 */
const picture: NodeJson = { type: 'image', data: { url: 'https://x.de/a.png' } };

// Backspace at the start of a block goes by steps. A list item first becomes a paragraph, which
// drops its tick but keeps its text direction and children; a paragraph that ends a list item
// leaves that item; otherwise its text joins the one before. An empty block before is removed
// instead, so that the lower one keeps its type, its level or its tick.
describe('Backspace and Delete', () => {
  // Where two texts join, the caret stands at the seam: 'b' at [1] joins 'xy' at [0, 0], and the
  // caret gets offset 2. The child 'c' doesn't follow into the deeper bullet but goes beneath [0],
  // and so keeps its depth. Blanks count with the word they are deleted with: from offset 10 in
  // 'one two   ', Control+Backspace takes three blanks and three letters and stops at 4. A divider
  // behind which words stand goes alone, while an empty line behind one goes itself and leaves the
  // caret on the divider.
  test.each<Case>([
    [
      'at the start of a list item: a paragraph with the same children',
      'Backspace',
      [blockWith('todo_list', 'a', { checked: true, textDirection: 'rtl' }, bullet('b'))],
      caretAt([0]),
      [blockWith('paragraph', 'a', { textDirection: 'rtl' }, bullet('b'))],
      caretAt([0]),
    ],
    [
      'at the start of a paragraph: joins the text before, in whatever depth',
      'Backspace',
      [bullet('a', bullet('xy')), paragraph('b', paragraph('c'))],
      caretAt([1]),
      [bullet('a', bullet('xyb'), paragraph('c'))],
      caretAt([0, 0], 2),
    ],
    [
      'of a first child that has siblings: joins the parent, and its children keep their place',
      'Backspace',
      [bullet('a', paragraph('b', paragraph('c')), paragraph('d'))],
      caretAt([0, 0]),
      [bullet('ab', paragraph('c'), paragraph('d'))],
      caretAt([0], 1),
    ],
    [
      'of the last line in a list item: leaves the item',
      'Backspace',
      [bullet('a', bullet('b'), paragraph('c')), paragraph('d')],
      caretAt([0, 1]),
      [bullet('a', bullet('b')), paragraph('c'), paragraph('d')],
      caretAt([1]),
    ],
    [
      'of a step that Enter has just begun: the picture below comes back to the step above',
      'Backspace',
      [block('numbered_list', 'a'), paragraph('', picture), block('numbered_list', 'b')],
      caretAt([1]),
      [block('numbered_list', 'a', picture), block('numbered_list', 'b')],
      caretAt([0], 1),
    ],
    ['in a divider', 'Backspace', [divider, paragraph('a')], caretAt([0], 1), [paragraph('a')], caretAt([0])],
    ['in a divider at the end', 'Backspace', [divider], caretAt([0]), [paragraph('')], caretAt([0])],
    ['with Shift', 'Shift+Backspace', [paragraph('ab')], caretAt([0], 1), [paragraph('b')], caretAt([0])],
    [
      'a word with the blanks behind it',
      'Control+Backspace',
      [paragraph('one two   ')],
      caretAt([0], 10),
      [paragraph('one ')],
      caretAt([0], 4),
    ],
    [
      'a word at the start: as without Control',
      'Control+Backspace',
      [paragraph('a'), paragraph('b')],
      caretAt([1]),
      [paragraph('ab')],
      caretAt([0], 1),
    ],
    [
      'selected words alone',
      'Control+Backspace',
      [paragraph('one two three')],
      selectionIn([0], 4, 8),
      [paragraph('one three')],
      caretAt([0], 4),
    ],
    [
      'a word with the blanks before it',
      'Control+Delete',
      [paragraph('one  two three')],
      caretAt([0], 3),
      [paragraph('one three')],
      caretAt([0], 3),
    ],
    [
      'all before the caret',
      'Control+Alt+Backspace',
      [paragraph('one two')],
      caretAt([0], 4),
      [paragraph('two')],
      caretAt([0]),
    ],
    [
      'in code all before the caret in its line',
      'Control+Alt+Backspace',
      [block('code', 'ab\ncde')],
      caretAt([0], 5),
      [block('code', 'ab\ne')],
      caretAt([0], 3),
    ],
    [
      'words behind a divider: it goes, and they stay',
      'Backspace',
      [paragraph('a'), divider, paragraph('b')],
      caretAt([2]),
      [paragraph('a'), paragraph('b')],
      caretAt([1]),
    ],
    [
      'words behind a divider that stands deeper',
      'Backspace',
      [bullet('a', divider), paragraph('b')],
      caretAt([1]),
      [bullet('a'), paragraph('b')],
      caretAt([1]),
    ],
    [
      'an empty line behind a divider: the line goes',
      'Backspace',
      [divider, paragraph(''), paragraph('b')],
      caretAt([1]),
      [divider, paragraph('b')],
      caretAt([0]),
    ],
    [
      'Delete before a divider',
      'Delete',
      [paragraph('a'), divider, paragraph('b')],
      caretAt([0], 1),
      [paragraph('a'), paragraph('b')],
      caretAt([0], 1),
    ],
    [
      'Delete in an empty line before a divider',
      'Delete',
      [paragraph(''), divider],
      caretAt([0]),
      [divider],
      caretAt([0]),
    ],
    [
      'Delete at the end: the next text comes, and its children beneath this one',
      'Delete',
      [paragraph('a'), paragraph('b', paragraph('c'))],
      caretAt([0], 1),
      [paragraph('ab', paragraph('c'))],
      caretAt([0], 1),
    ],
    [
      'or behind it where it takes none',
      'Delete',
      [heading('a'), paragraph('b', paragraph('c')), paragraph('d')],
      caretAt([0], 1),
      [heading('ab'), paragraph('c'), paragraph('d')],
      caretAt([0], 1),
    ],
    [
      'Delete before an own child: what was in it keeps its place',
      'Delete',
      [bullet('a', bullet('b', bullet('c')), bullet('d'))],
      caretAt([0], 1),
      [bullet('ab', bullet('c'), bullet('d'))],
      caretAt([0], 1),
    ],
    [
      'Backspace in an empty line below a table',
      'Backspace',
      [table(['a', 'bc']), paragraph(''), paragraph('d')],
      caretAt([1]),
      [table(['a', 'bc']), paragraph('d')],
      caretAt([0, 1, 0], 2),
    ],
    [
      'Backspace below an empty item: that goes, and the tick stays',
      'Backspace',
      [blockWith('todo_list', '', { checked: false }), blockWith('todo_list', 'a', { checked: true })],
      caretAt([1]),
      [blockWith('todo_list', 'a', { checked: true })],
      caretAt([0]),
    ],
    ...[
      block('quote', 'a'),
      heading('a', 2),
      blockWith('callout', 'a', { icon: '🌳' }),
      blockWith('toggle_list', 'a', { collapsed: true }, paragraph('b')),
    ].map(
      (below): Case => [
        `Backspace below an empty line: that goes, and the ${below.type} stays what it is`,
        'Backspace',
        [paragraph(''), below],
        caretAt([1]),
        [below],
        caretAt([0]),
      ],
    ),
    [
      'Delete in the empty first item of a list: the next one has its number',
      'Delete',
      [blockWith('numbered_list', '', { number: 4 }), block('numbered_list', 'a')],
      caretAt([0]),
      [blockWith('numbered_list', 'a', { number: 4 })],
      caretAt([0]),
    ],
    [
      'a selection in one block',
      'Delete',
      [paragraph('hello')],
      selectionIn([0], 1, 4),
      [paragraph('ho')],
      caretAt([0], 1),
    ],
  ])('%s', (_, keys, before, selection, after, selectionAfter) => {
    // `checkEdit` passes on what the key press answered, and every case in this table has to be
    // 'handled'.
    expect(checkEdit({ before, selection, edit: press(keys), after, selectionAfter })).toBe('handled');
  });

  // The last entry is the answer to the key. 'handled' with nothing changed means that the key is
  // swallowed on purpose, as at the start of a cell; 'ignored' means that these commands leave it
  // alone. Dots behind a key mean that it is held down: a single Backspace behind a divider
  // removes it, as in the table above, but a repeated one must stop there, so that holding the key
  // to clear a text doesn't take the divider too.
  test.each<[string, string, NodeJson[], Selection, string]>([
    ['in the first block', 'Backspace', [paragraph('a')], caretAt([0]), 'ignored'],
    ['behind a table', 'Backspace', [table(['a']), paragraph('b')], caretAt([1]), 'ignored'],
    ['before a table', 'Delete', [paragraph('b'), table(['a'])], caretAt([0], 1), 'ignored'],
    ['at the start of a cell', 'Backspace', [table(['a'], ['b'])], caretAt([0, 1, 0]), 'handled'],
    ['at the end of a cell', 'Delete', [table(['a'], ['b'])], caretAt([0, 0, 0], 1), 'ignored'],
    [
      'at the end of a list',
      'Delete',
      [bullet('a', bullet('b')), paragraph('c')],
      caretAt([0, 0], 1),
      'ignored',
    ],
    ['in a divider', 'Delete', [divider], caretAt([0]), 'ignored'],
    ['in a divider, held down', 'Backspace...', [divider], caretAt([0]), 'handled'],
    ['behind a divider, held down', 'Backspace...', [divider, paragraph('b')], caretAt([1]), 'handled'],
    [
      'in a line behind a divider, held down',
      'Control+Backspace...',
      [divider, paragraph('')],
      caretAt([1]),
      'handled',
    ],
    ['before a divider, held down', 'Delete...', [paragraph('b'), divider], caretAt([0], 1), 'handled'],
    [
      'in a text that stands in a block without one',
      'Backspace',
      [{ type: 'from_tomorrow', children: [paragraph('a')] }],
      caretAt([0, 0]),
      'handled',
    ],
  ])('change nothing %s', (_, keys, before, selection, answer) => {
    expect(checkEdit({ before, selection, edit: press(keys) })).toBe(answer);
  });

  // The range reaches into both blocks, yet as a selection of type 'block' only the one at its
  // start, [0], is deleted.
  test('delete only the first of several selected blocks, and leave nothing selected', () => {
    checkEdit({
      before: [paragraph('a'), paragraph('b')],
      selection: { start: { path: [0], offset: 0 }, end: { path: [1], offset: 1 } },
      edit: (state) => {
        // Has to be set before the key is pressed. `checkEdit` is given only the range, so the
        // type is set within the edit.
        state.selectionType = 'block';
        press('Backspace')(state);
        expect(state.selectionType).toBeNull();
      },
      after: [paragraph('b')],
      selectionAfter: null,
    });
  });
});

// The caret stands on the picture at [0, 0], a child of the step. The new step has to become a
// sibling of its parent, at [1], and not a second child beside the picture; 'b' moves on to [2].
test('Enter on the picture of a step begins the next step', () => {
  const step = (text: string, ...children: NodeJson[]) => block('numbered_list', text, ...children);
  checkEdit({
    before: [step('a', picture), step('b')],
    selection: caretAt([0, 0]),
    edit: insertNewLine,
    after: [step('a', picture), step(''), step('b')],
    selectionAfter: caretAt([1]),
  });
});

test('Enter in a table goes down the column and then out of it, and never adds a block to a cell', () => {
  // Each array given to `table` is a column, and the cells are stored column after column. Here
  // 'a' is [0, 0] with 'b' below it at [0, 1], and the third number of a path is the paragraph
  // within the cell.
  const before = [table(['a', 'b']), block('quote', 'c')];
  checkEdit({
    before,
    selection: caretAt([0, 0, 0], 1),
    edit: press('Enter'),
    selectionAfter: caretAt([0, 1, 0]),
  });
  // From the lowest cell there is no way further down, so an empty paragraph comes between the
  // table and the quote and takes the caret.
  checkEdit({
    before,
    selection: caretAt([0, 1, 0], 1),
    edit: press('Enter'),
    after: [before[0]!, paragraph(''), before[1]!],
    selectionAfter: caretAt([1]),
  });
});

// The table has the columns 'abc', 'd' and 'e', 'f', so its cells are 0 'abc', 1 'd', 2 'e' and 3
// 'f'. Tab goes along the rows, 0, 2, 1, 3, and not in the order of storage. ArrowDown from offset
// 3 ends at 1, because 'd' has only one letter. ArrowLeft and ArrowRight change the cell only at
// the edge of its text; from offset 1 in 'abc' the caret just moves to 2.
test.each([
  ['Tab', [0, 1, 0], 0, [0, 3, 0], 0],
  ['Tab', [0, 2, 0], 0, [0, 1, 0], 0],
  ['Shift+Tab', [0, 1, 0], 0, [0, 2, 0], 0],
  ['ArrowDown', [0, 0, 0], 3, [0, 1, 0], 1],
  ['ArrowLeft', [0, 2, 0], 0, [0, 0, 0], 3],
  ['ArrowRight', [0, 0, 0], 3, [0, 2, 0], 0],
  ['ArrowRight', [0, 0, 0], 1, [0, 0, 0], 2],
])('%s in a table, from %j at %i to %j at %i', (keys, from, offset, to, offsetAfter) => {
  checkEdit({
    before: [table(['abc', 'd'], ['e', 'f'])],
    selection: caretAt(from, offset),
    edit: press(keys),
    selectionAfter: caretAt(to, offsetAfter),
  });
});

test('Tab in the last cell of a table begins a new row', () => {
  const state = editorWith([table(['a'], ['b'])], caretAt([0, 1, 0], 1));
  expect(press('Tab')(state)).toBe('handled');
  // Two cells in one row become four, as each of the two columns gets a new one.
  expect(state.document.root.childAt(0)!.children).toHaveLength(4);
  // The same path as before, but another cell: the new one below 'a' now stands at index 1, and
  // 'b' has moved to 2. The caret is thus in the first cell of the new row.
  expect(state.selection).toEqual(caretAt([0, 1, 0]));
});

// The first list is spread into code points, so a vowel sign or a tone goes by itself and its
// letter stays. The second names whole signs that may consist of several code points, and one
// press has to remove all of them.
test.each([
  ['letters, vowels and tones', [...'ที่ नमस्ते مُحَمَّد שָׁלום 한']],
  ['an emoji or a letter’s shape as a whole', ['a', '👨‍👩‍👧', '👋🏽', '🇮🇱', '1️⃣', '❤️', '葛󠄀', '😀']],
])('Backspace takes back one sign after the other: %s', (_, signs) => {
  // Offsets count UTF-16 units and not signs: '😀' alone takes two, and '👋🏽' takes four.
  const text = signs.join('');
  const state = editorWith([paragraph(text)], caretAt([0], text.length));
  // The index is also the number of signs that have to be left: with eight signs the first press
  // leaves seven, and the last leaves an empty text.
  for (const index of [...signs.keys()].reverse()) {
    // Works on the state that the press before has left, so a caret put in the wrong place would
    // show at the next sign.
    press('Backspace')(state);
    expect(state.document.root.childAt(0)!.delta!.toPlainText()).toBe(signs.slice(0, index).join(''));
  }
});
