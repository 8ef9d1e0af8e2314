/*
 * Runs deleteSelection on small documents and compares the blocks or text left over and where the
 * caret lands. A table of cases spells out single rules with literal trees, while two further
 * tests draw their selections at random: one between the cells of a 3 by 3 table, one over nested
 * documents. Those two work out the expected result from the state before the edit, then call
 * deleteSelection directly and read the document back from the same state.
 */
import { describe, expect, test } from 'vitest';
import { fc, seeded } from '~/base/testing/chance.ts';
import type { Node, NodeJson } from '~/editor/core/node.ts';
import { nodesBetween } from '~/editor/core/node_iterator.ts';
import {
  caretAt,
  collapsedAt,
  type Position,
  position,
  type Selection,
  selectionIn,
} from '~/editor/core/selection.ts';
import { paragraph } from '~/editor/core/testing/check_transaction.ts';
import { checkEdit, editorWith } from '../testing/check_edit.ts';
import { block, bullet, divider, heading, table } from '../testing/stored_blocks.ts';
import { deleteSelection } from './delete_selection.ts';

/**
 * Reads as from([0], 2).to([2], 3). A path lists child indexes from the root down, so [0, 2, 0] is
 * the first block in the third cell of a table that opens the document. The ends are kept in the
 * order given, not sorted.
 */
const from = (path: number[], offset: number) => ({
  to: (endPath: number[], endOffset: number): Selection => ({
    start: position(path, offset),
    end: position(endPath, endOffset),
  }),
});

/** A table of one row. */
const gridWith = (...cells: NodeJson[][]): NodeJson => {
  // Each argument of table() is a column, so one single-text array per cell gives one row with as
  // many columns as there are cells.
  const plain = table(...cells.map(() => ['']));
  // Only the children are swapped, so whatever else table() set on the table and its cells is
  // kept.
  return { ...plain, children: plain.children!.map((cell, index) => ({ ...cell, children: cells[index]! })) };
};

describe('deleting the selection', () => {
  // Each row holds the title, the blocks before, the selection, the blocks after and the selection
  // after. In the first one, 'hello' keeps 'he' before offset 2 and 'world' keeps 'ld' from offset
  // 3 on, which join to 'held' in the first block's type, with the caret at 2.
  test.each<[string, NodeJson[], Selection, NodeJson[], Selection]>([
    [
      'joins the texts around it',
      [paragraph('hello'), divider, heading('world')],
      from([0], 2).to([2], 3),
      [paragraph('held')],
      caretAt([0], 2),
    ],
    [
      'made backwards, in one block',
      [paragraph('hello')],
      selectionIn([0], 4, 1),
      [paragraph('ho')],
      caretAt([0], 1),
    ],
    [
      'keeps the children of the last block, under one that may have some',
      [paragraph('one', paragraph('gone')), paragraph('two'), paragraph('three', paragraph('kept'))],
      from([0], 1).to([2], 4),
      [paragraph('oe', paragraph('kept'))],
      caretAt([0], 1),
    ],
    [
      'or behind one that may not',
      [heading('one'), paragraph('two', paragraph('kept')), paragraph('three')],
      from([0], 3).to([1], 0),
      [heading('onetwo'), paragraph('kept'), paragraph('three')],
      caretAt([0], 3),
    ],
    [
      'keeps what follows beneath a block that goes',
      [paragraph('one'), paragraph('gone', paragraph('two', paragraph('a')), paragraph('b')), paragraph('c')],
      from([0], 1).to([1, 0], 1),
      [paragraph('owo', paragraph('a'), paragraph('b')), paragraph('c')],
      caretAt([0], 1),
    ],
    [
      'from a block into its own children',
      [paragraph('one', paragraph('two', paragraph('a')), paragraph('b'))],
      from([0], 1).to([0, 0], 1),
      [paragraph('owo', paragraph('a'), paragraph('b'))],
      caretAt([0], 1),
    ],
    [
      'up to a picture',
      [paragraph('hello'), divider, paragraph('b')],
      from([0], 2).to([1], 1),
      [paragraph('he'), paragraph('b')],
      caretAt([0], 2),
    ],
    [
      'from a picture into a text, which stays what it is',
      [divider, paragraph('gone'), heading('title')],
      from([0], 0).to([2], 2),
      [heading('tle')],
      caretAt([0]),
    ],
    [
      'a picture alone, with nothing behind it',
      [paragraph('a'), divider],
      selectionIn([1], 0, 1),
      [paragraph('a'), paragraph('')],
      caretAt([1]),
    ],
    [
      'across table cells, which all stay',
      [table(['one', 'two', 'three'])],
      from([0, 0, 0], 1).to([0, 2, 0], 2),
      [table(['o', '', 'ree'])],
      caretAt([0, 0, 0], 1),
    ],
    [
      'into a table',
      [paragraph('one'), divider, table(['two', 'three'])],
      from([0], 1).to([2, 1, 0], 2),
      [paragraph('o'), table(['', 'ree'])],
      caretAt([0], 1),
    ],
    [
      'out of a table',
      [table(['two', 'three']), paragraph('gone'), heading('title')],
      from([0, 1, 0], 2).to([2], 2),
      [table(['two', 'th']), heading('tle')],
      caretAt([0, 1, 0], 2),
    ],
    [
      'from a picture into a table',
      [paragraph('a', divider), table(['two'])],
      from([0, 0], 0).to([1, 0, 0], 1),
      [paragraph('a', paragraph('')), table(['wo'])],
      caretAt([0, 0]),
    ],
    [
      'from cell to cell, which empties the rectangle between them',
      [table(['a1', 'a2', 'a3'], ['b1', 'b2', 'b3'], ['c1', 'c2', 'c3'])],
      from([0, 1, 0], 1).to([0, 5, 0], 1),
      [table(['a1', 'a', ''], ['b1', '', '3'], ['c1', 'c2', 'c3'])],
      caretAt([0, 1, 0], 1),
    ],
    [
      'into a table, row by row as one reads',
      [paragraph('one'), table(['a1', 'a2', 'a3'], ['b1', 'b2', 'b3'], ['c1', 'c2', 'c3'])],
      from([0], 1).to([1, 4, 0], 1),
      [paragraph('o'), table(['', '', 'a3'], ['', '2', 'b3'], ['', 'c2', 'c3'])],
      caretAt([0], 1),
    ],
    [
      'with what stands beneath the text in a cell',
      [gridWith([bullet('a', bullet('b'))], [divider], [paragraph('c')])],
      from([0, 0, 0], 0).to([0, 2, 0], 1),
      [gridWith([bullet('')], [paragraph('')], [paragraph('')])],
      caretAt([0, 0, 0]),
    ],
    [
      'with all blocks of a cell',
      [gridWith([paragraph('a'), divider, paragraph('b')], [divider])],
      from([0, 0, 0], 1).to([0, 1, 0], 0),
      [gridWith([paragraph('a')], [paragraph('')])],
      caretAt([0, 0, 0], 1),
    ],
    [
      'from a table in a cell to the next cell',
      [
        gridWith([table(['a', 'b'], ['c', 'd']), paragraph('e'), divider], [paragraph('two')]),
        paragraph('below'),
      ],
      from([0, 0, 0, 2, 0], 0).to([0, 1, 0], 1),
      [gridWith([table(['a', ''], ['', ''])], [paragraph('wo')]), paragraph('below')],
      caretAt([0, 0, 0, 2, 0]),
    ],
    [
      'from a table in a cell to the words below it there',
      [gridWith([table(['a', 'b']), divider, paragraph('two')], [paragraph('c')])],
      from([0, 0, 0, 1, 0], 0).to([0, 0, 2], 1),
      [gridWith([table(['a', '']), paragraph('wo')], [paragraph('c')])],
      caretAt([0, 0, 0, 1, 0]),
    ],
    [
      'into a table in the next cell',
      [gridWith([paragraph('one')], [paragraph('gone'), table(['a', 'b'])])],
      from([0, 0, 0], 1).to([0, 1, 1, 1, 0], 0),
      [gridWith([paragraph('o')], [table(['', 'b'])])],
      caretAt([0, 0, 0], 1),
    ],
    [
      'from a table’s first letter on, and beyond it: the table goes, too',
      [gridWith([table(['a'])], [paragraph('b')]), paragraph('gone'), heading('title')],
      from([0, 0, 0, 0, 0], 0).to([2], 2),
      [heading('tle')],
      caretAt([0]),
    ],
    [
      'from before a table to its last letter',
      [paragraph('one'), table(['two', 'three'])],
      from([0], 1).to([1, 1, 0], 5),
      [paragraph('o')],
      caretAt([0], 1),
    ],
    [
      'whole blocks, of which nothing is left to the next one',
      [paragraph('a', heading('gone')), bullet('b', bullet('c'))],
      from([0, 0], 0).to([1], 0),
      [paragraph('a'), bullet('b', bullet('c'))],
      caretAt([1]),
    ],
    [
      'over a whole table',
      [paragraph('one'), table(['two', 'three']), paragraph('four')],
      from([0], 1).to([2], 1),
      [paragraph('oour')],
      caretAt([0], 1),
    ],
  ])('%s', (_, before, selection, after, selectionAfter) => {
    expect(checkEdit({ before, selection, edit: deleteSelection, after, selectionAfter })).toBe(true);
  });

  test('a caret deletes nothing', () => {
    expect(checkEdit({ before: [paragraph('a')], selection: caretAt([0], 1), edit: deleteSelection })).toBe(
      false,
    );
  });

  test('from any cell to any other, letters go in the rectangle between them alone, from one end to the other', () => {
    // nat(2) includes 2, so rows and columns run from 0 to 2, and offsets from 0 to 3 reach both
    // edges of a three-letter text.
    const place = fc.record({ row: fc.nat(2), column: fc.nat(2), offset: fc.nat(3) });
    fc.assert(
      fc.property(place, place, (from, to) => {
        // Two ends in one cell are left out: the expectation below cuts a cell at one end only, so
        // it holds just for different cells. Here from and to are the drawn places, not the helper
        // above.
        fc.pre(from.row !== to.row || from.column !== to.column);
        const columns = ['abc', 'def', 'ghi'].map((names) => [...names].map((name) => name.repeat(3)));
        // Reading order goes by row, then column, which is not the order of the paths: row 0,
        // column 2 comes before row 1, column 0, though its cell is stored later.
        const [first, last] = [from, to].sort((a, b) => a.row - b.row || a.column - b.column);
        // The first end may lie to the right of the last one, hence the minimum and maximum.
        const isBetween = (at: number, one: number, other: number) =>
          at >= Math.min(one, other) && at <= Math.max(one, other);
        const left = columns.map((texts, column) =>
          texts.map((text, row) => {
            // Both ends lie inside the rectangle too, so they are handled before it. From 'aaa' at
            // offset 1 to 'eee' at offset 2, 'a' and 'e' stay, and the cells of 'b' and 'd' become
            // empty.
            if (row === first!.row && column === first!.column) return text.slice(0, first!.offset);
            if (row === last!.row && column === last!.column) return text.slice(last!.offset);
            const isIn = isBetween(row, from.row, to.row) && isBetween(column, from.column, to.column);
            return isIn ? '' : text;
          }),
        );
        const state = editorWith([table(...columns)]);
        // Cells are stored column after column, three to each: row 1 of column 2 is child 7 of the
        // table. The last 0 is the block in that cell.
        const at = ({ row, column, offset }: typeof from) => position([0, column * 3 + row, 0], offset);
        // The ends go in as drawn, so selections made backwards are tried as well.
        deleteSelection(state, { start: at(from), end: at(to) });
        // The table itself is expected to stay even when all nine cells are emptied.
        expect(state.document.toJson().document.children).toEqual([table(...left)]);
        expect(state.selection).toEqual(collapsedAt(at(first!)));
      }),
    );
  });

  test('whatever is selected, all other text stays, in its order', () => {
    const chance = seeded();
    const random = (below: number) => Math.floor(chance() * below);
    // Runs on through all rounds, so texts are made of consecutive characters and a lost or
    // swapped piece shows in the joined string.
    let letter = 0;
    const someText = () =>
      Array.from({ length: random(4) }, () => String.fromCharCode(0x4e00 + letter++)).join('');
    // Nothing limits the depth here, but nesting dies out by itself: a cell has two blocks on
    // average, one in nine is a table of four cells, which makes 8/9 of a new cell for each cell.
    // More cells or tables could push that above one.
    const someCell = (): NodeJson[] =>
      Array.from({ length: 1 + random(3) }, () => {
        if (random(9) === 0) return gridWith(...Array.from({ length: 4 }, someCell));
        return random(4) ? paragraph(someText()) : divider;
      });
    // Depth 3 gives up to four levels of blocks, as those at depth 0 get no children.
    const someBlocks = (depth: number): NodeJson[] =>
      Array.from({ length: 1 + random(3) }, () => {
        const kind = random(9);
        if (kind === 0) return divider;
        if (kind === 1) return gridWith(...Array.from({ length: 4 }, someCell));
        const text = someText();
        if (kind === 2) return heading(text || '一');
        return block(
          ['paragraph', 'quote', 'todo_list'][random(3)]!,
          text,
          ...(depth > 0 ? someBlocks(depth - 1) : []),
        );
      });
    const nodesOf = (root: Node) => [...nodesBetween(root)].slice(1);
    // Blocks without text count as nothing, so this compares letters and their order, not the
    // structure.
    const textOf = (nodes: Node[]) => nodes.map((node) => node.delta?.toPlainText() ?? '').join('');

    for (let round = 0; round < 300; round++) {
      const state = editorWith(someBlocks(3));
      // Tables and their cells can't be an end of the selection, but the blocks inside the cells
      // can.
      const nodes = nodesOf(state.document.root).filter(({ type }) => !type.startsWith('table'));
      // The added 1 lets the offset reach the end of the text. A block without text gets 0 or 1,
      // before or behind it.
      const place = (at: number): Position =>
        position(nodes[at]!.path, random((nodes[at]!.delta?.length ?? 1) + 1));
      // Sorting indexes is enough for reading order, because these tables have a single row.
      const [a, b] = [random(nodes.length), random(nodes.length)].sort((one, other) => one - other) as [
        number,
        number,
      ];
      if (a === b) continue;
      const [start, end] = [place(a), place(b)];
      // Has to be collected before the deletion, and is matched by node identity against the nodes
      // gathered above.
      const selected = new Set(state.getNodesInSelection({ start, end }));
      // With 'abc' cut at 1, 'de' selected and 'fgh' cut at 2, what must be left is 'ah'.
      // Unselected blocks between the ends or outside them count in full.
      const left = nodes
        .map((node, index) => {
          const text = textOf([node]);
          if (index === a) return text.slice(0, start.offset);
          return index === b ? text.slice(end.offset) : selected.has(node) ? '' : text;
        })
        .join('');
      deleteSelection(state, { start, end });
      expect(textOf(nodesOf(state.document.root))).toBe(left);
      // The caret has to end up in a block with text, even an empty one, also when the selection
      // began at a picture.
      expect(state.getNodeAtPath(state.selection!.start.path)?.delta).toBeTruthy();
      state.dispose();
    }
  });
});
