/*
 * Builds transactions on small documents and compares the outcome with the blocks, and in places
 * the selection, expected afterwards. Most cases hand a document, a change and the expected result
 * to checkTransaction; a few look directly at the operations, the JSON form or a thrown error. The
 * changes find their nodes through the transaction's own document, which stays as it was while
 * operations are gathered. Paths therefore count in the old document, whereas text offsets count
 * the edits already made to that text.
 */
import { describe, expect, test } from 'vitest';
import { Delta } from './delta.ts';
import { blankDocument, documentFromJson } from './document.ts';
import type { NodeJson } from './node.ts';
import { paragraphNode } from './node_builders.ts';
import { caretAt, type Selection, selectionIn } from './selection.ts';
import { checkTransaction, paragraph } from './testing/check_transaction.ts';
import { Transaction, transactionFromJson } from './transaction.ts';

/**
 * One letter for each block, so an expected list such as a, d shows at once which blocks survived
 * and in which order.
 */
const page = ['a', 'b', 'c', 'd'].map((text) => paragraph(text));
const blocks = (...texts: string[]): NodeJson[] => texts.map((text) => paragraph(text));
const bold = { bold: true };

describe('the operations of one transaction all speak of the document before it', () => {
  // The title, the change, and the texts of the top-level blocks expected after it.
  type Row = [string, (transaction: Transaction) => void, string[]];
  // Looks in the document before the transaction: index 3 means "d" even when an earlier insert or
  // delete in the same change has shifted it.
  const at = (transaction: Transaction, index: number) => transaction.document.nodeAtPath([index])!;
  // Offset 1 is the end of a one-letter text, so the mark shows which block an edit has really
  // reached.
  const mark = (transaction: Transaction, index: number) =>
    transaction.insertText(at(transaction, index), 1, '!');
  const insert = (transaction: Transaction, index: number, ...texts: string[]) =>
    transaction.insertNodes(
      [index],
      texts.map((text) => paragraphNode({ text })),
    );
  // Each array merely runs its calls from left to right; its value is not used. After two blocks
  // are inserted at 1, the edit of [3] has to land at [5], giving "d!". An edit of a deleted block
  // is dropped, and an insert among deleted blocks moves to where they began. A delete of "b" and
  // "c" around a new "x" must spare "x", which is why one operation may be mapped to several.
  test.each<Row>([
    ['insert, edit behind', (t) => [insert(t, 1, 'x', 'y'), mark(t, 3)], ['a', 'x', 'y', 'b', 'c', 'd!']],
    ['insert, edit in front', (t) => [insert(t, 1, 'x'), mark(t, 0)], ['a!', 'x', 'b', 'c', 'd']],
    ['insert, edit the same place', (t) => [insert(t, 1, 'x'), mark(t, 1)], ['a', 'x', 'b!', 'c', 'd']],
    [
      'two inserts at one place',
      (t) => [insert(t, 4, 'x'), insert(t, 4, 'y')],
      ['a', 'b', 'c', 'd', 'x', 'y'],
    ],
    ['delete, edit the deleted', (t) => [t.deleteNodesAtPath([2]), mark(t, 2)], ['a', 'b', 'd']],
    ['delete two, edit behind', (t) => [t.deleteNodesAtPath([1], 2), mark(t, 3)], ['a', 'd!']],
    [
      'delete two, insert among them',
      (t) => [t.deleteNodesAtPath([1], 2), insert(t, 2, 'x')],
      ['a', 'x', 'd'],
    ],
    ['delete twice', (t) => [t.deleteNodesAtPath([1]), t.deleteNodesAtPath([1])], ['a', 'c', 'd']],
    ['overlapping deletes', (t) => [t.deleteNodesAtPath([1], 2), t.deleteNodesAtPath([0], 3)], ['d']],
    ['insert, delete around it', (t) => [insert(t, 2, 'x'), t.deleteNodesAtPath([1], 2)], ['a', 'x', 'd']],
    ['more than there are', (t) => t.deleteNodesAtPath([2], 9), ['a', 'b']],
  ])('%s', (_, change, after) => {
    checkTransaction({ before: page, change, after: blocks(...after) });
  });

  test('a delete covers what an earlier one took from inside', () => {
    const before = [paragraph('a', paragraph('b'), paragraph('c')), paragraph('d')];
    checkTransaction({
      before,
      // The second delete takes its nodes from the unchanged document, where "c" is still a child
      // of "a" although the first has removed it. The third aims inside a block that is gone by
      // then and must change nothing.
      change: (t) => [t.deleteNodesAtPath([0, 1]), t.deleteNodesAtPath([0]), t.deleteNodesAtPath([0, 0])],
      after: [paragraph('d')],
    });
  });
});

describe('text edits', () => {
  // Edits of a text are gathered under its node, so later calls in a change must ask for the same
  // node again, not for one with the new text.
  const first = (t: Transaction) => t.document.nodeAtPath([0])!;
  const second = (t: Transaction) => t.document.nodeAtPath([1])!;
  const text = (...delta: NonNullable<NodeJson['data']>[]) => ({ type: 'paragraph', data: { delta } });
  // Bold covers offsets 1 to 2. Typing at 2 follows the "b" and takes its look; typing at 1
  // follows the plain "a".
  const boldB = text({ insert: 'a' }, { insert: 'b', attributes: bold }, { insert: 'c' });
  // One attribute that isn't inherited is enough to drop them all at the end of the stretch: text
  // typed behind this link loses the bold as well.
  const link = text({ insert: 'a', attributes: { ...bold, href: 'x' } });

  // The last column is the selection afterwards, in terms of the new document. In the merge, "ab"
  // is kept from the left and "yz" taken from the right, with the caret at the joint, 2. In the
  // last row the caret is set to [2] at offset 2, and the later delete of two blocks carries it to
  // [0].
  test.each<[string, NodeJson[], (t: Transaction) => void, NodeJson[], Selection]>([
    [
      'typed behind a bold letter is bold',
      [boldB],
      (t) => t.insertText(first(t), 2, 'x'),
      [text({ insert: 'a' }, { insert: 'bx', attributes: bold }, { insert: 'c' })],
      caretAt([0], 3),
    ],
    [
      'typed before it is plain',
      [boldB],
      (t) => t.insertText(first(t), 1, 'x'),
      [text({ insert: 'ax' }, { insert: 'b', attributes: bold }, { insert: 'c' })],
      caretAt([0], 2),
    ],
    [
      'a link is not carried on',
      [link],
      (t) => t.insertText(first(t), 1, 'x'),
      [text({ insert: 'a', attributes: { ...bold, href: 'x' } }, { insert: 'x' })],
      caretAt([0], 2),
    ],
    [
      'but a letter within it belongs to it',
      [text({ insert: 'ab', attributes: { href: 'x' } })],
      (t) => t.insertText(first(t), 1, 'x'),
      [text({ insert: 'axb', attributes: { href: 'x' } })],
      caretAt([0], 2),
    ],
    [
      'styles switched on come on top',
      [boldB],
      (t) => t.insertText(first(t), 2, 'x', { toggledAttributes: { italic: true } }),
      [
        text(
          { insert: 'a' },
          { insert: 'b', attributes: bold },
          { insert: 'x', attributes: { ...bold, italic: true } },
          { insert: 'c' },
        ),
      ],
      caretAt([0], 3),
    ],
    [
      'a replacement looks like what it replaces',
      [boldB],
      (t) => t.replaceText(first(t), 1, 1, 'xy'),
      [text({ insert: 'a' }, { insert: 'xy', attributes: bold }, { insert: 'c' })],
      caretAt([0], 3),
    ],
    [
      'a replacement at the start is plain',
      [text({ insert: 'ab', attributes: bold })],
      (t) => t.replaceText(first(t), 0, 1, 'x'),
      [text({ insert: 'x' }, { insert: 'b', attributes: bold })],
      caretAt([0], 1),
    ],
    [
      'formatting leaves the selection',
      blocks('abc'),
      (t) => t.formatText(first(t), 1, 1, bold),
      [boldB],
      selectionIn([0], 1, 2),
    ],
    [
      'merged from the middle to the middle',
      blocks('abcd', 'xyz'),
      (t) => [t.mergeText(first(t), second(t), { leftOffset: 2, rightOffset: 1 }), t.deleteNodesAtPath([1])],
      blocks('abyz'),
      caretAt([0], 2),
    ],
    [
      'edits of one text add up',
      blocks('abc'),
      (t) => [t.deleteText(first(t), 0, 1), t.insertTextDelta(first(t), 2, new Delta().insert('de', bold))],
      [text({ insert: 'bc' }, { insert: 'de', attributes: bold })],
      caretAt([0], 4),
    ],
    [
      'an edit keeps what the transaction has set before',
      blocks('abc'),
      (t) => [
        t.add({
          op: 'update',
          path: [0],
          attributes: { delta: [{ insert: 'xyz' }], level: 1 },
          oldAttributes: {},
        }),
        t.deleteText(first(t), 0, 1),
        t.updateNode(first(t), { level: 2 }),
      ],
      [{ type: 'paragraph', data: { delta: [{ insert: 'yz' }], level: 2 } }],
      caretAt([0], 0),
    ],
    [
      'the caret stays with its text when blocks before it go',
      blocks('a', 'b', 'c'),
      (t) => [t.insertText(t.document.nodeAtPath([2])!, 1, '!'), t.deleteNodesAtPath([0], 2)],
      blocks('c!'),
      caretAt([0], 2),
    ],
  ])('%s', (_, before, change, after, selectionAfter) => {
    // Every row starts with the same selected stretch, which shows whether an edit sets its own
    // caret or, like formatting, leaves the selection alone.
    checkTransaction({ before, change, after, selection: selectionIn([0], 1, 2), selectionAfter });
  });

  test('a block without a text has no text edits', () => {
    const before = [{ type: 'image', data: { url: 'x' } }];
    // Without a text, insertText returns before it adds an operation or sets a caret.
    const change = (t: Transaction) => t.insertText(first(t), 0, 'x');
    checkTransaction({ before, change, after: before });
  });

  test('all edits of a text are one operation, and an abandoned transaction leaves nothing behind', () => {
    const document = documentFromJson({ document: { type: 'page', children: blocks('ab') } });
    // Never applied: its edit lives in that transaction alone, so the next one must still start
    // from "ab".
    new Transaction(document).insertText(document.nodeAtPath([0])!, 0, 'lost');
    const transaction = new Transaction(document);
    transaction.insertText(first(transaction), 2, 'c');
    expect(transaction.operations).toHaveLength(1);
    // Offset 3 exists only because the "c" before it already counts.
    transaction.insertText(first(transaction), 3, 'd');
    // The second edit rewrites the first one's operation in place. The old attributes still hold
    // "ab", not "abc", and the two changes are composed into one insert of "cd".
    expect(transaction.operations).toEqual([
      {
        op: 'update',
        path: [0],
        attributes: { delta: [{ insert: 'abcd' }] },
        oldAttributes: { delta: [{ insert: 'ab' }] },
        textChange: new Delta().retain(2).insert('cd'),
      },
    ]);
  });
});

test('deleting a block leaves the selection on its text', () => {
  checkTransaction({
    before: page,
    selection: caretAt([2], 1),
    // The selection begins in another block, so deleteNode keeps it, and its path moves from [2]
    // to [1] with the text.
    change: (t) => t.deleteNode(t.document.nodeAtPath([0])!),
    after: page.slice(1),
    selectionAfter: caretAt([1], 1),
  });
});

test('an update takes back only the keys that it has set', () => {
  const node = (data: NodeJson['data']) => [{ type: 'image', data }];
  checkTransaction({
    before: node({ url: 'x', width: 1 }),
    // The null removes the width, the alignment is new, and the address isn't named, so it must
    // survive.
    change: (t) => t.updateNode(t.document.nodeAtPath([0])!, { width: null, align: 'left' }),
    after: node({ url: 'x', align: 'left' }),
  });
});

test('an empty transaction is written as nothing; a damaged one is refused', () => {
  // Empty operations and absent selections are left out instead of being written as empty values.
  expect(new Transaction(blankDocument()).toJson()).toEqual({});
  // In turn: a list in place of the record, a record in place of the list, an unknown kind of
  // operation, and an insert at a negative index.
  for (const damaged of [
    [],
    { operations: {} },
    { operations: [{ op: 'move', path: [] }] },
    { operations: [{ op: 'insert', path: [-1] }] },
  ]) {
    expect(() => transactionFromJson(blankDocument(), damaged)).toThrow(TypeError);
  }
});
