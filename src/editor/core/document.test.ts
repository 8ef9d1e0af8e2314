/*
 * Checks the rules of the node tree: reading order of paths, moving and inserting children, edits
 * that are refused, listeners, stored JSON, copies, selections and log lines. Trees are built from
 * JSON through `open` or by hand from nodes, changed by direct calls, and then read back as texts,
 * paths or JSON. Transactions are left out here; an editor state appears only where a selection
 * has to be resolved. The log test works on a logger shared by the whole module and therefore puts
 * its settings back.
 */
import { expect, test, vi } from 'vitest';
import { type Document, documentFromJson } from './document.ts';
import { EditorLog, editorLogLevels } from './editor_log.ts';
import { EditorState } from './editor_state.ts';
import { Node, nodeFromJson } from './node.ts';
import { paragraphNode } from './node_builders.ts';
import { pathIsAfter, pathIsAncestor, pathIsBefore, pathNext, pathPrevious } from './path.ts';
import { caretAt, type Selection, selectionIn } from './selection.ts';
import { isBackward, isForward, normalized } from './selection_order.ts';
import { paragraph } from './testing/check_transaction.ts';

const open = (...children: ReturnType<typeof paragraph>[]): Document =>
  documentFromJson({ document: { type: 'page', children } });
/**
 * Needs a text in each direct child: a block without a delta, such as an image, would make this
 * throw.
 */
const textsOf = (node: Node): string[] => node.children.map((child) => child.delta!.toPlainText());

test('paths have a reading order', () => {
  // An ancestor comes before what it holds, so [0] is before [0, 1], and a whole subtree comes
  // before the next sibling.
  expect([pathIsBefore([0], [0, 1]), pathIsBefore([0, 1], [1]), pathIsAfter([1], [0, 5])]).toEqual([
    true,
    true,
    true,
  ]);
  expect([pathIsBefore([1], [1]), pathIsAfter([1], [1]), pathIsBefore([1], [0, 9])]).toEqual([
    false,
    false,
    false,
  ]);
  // The empty path, the root's, and a path compared with itself are no ancestors of themselves.
  expect([pathIsAncestor([], []), pathIsAncestor([1], [1, 0]), pathIsAncestor([1], [1])]).toEqual([
    true,
    true,
    false,
  ]);
  // Neither function leaves the valid range: before [0] there is nothing, so it stays [0], and the
  // root has no next sibling, so [] stays [].
  expect([pathNext([0, 1]), pathPrevious([0]), pathNext([])]).toEqual([[0, 2], [0], []]);
});

test('children come where they are put, and know their place', () => {
  const root = new Node({ type: 'page' });
  const [a, b, c, d] = ['a', 'b', 'c', 'd'].map((text) => paragraphNode({ text })) as [
    Node,
    Node,
    Node,
    Node,
  ];
  // An index beyond the end means the end, and a negative one the front. Both are used here on
  // purpose.
  root.insert(b, 7);
  root.insert(a, -1);
  // The node that is called stays, the argument is what gets placed: this gives a, b, d, and the
  // next call puts c before d.
  b.insertAfter(d);
  d.insertBefore(c);
  expect(textsOf(root)).toEqual(['a', 'b', 'c', 'd']);
  expect([a, b, c, d].map((node) => node.path)).toEqual([[0], [1], [2], [3]]);

  const before = root.children;
  // `a` still has its place at the front. Inserting moves it, with no unlinking beforehand, and
  // the list read earlier keeps its four entries in the old order.
  d.insertAfter(a);
  expect(textsOf(root)).toEqual(['b', 'c', 'd', 'a']);
  expect([a.index, d.next === a, b.previous, before.length, before[0] === a]).toEqual([
    3,
    true,
    null,
    4,
    true,
  ]);
  // A second unlink finds no parent and says false. A node without a parent has index -1 and the
  // empty path, which is also the path of a root.
  expect([b.unlink(), b.unlink(), b.index, b.path]).toEqual([true, false, -1, []]);
});

test('the lines of a long log come between two others', () => {
  const root = new Node({ type: 'page', children: [paragraphNode({ text: 'first' }), paragraphNode({})] });
  // So many nodes that handing them to `splice` as spread arguments could exceed the engine's
  // limit for one call.
  const lines = Array.from({ length: 150_000 }, () => new Node({ type: 'paragraph', id: '' }));
  root.insertAll(lines, 1);
  const { children } = root;
  expect(children.length).toBe(150_002);
  expect(lines.every((line, index) => children[index + 1] === line)).toBe(true);
});

test('the document says no to a path that leads nowhere', () => {
  const document = open(paragraph('a'), paragraph('b'));
  const node = () => paragraphNode({ text: 'x' });
  // In turn: the root has no parent to insert into, no node is at [5], and an empty list inserts
  // nothing.
  expect([
    document.insert([], [node()]),
    document.insert([5, 0], [node()]),
    document.insert([0], []),
  ]).toEqual([false, false, false]);
  expect([
    document.delete([]),
    document.delete([2]),
    document.delete([0], 0),
    document.update([7], {}),
  ]).toEqual([false, false, false, false]);
  // Only the parent must exist, so index 2 behind two children appends. That makes four, and the
  // deletion from index 1 takes the three that remain of the nine asked for.
  expect(document.insert([2], [node(), node()])).toBe(true);
  expect(document.delete([1], 9)).toBe(true);
  expect(textsOf(document.root)).toEqual(['a']);
  // Unlike `at(-1)` on an array, a negative index finds nothing.
  expect(document.nodeAtPath([-1])).toBeNull();
});

test('each node tells its own listeners', () => {
  const document = open(paragraph('a'), paragraph('b'));
  const [first, second] = document.root.children as [Node, Node];
  const told: string[] = [];
  document.root.subscribe(() => told.push('page'));
  const stop = first.subscribe(() => told.push('a'));
  second.subscribe(() => told.push('b'));
  // Tells the node's own listeners, not those of its parent. Unlinking is the reverse case: the
  // page is told, since its children changed, and `b` hears nothing.
  first.updateAttributes({ level: 1 });
  second.unlink();
  stop();
  // Null removes the attribute. The version still rises to 2, although nobody listens any more.
  first.updateAttributes({ level: null });
  expect(told).toEqual(['a', 'page']);
  expect([first.version, document.root.version, first.attributes.level]).toEqual([2, 1, undefined]);
});

test('a document is empty without a word to read', () => {
  const image = { type: 'image' };
  // A lone image has no delta, so its text is undefined rather than '' and the page counts as
  // filled. Two empty paragraphs do as well, because only a single block may be blank.
  expect(
    [open(), open(paragraph('')), open(paragraph('a')), open(image), open(paragraph(''), paragraph(''))].map(
      (document) => document.isEmpty,
    ),
  ).toEqual([true, true, false, false, false]);
});

test('stored nodes are read back as they were, each with an id of its own', () => {
  const stored = { type: 'page', children: [paragraph('a', paragraph('b')), { type: 'divider' }] };
  // The JSON carries no ids, which is why the round trip compares equal although reading makes new
  // ones.
  expect(nodeFromJson(stored).toJson()).toEqual(stored);
  expect(nodeFromJson(stored).id).not.toBe(nodeFromJson(stored).id);
  expect(new Node({ type: 'image', attributes: { url: null } }).toJson()).toEqual({
    type: 'image',
    data: {},
  });
  // The shapes refused are a number, a missing type, an array for the data, a record for the
  // children, and a child that is no record.
  for (const damaged of [
    7,
    {},
    { type: 'a', data: [] },
    { type: 'a', children: {} },
    { type: 'a', children: [1] },
  ]) {
    expect(() => nodeFromJson(damaged)).toThrow(TypeError);
  }
});

test('a text with stray changes in it is read as a text', () => {
  const node = new Node({
    type: 'paragraph',
    attributes: { delta: [{ insert: 'a' }, { retain: 2 }, { insert: 'b' }] },
  });
  // The retain is dropped and the inserts on either side of it join into one.
  expect(node.delta!.operations).toEqual([{ insert: 'ab' }]);
});

test('a copy shares nothing that is saved under an id', () => {
  const node = paragraphNode({ text: 'a', children: [paragraphNode({ text: 'b' })] });
  node.externalData = { externalId: 'text' };
  node.extraInfo = { key: 1 };
  const copy = node.copyWith({ type: 'quote' });
  // `externalData` would tie both nodes to the same external id, so the copy starts with null;
  // `extraInfo` goes along.
  expect([copy.type, copy.externalData, copy.extraInfo, copy.id === node.id]).toEqual([
    'quote',
    null,
    { key: 1 },
    false,
  ]);
  expect(copy.childAt(0)!.toJson()).toEqual(node.childAt(0)!.toJson());
  expect(copy.childAt(0)!.id).not.toBe(node.childAt(0)!.id);
});

test('a selection names its nodes in the direction in which it was made', () => {
  const state = new EditorState(
    open(paragraph('0', paragraph('00'), paragraph('01')), paragraph('1', paragraph('10'))),
  );
  // Takes each end from a caret of its own, so the start may lie behind the end.
  const between = (start: number[], end: number[]): Selection => ({
    start: caretAt(start).start,
    end: caretAt(end).end,
  });
  const named = (selection: Selection) =>
    state.getNodesInSelection(selection).map((node) => node.path.join());
  // The end is block [1] itself. Its child [1, 0] is read after it and stays out.
  expect(named(between([0], [1]))).toEqual(['0', '0,0', '0,1', '1']);
  expect(named(between([1], [0, 1]))).toEqual(['1', '0,1']);
  expect(named(caretAt([0]))).toEqual(['0']);
  // One end that leads nowhere empties the whole result, also for the end that exists.
  expect(named(between([0], [7]))).toEqual([]);
  const backward = selectionIn([0], 5, 2);
  // Both ends are in one block, so the offsets decide: 5 to 2 runs backward, and normalizing swaps
  // them to 2 to 5.
  expect([isForward(state, backward), isBackward(state, backward), normalized(state, backward)]).toEqual([
    false,
    true,
    selectionIn([0], 2, 5),
  ]);
});

test('a paragraph has a text, and what else it is given', () => {
  const node = paragraphNode({ text: 'a', attributes: { b: 1 }, textDirection: 'rtl' });
  expect(node.toJson().data).toEqual({
    delta: [{ insert: 'a' }],
    b: 1,
    textDirection: 'rtl',
  });
});

test('debug lines of the editor are neither kept nor made, unless they are wanted', () => {
  const output = vi.fn();
  const text = vi.fn(() => 'fine');
  EditorLog.output = output;
  // Fine is 500 and the threshold 800, so the line is dropped before the text function is called.
  // After the threshold is lowered to 500 the next one passes, since an equal level is kept.
  EditorLog.debug('editor', text);
  EditorLog.info('scroll', 'info');
  EditorLog.threshold = editorLogLevels.fine;
  EditorLog.debug('input', text);
  // Comes before the expectations, so that a failing one doesn't leave the shared logger changed
  // for later tests.
  EditorLog.output = null;
  EditorLog.threshold = editorLogLevels.info;
  expect(text).toHaveBeenCalledTimes(1);
  expect(output.mock.calls.flat()).toEqual([
    { channel: 'scroll', level: 800, text: 'info' },
    { channel: 'input', level: 500, text: 'fine' },
  ]);
});
