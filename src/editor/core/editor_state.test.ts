/*
 * Checks what happens to a document when transactions are applied, undone and redone. Most tests
 * build a page from JSON, apply edits through `createTransaction` and `apply`, and compare blocks,
 * texts, selection and the length of the undo stack. Time decides in part where one undo step ends
 * and the next begins, so the clock is faked and moved by hand, and `seal` ends a step where a
 * test wants no joining. The last test runs random edits against saved snapshots and against a
 * mirror that learns of changes only from the operation stream.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { fc } from '~/base/testing/chance.ts';
import { documentFromJson } from './document.ts';
import { createTransaction, EditorState } from './editor_state.ts';
import { insertNewLine } from './insert_new_line.ts';
import type { Node, NodeJson } from './node.ts';
import { paragraphNode } from './node_builders.ts';
import { nodesBetween } from './node_iterator.ts';
import { type AppliedOperation, textChangeOf } from './operation.ts';
import { caretAt, selectionIn } from './selection.ts';
import { paragraph } from './testing/check_transaction.ts';
import { redoCommand, undoCommand } from './undo_commands.ts';

const open = (blocks: NodeJson[], options?: ConstructorParameters<typeof EditorState>[1]) =>
  new EditorState(documentFromJson({ document: { type: 'page', children: blocks } }), options);
/**
 * A page without blocks has no `children` in its JSON, so the empty list stands in for it.
 */
const blocksOf = (state: EditorState) => state.document.root.toJson().children ?? [];
/**
 * Undefined both when there is no such block and when the block has no text.
 */
const textOf = (state: EditorState, index = 0) => state.getNodeAtPath([index])?.delta?.toPlainText();

/**
 * Appends the whole text as one insertion in a transaction of its own, wherever the selection is.
 * Whether two calls share an undo step is up to the undo manager.
 */
function type(state: EditorState, text: string, index = 0): void {
  const transaction = createTransaction(state);
  const node = state.getNodeAtPath([index])!;
  transaction.insertText(node, node.delta!.length, text);
  state.apply(transaction);
}

// Steps depend on pauses. With a faked clock a test sets each pause exactly and needn't wait for
// it.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

describe('undo and redo', () => {
  /** Each at a phone's pace: `<` deletes a letter, `|` selects the last one, anything else is typed. */
  function press(state: EditorState, keys: string): void {
    for (const key of keys) {
      // Longer than the 300 milliseconds that already part two attribute changes in a test below.
      // Letters that share a step here are thus joined because one continues the other, not
      // because they came quickly.
      vi.advanceTimersByTime(400);
      const node = state.getNodeAtPath([0])!;
      const end = node.delta!.length;
      if (key === '|') {
        // Only moves the selection; the letter is replaced by the key that follows.
        state.selection = selectionIn([0], end - 1, end);
        continue;
      }
      const transaction = createTransaction(state);
      // Needs a selection, which the calling test sets first. Applying a transaction then carries
      // it along behind the typed text.
      const { start } = state.selection!;
      if (key === '<') transaction.deleteText(node, end - 1, 1);
      else transaction.replaceText(node, start.offset, end - start.offset, key);
      state.apply(transaction);
    }
  }

  // Each list begins with the final text and goes on with the text after each undo. For 'ona<e'
  // the deletion and the e form one step, so the first undo gives 'ona' and the second ''. In 'a
  // bc<<<<' the letters bc go in one step, the blank and the a in another.
  test.each([
    ['a word with the blank behind it', 'one  two', ['one  two', 'one  ', '']],
    ['a mistake apart from its correction', 'ona<e', ['one', 'ona', '']],
    ['each deleted word', 'a bc<<<<', ['', 'a ', 'a bc', 'a ', '']],
    ['what is typed over a selection', 'ab|c', ['ac', 'ab', '']],
  ])('take back %s', (_, keys, texts) => {
    const state = open([paragraph('')]);
    state.selection = caretAt([0]);
    press(state, keys);
    const seen = [textOf(state)];
    // Kept before the first undo: redoing everything must bring back this selection as well as the
    // text.
    const caret = state.selection;
    while (state.undoManager.undoStack.length > 0) {
      state.undoManager.undo();
      seen.push(textOf(state));
    }
    expect(seen).toEqual(texts);
    while (state.undoManager.redoStack.length > 0) state.undoManager.redo();
    expect([textOf(state), state.selection]).toEqual([texts[0], caret]);
  });

  // An edit without any typing, so that only time and event can join such steps.
  function mark(state: EditorState, attribute: string): void {
    const transaction = createTransaction(state);
    transaction.updateNode(state.getNodeAtPath([0])!, { [attribute]: true });
    state.apply(transaction);
  }

  test('take all that one event does for one, however slow the device is', () => {
    const state = open([paragraph('a')]);
    const clock = vi.spyOn(performance, 'now');
    for (const [time, attribute] of ['one', 'two', 'three'].entries()) {
      // The clock claims a second between the marks, but nothing is awaited, so all three run
      // within one event. A step that went by the clock alone would be cut here.
      clock.mockReturnValue(1000 * time);
      mark(state, attribute);
    }
    clock.mockRestore();
    expect(state.undoManager.undoStack).toHaveLength(1);
  });

  test('take edits of one moment for one, and a pause begins a new step', async () => {
    const state = open([paragraph('a')]);
    mark(state, 'one');
    // Moves the clock and also lets pending promises run, so the next mark comes in a later event.
    // After 100 milliseconds it still joins the step, after 300 more it doesn't.
    await vi.advanceTimersByTimeAsync(100);
    mark(state, 'two');
    await vi.advanceTimersByTimeAsync(300);
    mark(state, 'three');
    expect(state.undoManager.undoStack).toHaveLength(2);
    state.undoManager.undo();
    state.undoManager.undo();
    // The first undo takes back the third mark, the second takes the other two together.
    expect(blocksOf(state)).toEqual([paragraph('a')]);
  });

  test('take back one word after another, however fast somebody goes from cell to cell', async () => {
    const state = open([paragraph(''), paragraph('')]);
    for (const [index, word] of ['tea', 'milk'].entries()) {
      state.selection = caretAt([index]);
      for (const letter of word) {
        type(state, letter, index);
        // Shorter than the 100 milliseconds that join two marks above, and the same between the
        // last letter of one cell and the first of the next. Going to another block must therefore
        // part the words by itself.
        await vi.advanceTimersByTimeAsync(80);
      }
    }
    state.undoManager.undo();
    expect([textOf(state, 0), textOf(state, 1)]).toEqual(['tea', '']);
  });

  test('keep of a long text only what has changed', () => {
    const long = 'x'.repeat(20_000);
    const state = open([paragraph(long)]);
    state.selection = caretAt([0], long.length);
    press(state, 'one two three');
    // A single copy of the old text would take 20,000 characters. The bound holds only if each
    // inverse describes the change instead of the whole text.
    expect(JSON.stringify(state.undoManager.undoStack.map(({ inverse }) => inverse)).length).toBeLessThan(
      1000,
    );
    // One undo for each word, with the blank counted to the word before it.
    for (let step = 0; step < 3; step++) state.undoManager.undo();
    expect(textOf(state)).toBe(long);
  });

  test('pass over a step that changes nothing any more', () => {
    const state = open([paragraph('a')]);
    state.selection = caretAt([0], 1);
    // Leaves the steps 'b ', 'c' and '<c'. The last one deletes a c and writes it again, so
    // undoing it would show no difference; the one undo below goes on to the step before and gives
    // 'ab '.
    press(state, 'b c<c');
    state.undoManager.undo();
    expect(textOf(state)).toBe('ab ');
  });

  test('move three steps back and forth; typing at once after a redo is a step of its own', () => {
    const state = open([paragraph('')]);
    for (const letter of 'abc') {
      type(state, letter);
      // Without this the three letters would be one word and a single step.
      state.undoManager.seal();
    }
    for (let count = 0; count < 3; count++) state.undoManager.undo();
    expect(textOf(state)).toBe('');
    for (let count = 0; count < 3; count++) state.undoManager.redo();
    // No `seal` comes before it. If the d joined the redone step of the c, the undo would give
    // 'ab' instead of 'abc'.
    type(state, 'd');
    state.undoManager.undo();
    expect(textOf(state)).toBe('abc');
  });

  test('takes back a Korean word at once, also as an iPhone writes it: it puts each syllable there anew', () => {
    const state = open([paragraph('')]);
    state.selection = caretAt([0]);
    press(state, '네 ');
    /** Types the text, or takes the last letter away. */
    const change = (text: string) => {
      const transaction = createTransaction(state);
      const node = state.getNodeAtPath([0])!;
      if (text) transaction.insertText(node, node.delta!.length, text);
      else transaction.deleteText(node, node.delta!.length - 1, 1);
      state.apply(transaction);
      // Only 5 milliseconds part the deletion of a syllable from its new form, against 400 between
      // two keys.
      vi.advanceTimersByTime(5);
    };
    for (const key of ['ㅎ', '하', '한', '하나']) {
      vi.advanceTimersByTime(400);
      // The first key has nothing to replace. Each later one removes the last syllable and writes
      // it anew: ㅎ becomes 하, then 한, then 하나, and none of these deletions may begin a step.
      if (key !== 'ㅎ') change('');
      change(key);
    }
    expect(textOf(state)).toBe('네 하나');
    state.undoManager.undo();
    expect(textOf(state)).toBe('네 ');
    state.undoManager.redo();
    expect(textOf(state)).toBe('네 하나');
    // A deletion begins a new step.
    press(state, '<너');
    state.undoManager.undo();
    expect(textOf(state)).toBe('네 하나');
  });

  test('an edit clears what could be done again, also when all was undone', () => {
    const state = open([paragraph('')]);
    type(state, 'a');
    state.undoManager.undo();
    type(state, 'b');
    // Must find nothing: typing the b has emptied the redo stack, although the undo stack was
    // empty at that moment too.
    state.undoManager.redo();
    expect(textOf(state)).toBe('b');
  });

  test('a moved caret is no edit', () => {
    const state = open([paragraph('')]);
    type(state, 'a');
    state.undoManager.undo();
    // A transaction without operations. It adds no step, and it leaves the redo stack alone, so
    // the a can still come back.
    state.apply(createTransaction(state));
    expect(state.undoManager.undoStack).toHaveLength(0);
    state.undoManager.redo();
    expect(textOf(state)).toBe('a');
  });

  test('no more steps are kept than wanted', () => {
    const state = open([paragraph('')], { historyLimit: 20 });
    for (let count = 0; count < 25; count++) {
      type(state, '.');
      state.undoManager.seal();
    }
    // Five calls more than there are steps. The oldest five steps were dropped at the limit of 20,
    // so their dots stay, and undoing with an empty stack does nothing.
    for (let count = 0; count < 25; count++) state.undoManager.undo();
    expect(textOf(state)).toBe('.....');
  });

  test('a document that may not be edited stays as it is and keeps its history', () => {
    const state = open([paragraph('')]);
    type(state, 'a');
    state.editable = false;
    // Neither this edit nor the undo throws; both are passed over and the step of the a remains on
    // the stack.
    type(state, 'b');
    state.undoManager.undo();
    expect([textOf(state), state.undoManager.undoStack.length]).toEqual(['a', 1]);
  });

  test('leave a caret to whoever writes, also for what was done without one', () => {
    const state = open([paragraph('a'), paragraph('bc')]);
    const mark = createTransaction(state);
    mark.updateNode(state.getNodeAtPath([1])!, { checked: true });
    // The state has no selection yet, so the step is recorded without one. Undo and redo then have
    // nothing to restore and must keep the caret that was set since.
    state.apply(mark, { updateSelection: false });
    state.selection = caretAt([0], 1);
    state.undoManager.undo();
    expect(state.selection).toEqual(caretAt([0], 1));
    state.undoManager.redo();
    expect(state.selection).toEqual(caretAt([0], 1));

    state.undoManager.seal();
    state.selection = null;
    const add = createTransaction(state);
    add.insertNode([2], paragraphNode());
    state.apply(add, { updateSelection: false });
    // The caret stands in the block that the undo removes, and the step knows no earlier
    // selection. It has to go somewhere valid: the end of the block before, offset 2 in 'bc'.
    state.selection = caretAt([2]);
    state.undoManager.undo();
    expect(state.selection).toEqual(caretAt([1], 2));
  });

  test('leave the selection where it is by now, if the edit had left it as it was', () => {
    const state = open([paragraph('a'), paragraph('b')]);
    state.selection = caretAt([0], 1);
    const mark = createTransaction(state);
    mark.updateNode(state.getNodeAtPath([1])!, { checked: true });
    // The selection is the same before and after this edit. Bringing it back on undo would pull
    // the caret from block 1 to block 0, where nothing was changed.
    state.apply(mark, { updateSelection: false });
    state.selection = caretAt([1], 1);
    state.undoManager.undo();
    expect(state.selection).toEqual(caretAt([1], 1));
    state.undoManager.redo();
    expect(state.selection).toEqual(caretAt([1], 1));
  });

  test('the commands need a selection', () => {
    const state = open([paragraph('')]);
    type(state, 'a');
    state.selection = null;
    // Without a selection the command reports 'ignored' and leaves the step on the stack, so the
    // next call can still undo it.
    expect([undoCommand.handler(state), textOf(state)]).toEqual(['ignored', 'a']);
    state.selection = caretAt([0]);
    expect([undoCommand.handler(state), textOf(state)]).toEqual(['handled', '']);
    state.selection = caretAt([0]);
    expect([redoCommand.handler(state), textOf(state)]).toEqual(['handled', 'a']);
  });
});

test('what completes an edit belongs to its step, and is not added after an undo', () => {
  const state = open([paragraph('a')], {
    completeEdit: (followUp) => {
      // The follow-up sees the document with the edit already in it. It adds a block only when
      // none is left, which also keeps it from adding one to a page that has been filled again.
      if (followUp.document.root.children.length > 0) return;
      followUp.insertNode([0], paragraphNode());
      followUp.afterSelection = caretAt([0]);
    },
  });
  state.selection = caretAt([0], 1);
  const transaction = createTransaction(state);
  // Removes the only block, which makes the follow-up insert an empty one. Both belong to one
  // step, so one undo brings back the a, and the redo yields one empty block, not two.
  transaction.deleteNodesAtPath([0]);
  state.apply(transaction);
  expect([blocksOf(state), state.selection]).toEqual([[paragraph('')], caretAt([0])]);
  state.undoManager.undo();
  expect([blocksOf(state), state.selection]).toEqual([[paragraph('a')], caretAt([0], 1)]);
  state.undoManager.redo();
  expect([blocksOf(state), state.selection]).toEqual([[paragraph('')], caretAt([0])]);
});

test('a transaction is reported before and after, its operations in the moment of each change', () => {
  const state = open([paragraph('a'), paragraph('b')]);
  const [a, b] = state.document.root.children as [Node, Node];
  const heard: unknown[] = [];
  state.transactionStream.subscribe(({ time, applied }) => heard.push([time, applied.length, textOf(state)]));
  // Records the first block's text with each operation, to show that the tree is already changed
  // when the listener is called.
  state.operationStream.subscribe(({ op, path, parent, previousSibling }) =>
    heard.push([op, path, parent === state.document.root, previousSibling?.id, textOf(state)]),
  );
  const transaction = createTransaction(state);
  transaction.insertNode([0], paragraphNode({ text: 'new' }));
  // `b` is at [1] while the transaction is built. The insertion before it moves it, so the
  // operation is reported at [2].
  transaction.insertText(b, 1, '!');
  transaction.deleteNode(a);
  state.apply(transaction);
  const inserted = state.getNodeAtPath([0])!;
  // Paths and siblings are those of the moment of each change: after the insertion `a` is at [1],
  // behind the new node. The report before the transaction has no applied operations, the one
  // after it has all three.
  expect(heard).toEqual([
    ['before', 0, 'a'],
    ['insert', [0], true, undefined, 'new'],
    ['update', [2], true, a.id, 'new'],
    ['delete', [1], true, inserted.id, 'new'],
    ['after', 3, 'new'],
  ]);
});

test('a listener that fails spoils no edit', () => {
  const state = open([paragraph('a')]);
  const surfaced = vi.fn();
  vi.stubGlobal('queueMicrotask', (task: () => void) => {
    try {
      task();
    } catch (error) {
      surfaced(error);
    }
  });
  state.operationStream.subscribe(() => {
    throw new Error('listener');
  });
  type(state, 'b');
  state.undoManager.undo();
  vi.unstubAllGlobals();
  expect([textOf(state), surfaced.mock.calls.length]).toEqual(['a', 2]);
});

test('the selection tells of every assignment and empties the toggled styles', async () => {
  const state = open([paragraph('a')]);
  const heard: unknown[] = [];
  state.selectionNotifier.subscribe((selection) => heard.push(selection));
  state.toggledStyles.state = { bold: true };
  state.selection = caretAt([0]);
  // The same caret again, and the listeners still hear of it: assignments are not compared with
  // what was there.
  state.selection = caretAt([0]);
  expect([heard, state.toggledStyles.state]).toEqual([[caretAt([0]), caretAt([0])], {}]);
  // Given no reason, the update counts as 'transaction'. The next call names its reason but no
  // extra information, and the old information must not survive it.
  await state.updateSelectionWithReason(null, { extraInfo: { a: 1 } });
  expect([state.selectionType, state.selectionUpdateReason, state.selectionExtraInfo]).toEqual([
    null,
    'transaction',
    { a: 1 },
  ]);
  await state.updateSelectionWithReason(null, { reason: 'uiEvent' });
  expect([state.selectionType, state.selectionUpdateReason, state.selectionExtraInfo]).toEqual([
    'inline',
    'uiEvent',
    null,
  ]);
});

describe('a new line', () => {
  const quote = {
    type: 'quote',
    children: [paragraph('child')],
    data: { delta: [{ insert: 'ab' }], textDirection: 'rtl' },
  };
  // Leaves `children` out when none are given, so the expected block has the same keys as the JSON
  // it is compared with. The text direction is the quote's, which both halves keep.
  const line = (delta: unknown[], children?: NodeJson[], type = 'paragraph') => ({
    type,
    ...(children && { children }),
    data: { delta, textDirection: 'rtl' },
  });
  // Each row gives the block, the caret's offset and the blocks afterwards. In the middle of the
  // quote the first half keeps the type, while the second becomes a paragraph and takes the child
  // along. At offset 0 the quote stays whole and an empty paragraph comes before it. Blocks
  // without a text are never split, whatever the offset.
  test.each<[string, NodeJson, number, NodeJson[]]>([
    [
      'in the middle',
      quote,
      1,
      [line([{ insert: 'a' }], undefined, 'quote'), line([{ insert: 'b' }], [paragraph('child')])],
    ],
    ['at the start', quote, 0, [line([]), quote]],
    ['at the end', paragraph('ab'), 2, [paragraph('ab'), paragraph('')]],
    [
      'after an image',
      { type: 'image', data: { url: 'x' } },
      0,
      [{ type: 'image', data: { url: 'x' } }, paragraph('')],
    ],
    [
      'after a table, which keeps its cells',
      { type: 'table', children: [{ type: 'table/cell' }] },
      1,
      [{ type: 'table', children: [{ type: 'table/cell' }] }, paragraph('')],
    ],
  ])('%s', (_, block, offset, after) => {
    const state = open([block]);
    state.selection = caretAt([0], offset);
    insertNewLine(state);
    // The caret ends up at the start of block 1 in each case, also when the new line came before
    // the quote, since the quote is then that block.
    expect([blocksOf(state), state.selection]).toEqual([after, caretAt([1])]);
    // Splitting changes several things at once, but one undo must restore the block, its child
    // included.
    state.undoManager.undo();
    expect(blocksOf(state)).toEqual([block]);
  });

  test('comes not while a range is selected', () => {
    const state = open([paragraph('ab')]);
    state.selection = selectionIn([0], 0, 1);
    insertNewLine(state);
    expect(blocksOf(state)).toHaveLength(1);
  });
});

/**
 * Keeps the tree the way a store does: by ids, told of each operation only what it reports. A wrong
 * parent, sibling or text change shows as a different tree.
 */
class Mirror {
  /**
   * Child ids in order, under the id of their parent. A deleted node keeps its entries in both
   * maps; `read` doesn't reach them, because it goes down from the id it is given.
   */
  readonly #children = new Map<string, string[]>();
  readonly #blocks = new Map<string, Pick<Node, 'type' | 'attributes' | 'delta'>>();

  /**
   * Copies the tree once and from then on only follows operations, so it has to be made before the
   * first edit.
   */
  constructor(state: EditorState) {
    this.#store(state.document.root);
    state.operationStream.subscribe((operation) => this.#follow(operation));
  }

  /**
   * Builds the JSON from the two maps alone. Empty children and empty data are left out, as
   * `toJson` does, or equal trees would compare as different.
   */
  read(id: string): NodeJson {
    const { type, attributes, delta } = this.#blocks.get(id)!;
    const children = this.#children.get(id)!.map((child) => this.read(child));
    const data = { ...attributes, ...(delta && { delta: delta.toJson() }) };
    return {
      type,
      ...(children.length > 0 && { children }),
      ...(Object.keys(data).length > 0 && { data }),
    };
  }

  /**
   * Takes in a node with everything below it, and overwrites what was known under the same ids, as
   * when an undo brings deleted nodes back.
   */
  #store(node: Node): void {
    this.#blocks.set(node.id, { type: node.type, attributes: node.attributes, delta: node.delta });
    this.#children.set(
      node.id,
      node.children.map(({ id }) => id),
    );
    for (const child of node.children) this.#store(child);
  }

  #follow(operation: AppliedOperation): void {
    if (operation.op === 'update') {
      // The old text comes from the mirror, not from the node, which already has the new one.
      // Applying the reported change to it is what tests that change.
      const { delta } = this.#blocks.get(operation.node.id)!;
      const change = textChangeOf(operation);
      const { type, attributes } = operation.node;
      this.#blocks.set(operation.node.id, {
        type,
        attributes,
        delta: delta && change ? delta.changedBy(change) : delta,
      });
      // An update doesn't move a node, so the lists of children stay as they are.
      return;
    }
    const siblings = this.#children.get(operation.parent!.id)!;
    // The place follows from the reported sibling alone: behind it, or first when there is none.
    // The operation's path is not consulted.
    const place = operation.previousSibling ? siblings.indexOf(operation.previousSibling.id) + 1 : 0;
    if (operation.op === 'insert') {
      siblings.splice(place, 0, ...operation.nodes.map(({ id }) => id));
      // An inserted node may bring a whole subtree, of which the operation names only the top.
      for (const node of operation.nodes) this.#store(node);
    } else {
      for (const node of operation.nodes) siblings.splice(siblings.indexOf(node.id), 1);
    }
  }
}

test('random edits, undos and redos on a nested document', () => {
  // Undoes the faking done before each test. The steps are ended by `seal` here, so no pause has
  // to be played.
  vi.useRealTimers();
  const start = [
    paragraph('a', paragraph('aa', paragraph('aaa')), paragraph('ab')),
    paragraph('b'),
    paragraph('c', paragraph('ca')),
  ];
  // `target` is a bare number, because the tree changes from step to step; it is turned into a
  // node only when the edit is made.
  const edit = fc.record({
    kind: fc.constantFrom('insert', 'insert inside', 'delete', 'type', 'erase', 'format', 'attribute'),
    target: fc.nat(30),
    amount: fc.integer({ min: 1, max: 3 }),
  });
  // A step is either a group of edits for one transaction or a single undo or redo.
  const step = fc.oneof(
    fc.array(edit, { minLength: 1, maxLength: 4 }),
    fc.constantFrom('undo' as const, 'redo' as const),
  );

  fc.assert(
    fc.property(fc.array(step, { maxLength: 20 }), (steps) => {
      // The limit lies above the 20 steps a run can have, so no step is dropped and each snapshot
      // stays within reach.
      const state = open(start, { historyLimit: 100 });
      const mirror = new Mirror(state);
      // The snapshot at index n is the document after n steps, and `now` is the index of the
      // current one, which is also the expected length of the undo stack.
      const snapshots = [state.document.toJson()];
      let now = 0;

      for (const one of steps) {
        if (typeof one === 'string') {
          // Undo at the start and redo at the end do nothing, so the index stops at both borders.
          now = one === 'undo' ? Math.max(0, now - 1) : Math.min(snapshots.length - 1, now + 1);
          state.undoManager[one]();
        } else {
          const transaction = createTransaction(state);
          // The nodes as they are before the transaction, without the page itself. An edit may
          // therefore aim at a node that an earlier edit of the same group deletes.
          const present = [...nodesBetween(state.document.root)].slice(1);
          const deleted = new Set<Node>();
          for (const { kind, target, amount } of one) {
            // When everything is deleted the length is 0, the remainder is NaN and no node is
            // found, so the edit is skipped.
            const node = present[target % present.length];
            if (!node) continue;
            const middle = Math.floor((transaction.textOf(node)?.length ?? 0) / 2);
            if (kind === 'insert') transaction.insertNode(node.path, paragraphNode({ text: 'new' }));
            else if (kind === 'insert inside')
              transaction.insertNode([...node.path, 0], paragraphNode({ text: 'in' }));
            else if (kind === 'type') transaction.insertText(node, middle, '😀');
            else if (kind === 'erase') transaction.deleteText(node, middle, amount);
            else if (kind === 'format') transaction.formatText(node, 0, amount, { bold: true });
            else if (kind === 'attribute') transaction.updateNode(node, { level: amount });
            else {
              // The tree doesn't change before `apply`, so these are the siblings from before the
              // group. Near the end there may be fewer than `amount`.
              const siblings = node.parent!.children.slice(node.index, node.index + amount);
              for (const gone of siblings)
                for (const inside of nodesBetween(gone, lastInside(gone))) deleted.add(inside);
              transaction.deleteNodesAtPath(node.path, amount);
            }
          }
          state.apply(transaction);
          // Makes each group a step of its own; otherwise quick groups could join and the
          // snapshots would no longer match the steps.
          state.undoManager.seal();
          // Exactly what was meant has gone, nothing else.
          const left = new Set(nodesBetween(state.document.root));
          // Compares the nodes themselves, not their contents. Nodes added by this transaction
          // aren't in `present` and play no part here.
          expect(present.filter((node) => !left.has(node))).toEqual(
            present.filter((node) => deleted.has(node)),
          );
          const { undoStack } = state.undoManager;
          // A group without effect adds no step and keeps what can be redone. Otherwise the
          // snapshots behind the current one go: with four of them and `now` at 1, the new one
          // lands at index 2 and replaces those at 2 and 3.
          if (undoStack.length > now) snapshots.splice(++now, snapshots.length, state.document.toJson());
        }
        expect(state.document.toJson()).toEqual(snapshots[now]);
        // Checked after each step, undo and redo included, so a wrong report shows at the step
        // that made it.
        expect(mirror.read(state.document.root.id)).toEqual(state.document.root.toJson());
      }
      state.dispose();
    }),
    { numRuns: 500 },
  );
});

/**
 * Follows the last child down to a node without children. That is the last node of the subtree in
 * reading order, so the range from `node` to it covers the subtree exactly: for the block a it
 * runs a, aa, aaa, ab.
 */
function lastInside(node: Node): Node {
  const last = node.children.at(-1);
  return last ? lastInside(last) : node;
}
