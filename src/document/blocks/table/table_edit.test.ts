/*
 * Checks what edits of whole rows and columns leave in the document and where the caret then
 * stands. The first group runs one edit on a stored table and compares blocks and selection. The
 * second starts from a table with its cells out of order and one of them without a block, and
 * expects any first edit to put this right. The last one holds tables that gridOf doesn't find
 * sound, which an edit must not touch.
 */
import { expect, test } from 'vitest';
import type { Attributes } from '~/editor/core/attributes.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { NodeJson } from '~/editor/core/node.ts';
import { caretAt, type Selection } from '~/editor/core/selection.ts';
import { paragraph } from '~/editor/core/testing/check_transaction.ts';
import { checkEdit, editorWith } from '~/editor/services/testing/check_edit.ts';
import { table } from '~/editor/services/testing/stored_blocks.ts';
import { TableEdit, type TableLine } from './table_edit.ts';

const row = (index: number): TableLine => ({ direction: 'row', index });
const column = (index: number): TableLine => ({ direction: 'col', index });

/** The cells of a table with more attributes, given by their place among the children. */
const withLooks = (plain: NodeJson, looks: { readonly [cell: number]: Attributes }): NodeJson => ({
  ...plain,
  children: plain.children!.map((cell, index) => ({ ...cell, data: { ...cell.data, ...looks[index] } })),
});

/**
 * Each list is a column, and the cells are stored column by column. A cell's index is its column
 * times the count of rows, plus its row: b2 stands at 1 * 2 + 1 = 3.
 */
const square = table(['a1', 'a2'], ['b1', 'b2']);
/**
 * Row 0 is red in both columns and column 0 is 90 wide, so a1 has both looks and b2 has neither.
 */
const colored = withLooks(square, {
  0: { rowBackgroundColor: 'red', width: 90 },
  1: { width: 90 },
  2: { rowBackgroundColor: 'red' },
});

/** A table of one column, whose cells hold these blocks. */
const holding = (...cells: NodeJson[][]): NodeJson => {
  // One list with an empty text for each cell makes one column with as many rows as there are
  // cells. The blocks then replace those texts.
  const plain = table(cells.map(() => ''));
  return { ...plain, children: plain.children!.map((cell, index) => ({ ...cell, children: cells[index]! })) };
};

/**
 * The edits that need nothing but a line, so that one table of cases can call them by name.
 */
type Edit = 'add' | 'remove' | 'duplicate' | 'clearContent';

// Each case gives a title, the edit, its line, the stored table and the caret, then the blocks and
// the caret expected. The caret's path shows how cells are renumbered: b1 is child 2 of two
// columns with two rows, and with a third row above it becomes 1 * 3 + 1 = 4. Where the caret's
// own cell goes, the offset falls back to 0. With the last column away, column 1 is cut to 0 and
// row 1 stays, which gives child 0 * 2 + 1 = 1.
test.each<[string, Edit, TableLine, NodeJson, Selection, NodeJson[], Selection]>([
  [
    'a row before the caret, which stays with its words',
    'add',
    row(0),
    square,
    caretAt([0, 2, 0], 1),
    [table(['', 'a1', 'a2'], ['', 'b1', 'b2'])],
    caretAt([0, 4, 0], 1),
  ],
  [
    'a column, in the colours of the rows and as wide as the one that gives way',
    'add',
    column(0),
    colored,
    caretAt([0, 0, 0], 1),
    [
      withLooks(table(['', ''], ['a1', 'a2'], ['b1', 'b2']), {
        0: { rowBackgroundColor: 'red', width: 90 },
        1: { width: 90 },
        2: { rowBackgroundColor: 'red', width: 90 },
        3: { width: 90 },
        4: { rowBackgroundColor: 'red' },
      }),
    ],
    caretAt([0, 2, 0], 1),
  ],
  [
    'the caret’s row away: it goes on in the next one',
    'remove',
    row(0),
    square,
    caretAt([0, 2, 0], 1),
    [table(['a2'], ['b2'])],
    caretAt([0, 1, 0]),
  ],
  [
    'the last column away: the caret goes on before it',
    'remove',
    column(1),
    square,
    caretAt([0, 3, 0], 1),
    [table(['a1', 'a2'])],
    caretAt([0, 1, 0]),
  ],
  [
    'a row away that holds a table, in which the caret stands: it goes on in one that the next row holds',
    'remove',
    row(0),
    holding([table(['x'])], [table(['y']), paragraph('z')]),
    caretAt([0, 0, 0, 0, 0], 1),
    [holding([table(['y']), paragraph('z')])],
    caretAt([0, 0, 0, 0, 0]),
  ],
  [
    'the only row away, and with it the table',
    'remove',
    row(0),
    table(['a'], ['b']),
    caretAt([0, 0, 0]),
    [paragraph('')],
    caretAt([0]),
  ],
  [
    'a row twice, with its looks',
    'duplicate',
    row(0),
    colored,
    caretAt([0, 1, 0], 1),
    [
      withLooks(table(['a1', 'a1', 'a2'], ['b1', 'b1', 'b2']), {
        0: { rowBackgroundColor: 'red', width: 90 },
        1: { rowBackgroundColor: 'red', width: 90 },
        2: { width: 90 },
        3: { rowBackgroundColor: 'red' },
        4: { rowBackgroundColor: 'red' },
      }),
    ],
    caretAt([0, 2, 0], 1),
  ],
  [
    'a column empty',
    'clearContent',
    column(1),
    square,
    caretAt([0, 3, 0], 1),
    [table(['a1', 'a2'], ['', ''])],
    caretAt([0, 3, 0]),
  ],
])('%s', (_, edit, line, stored, selection, after, selectionAfter) => {
  checkEdit({
    before: [stored],
    selection,
    edit: (state) => TableEdit[edit](state, state.document.root.childAt(0)!, line),
    after,
    selectionAfter,
  });
});

/**
 * Looked up at each call, so that after an edit the test reads the table as it then stands.
 */
const tableIn = (state: EditorState) => state.document.root.childAt(0)!;

// The attributes are those expected of the cell that was lacking, in column 1 and row 0.
test.each<[string, (state: EditorState) => void, Attributes]>([
  [
    'a colour',
    (state) => TableEdit.setBackgroundColor(state, tableIn(state), row(0), 'red'),
    { rowBackgroundColor: 'red' },
  ],
  ['widths', (state) => TableEdit.setColumnWidths(state, tableIn(state), [50, 60]), { width: 60 }],
  ['words', (state) => TableEdit.writeIn(state, tableIn(state), { column: 1, row: 0 }), {}],
])('the first edit of a table adds the cells that it lacks: %s', (_, edit, looks) => {
  const [a1, a2, b1, b2] = square.children!;
  // Another program has stored them in its own order, and one of them without a line to write in.
  const state = editorWith([{ ...square, children: [b2!, { ...b1!, children: [] }, a1!, a2!] }]);
  // A cell without a block counts as missing, so b1 is replaced by a new cell. The other three
  // don't stand in column order, so all cells are taken out and put in anew.
  edit(state);
  const { children } = tableIn(state);
  const places = children.map((cell) => [
    cell.attributes.colPosition,
    cell.attributes.rowPosition,
    cell.childAt(0)!.delta!.toPlainText(),
  ]);
  // Column first, then row. The empty text is the new cell in place of b1.
  expect(places).toEqual([
    [0, 0, 'a1'],
    [0, 1, 'a2'],
    [1, 0, ''],
    [1, 1, 'b2'],
  ]);
  // Child 2 is column 1, row 0. Only the given keys are compared, so the case for words asks
  // nothing of the looks.
  expect(children[2]!.attributes).toMatchObject(looks);
});

// Each case breaks one condition of a sound grid: missing counts read as -1, two cells claim the
// same place, a child isn't a cell, or the size asks for far more than 20,000 missing cells.
test.each<[string, Attributes, NodeJson[]]>([
  ['counts', {}, square.children!.slice()],
  ['a place for each cell', { colsLen: 2, rowsLen: 2 }, [square.children![0]!, square.children![0]!]],
  ['cells alone', { colsLen: 1, rowsLen: 1 }, [paragraph('a')]],
  ['a size that can be drawn', { colsLen: 1e9, rowsLen: 1e9 }, square.children!.slice()],
])('a stored table without %s is left as it is', (_, data, children) => {
  const state = editorWith([{ type: 'table', data, children }]);
  expect(state.blockTypes.of(tableIn(state))).toBeNull();
  const before = JSON.stringify(state.document.toJson());
  // The edit returns before it makes a transaction, so even the missing places are not filled in.
  TableEdit.add(state, tableIn(state), row(0));
  expect(JSON.stringify(state.document.toJson())).toBe(before);
});
