/*
 * Runs document sessions against a real local core held in memory, reached through a wrapper that
 * can refuse or delay chosen requests and that records the events sent. Most tests edit the editor
 * state, leave the session, open the document again and compare what the core gives back with what
 * was shown. Core, account and workspace are shared by all tests, so each makes its own document,
 * and refusals and delays are reset before each. Unsaved edits are reached through the save queue:
 * its state tells a refusal, and leaving waits until it is empty.
 */
import { afterAll, beforeAll, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { seeded } from '~/base/testing/chance.ts';
import { initNativeSdk } from '~/bridge/core_initialisation.ts';
import { send } from '~/bridge/dispatch.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import { insertNewLine } from '~/editor/core/insert_new_line.ts';
import { Node } from '~/editor/core/node.ts';
import { paragraphNode } from '~/editor/core/node_builders.ts';
import { caretAt } from '~/editor/core/selection.ts';
import type { Transaction } from '~/editor/core/transaction.ts';
import { pasteContent } from '~/editor/services/clipboard/paste_content.ts';
import { pageToClose } from '~/platform/testing/page_to_close.ts';
import { BlockActionTypePB } from '~proto/document_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { LocalCore } from '../../../local_core/local_core.ts';
import { MemoryHost } from '../../../local_core/testing/memory_host.ts';
import { DocumentBloc } from './document_bloc.ts';
import { type DocumentSession, joinDocument, type Membership } from './document_session.ts';
import { editAtRandom } from './testing/random_edits.ts';
import { UnsteadyCore } from './testing/unsteady_core.ts';

let core: UnsteadyCore;
let parentViewId: string;
const local = new LocalCore(new MemoryHost());

// The order matters: requests go through the core set up here, and views can only be created once
// the sign-up has given a workspace to put them in.
beforeAll(async () => {
  core = new UnsteadyCore(local);
  await initNativeSdk(core, { custom_app_path: '/data' } as never);
  await send('SignUp', { email: 'guest@nuvex.io', name: 'Me', password: 'secret' });
  const workspace = await send('ReadCurrentWorkspace');
  if (workspace.kind === 'failure') throw new Error(workspace.failure.msg);
  parentViewId = workspace.value.id;
});
afterAll(() => local.stop());
// A refusal left over from one test would keep the next one's changes in their queue, and its
// leave would then wait without end.
beforeEach(() => {
  core.refused.clear();
  core.delay = () => 0;
});

async function newDocument(): Promise<string> {
  const view = await send('CreateView', { parentViewId, name: 'Page', layout: ViewLayoutPB.Document });
  if (view.kind === 'failure') throw new Error(view.failure.msg);
  return view.value.id;
}

/**
 * Turns a failed opening into a thrown error, so that tests can use the editor state at once. The
 * caller must still leave, or the document stays open for later joins.
 */
async function join(
  id: string,
): Promise<Pick<DocumentSession, 'editorState' | 'saveQueue'> & Pick<Membership, 'leave'>> {
  const { opening, leave } = joinDocument(id);
  const result = await opening;
  if (result.kind === 'failure') throw new Error(result.failure.msg);
  const { editorState, saveQueue } = result.value;
  return { editorState, saveQueue, leave };
}

/** The stored document as a session opens it afresh. */
async function reopened(id: string) {
  // This reads the core only when everyone has left before. With a member still in, join would
  // hand back the same live editor state, and the comparison would prove nothing about what is
  // stored.
  const session = await join(id);
  const json = contentOf(session.editorState);
  await session.leave();
  return json;
}

/**
 * The round trip through JSON gives a snapshot that later edits can't change, and drops undefined
 * properties, which would otherwise differ from what is read back.
 */
const contentOf = ({ document }: EditorState) => JSON.parse(JSON.stringify(document.toJson()));

function type(state: EditorState, node: Node, offset: number, text: string): void {
  const transaction = createTransaction(state);
  transaction.insertText(node, offset, text);
  state.apply(transaction);
}

describe('a document session', () => {
  test('Enter and a letter at once, undo, redo: what follows stays intact', async () => {
    const id = await newDocument();
    const session = await join(id);
    const { editorState: state } = session;
    const first = state.document.root.childAt(0)!;
    type(state, first, 0, 'one');
    const second = createTransaction(state);
    second.insertNode([1], paragraphNode({ text: 'two' }));
    state.apply(second);
    // Closes the undo step, so that the undo below can't reach back into the two lines set up
    // here.
    state.undoManager.seal();

    state.selection = caretAt([0], 3);
    insertNewLine(state);
    type(state, state.document.root.childAt(1)!, 0, 'x');
    state.undoManager.undo();
    state.undoManager.redo();

    const shown = contentOf(state);
    expect(state.document.root.children.map((node) => node.delta?.toPlainText())).toEqual([
      'one',
      'x',
      'two',
    ]);
    await session.leave();
    expect(await reopened(id)).toEqual(shown);
  });

  test('what is still being pasted when the page is left is stored, too', async () => {
    const id = await newDocument();
    const { editorState: state, leave } = await join(id);
    state.selection = caretAt([0]);
    // Not awaited on purpose: leaving has to wait for the arrivals of the editor state, and then
    // for the queue that they fill.
    void pasteContent(state, { text: 'a', html: '<h1>a</h1>' });
    await leave();
    expect(await reopened(id)).toMatchObject({ document: { children: [{ type: 'heading' }] } });
  });

  test('no block is stored before the text that it names', async () => {
    const { editorState: state, saveQueue, leave } = await join(await newDocument());
    core.refused.add('CreateText');
    // Drops the events of the opening, so that the log starts with the first attempt to save.
    core.events.length = 0;
    const insert = createTransaction(state);
    insert.insertNode([1], paragraphNode({ text: 'a' }));
    state.apply(insert);
    await expect.poll(() => saveQueue.state).toBe('noRoom');
    // Texts and blocks go out as two batches, and the second waits for the first. With the text
    // refused, no ApplyAction may have been sent.
    expect(core.events).toEqual(['CreateText']);
    core.refused.clear();
    saveQueue.retry();
    await leave();
    // Entry 0 is the refused attempt. The retry sends the text again as entry 1 and then the block
    // as entry 2; the closing comes after these.
    expect(core.events.slice(1, 3)).toEqual(['CreateText', 'ApplyAction']);
  });

  test.each(['ApplyAction', 'ApplyTextDeltaEvent'] as const)(
    'a refused %s is kept in front, and stored in order once the core takes it',
    async (event) => {
      // Must come before the refusal, as the queue sets its retry timer then. Only the timeouts
      // are faked, so that the test decides when the second attempt is made.
      vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
      try {
        const id = await newDocument();
        const session = await join(id);
        const { editorState: state, saveQueue } = session;
        const line = state.document.root.childAt(0)!;
        core.refused.add(event);
        type(state, line, 0, 'a');
        type(state, line, 1, 'b');
        await expect.poll(() => saveQueue.state).toBe('noRoom');
        const insert = createTransaction(state);
        insert.insertNode([1], new Node({ type: 'todo_list', attributes: { delta: [], checked: true } }));
        state.apply(insert);
        // While a retry is pending, a new change only joins those that wait: it neither starts a
        // sending nor changes the state.
        expect(saveQueue.state).toBe('noRoom');

        // Left and opened again, it shows the unsaved words, and no second reading of the core.
        const left = session.leave();
        // The leave above is still waiting for the queue, so the session is in the map and the
        // next join finds it without asking the core.
        core.events.length = 0;
        const again = await join(id);
        expect(again.editorState).toBe(state);
        expect(core.events).toEqual([]);

        core.refused.clear();
        // The first pause after a refusal is 1000 ms, so this just reaches the retry.
        await vi.advanceTimersByTimeAsync(1000);
        await saveQueue.whenEmpty();
        const shown = contentOf(state);
        await left;
        await again.leave();
        // The first leave ends while the second member is still in, and so closes nothing. Only
        // the second leave sends this.
        expect(core.events.at(-1)).toBe('CloseDocument');
        expect(await reopened(id)).toEqual(shown);
      } finally {
        vi.useRealTimers();
      }
    },
  );

  // Each text must come back character for character. The spaces in the last one would be lost if
  // it were parsed and written anew.
  test.each([
    ['half a delta', '{"delta":[{"insert":"ha'],
    ['a list for the looks of a text', '{"delta":[{"insert":"a","attributes":["bold"]}]}'],
    ['a text in which a part is unknown', '{"delta":[{"insert":"a"},{"insert":{"video":"b"}}]}'],
    ['null', 'null'],
    ['a list', ' [ ] '],
  ])('a block that holds %s is stored as it was, moved, copied and brought back', async (_, data) => {
    const id = await newDocument();
    const blocks = async () => {
      const answer = await send('GetDocumentData', { documentId: id });
      if (answer.kind === 'failure') throw new Error(answer.failure.msg);
      return Object.values(answer.value.blocks);
    };
    const page = (await blocks()).find(({ ty }) => ty === 'page')!;
    const insert = (block: { id: string; ty: string; data: string }, parentId: string) => ({
      action: BlockActionTypePB.Insert,
      payload: { block, parentId },
    });
    const inner = '{"delta":[{"insert":"inner"}]}';
    await send('ApplyAction', {
      documentId: id,
      actions: [
        insert({ id: 'broken', ty: 'todo_list', data }, page.id),
        insert({ id: 'inner', ty: 'quote', data: inner }, 'broken'),
      ],
    });

    const { editorState: state, leave } = await join(id);
    const broken = state.document.root.childAt(0)!;
    const edit = (change: (transaction: Transaction) => void) => {
      const transaction = createTransaction(state);
      change(transaction);
      state.apply(transaction);
      // Makes each edit an undo step of its own, so that the single undo below brings back the
      // deleted block and leaves the copy in place.
      state.undoManager.seal();
    };
    edit((transaction) => transaction.updateNode(broken, { align: 'center' }));
    edit((transaction) => transaction.insertNode([2], broken));
    edit((transaction) => transaction.deleteNode(broken));
    state.undoManager.undo();
    await leave();
    const stored = (await blocks()).map((block) => [block.ty, block.data]);
    for (const block of [
      ['todo_list', data],
      ['quote', inner],
    ]) {
      // Two of each: the block brought back and its copy. The quote inside is readable, and has to
      // come along with the block that holds it.
      expect(stored.filter(([ty]) => ty === block[0])).toEqual([block, block]);
    }
  });

  test('two pages share one document, and the last to leave closes it', async () => {
    const id = await newDocument();
    // Both join before the opening has been answered. The second finds the session in the map, as
    // it is entered there at once and not when the answer comes.
    const [one, other] = await Promise.all([join(id), join(id)]);
    expect(one.editorState).toBe(other.editorState);
    core.events.length = 0;
    await one.leave();
    // A second leave by the same member must not count. Otherwise the members would fall from 2 to
    // 0 and close the document for the other page.
    await one.leave();
    expect(core.events).toEqual([]);
    await other.leave();
    expect(core.events).toEqual(['CloseDocument']);
  });

  test('a page always ends with a line to type in, as part of the edit that made it necessary', async () => {
    const id = await newDocument();
    const session = await join(id);
    const { editorState: state } = session;
    const before = contentOf(state);
    const edit = createTransaction(state);
    edit.insertNode([1], new Node({ type: 'divider' }));
    state.apply(edit);
    // A divider has no text, so a paragraph is added behind it within the same edit.
    expect(state.document.root.children.map(({ type }) => type)).toEqual([
      'paragraph',
      'divider',
      'paragraph',
    ]);
    state.undoManager.undo();
    expect(contentOf(state)).toEqual(before);
    // One entry shows that the added line is no step of its own, and that undoing didn't set off a
    // fresh edit, which would have emptied the redo stack.
    expect(state.undoManager.redoStack).toHaveLength(1);
    await session.leave();
  });

  test('of a change that is refused in part only that part is sent again, and what comes later is stored, too', async () => {
    const mayClose = pageToClose();
    const id = await newDocument();
    const { editorState: state, saveQueue, leave } = await join(id);
    const first = state.document.root.childAt(0)!;
    const second = createTransaction(state);
    second.insertNode([1], paragraphNode({ text: 'two' }));
    state.apply(second);
    await saveQueue.whenEmpty();

    // Refuses just the first of the two text changes, which go out together in one batch. The
    // other is stored, so the queue must keep one request, not two: sent twice, the "b" would turn
    // "two" into "twobb".
    let isRefused = true;
    vi.spyOn(core.refused, 'has').mockImplementation((event) => {
      const wasRefused = isRefused && event === 'ApplyTextDeltaEvent';
      if (wasRefused) isRefused = false;
      return wasRefused;
    });
    // Without this the replaced check would stay in place, and refusals added by later tests would
    // have no effect.
    onTestFinished(() => void vi.restoreAllMocks());
    const both = createTransaction(state);
    both.insertText(first, 0, 'a');
    both.insertText(state.document.root.childAt(1)!, 3, 'b');
    state.apply(both);
    expect(await saveQueue.settled()).toBe(false);
    expect(mayClose()).toBe(false);
    saveQueue.retry();
    await saveQueue.whenEmpty();
    expect(mayClose()).toBe(true);

    type(state, first, 1, 'c');
    const shown = contentOf(state);
    await leave();
    expect(await reopened(id)).toEqual(shown);
  });

  test('words that couldn’t be stored are given up when their page is deleted for good, and so are later ones', async () => {
    const id = await newDocument();
    const { editorState: state, saveQueue, leave } = await join(id);
    // A second member keeps the session alive after the first has left, so that typing after the
    // deletion can be tried, too.
    const { leave: leaveLater } = await join(id);
    const line = state.document.root.childAt(0)!;
    core.refused.add('ApplyTextDeltaEvent');
    type(state, line, 0, 'word');
    expect(await saveQueue.settled()).toBe(false);
    // Can't be awaited yet: it waits for an empty queue, and the core goes on refusing. Only the
    // deletion for good empties it, by dropping what waits.
    const left = leave();
    await send('DeleteView', { items: [id] });
    await send('PermanentlyDeleteTrashItem', { items: [{ id }] });
    await left;
    expect(saveQueue.state).toBe('saved');
    core.events.length = 0;
    type(state, line, 4, 's');
    // A dropped queue ignores what is added, so the state never turns to saving and the log below
    // holds nothing but the closing.
    expect(saveQueue.state).toBe('saved');
    await leaveLater();
    expect(core.events).toEqual(['CloseDocument']);
  });

  test('500 random courses of edits, undos and redos are stored as they are shown', async () => {
    for (let course = 0; course < 500; course++) {
      const random = seeded(course);
      // About one request in fifty is delayed, so that edits also meet a queue that is still busy
      // and get joined to what waits.
      core.delay = () => (random() < 0.02 ? 1 : 0);
      const id = await newDocument();
      const session = await join(id);
      // The twelve edits follow each other without a pause for saving. The snapshot is taken
      // before leaving, which then has to store them all.
      for (let step = 0; step < 12; step++) editAtRandom(session.editorState, random);
      const shown = contentOf(session.editorState);
      await session.leave();
      expect(await reopened(id), `course ${course}`).toEqual(shown);
    }
  });
});

describe('DocumentBloc', () => {
  async function open(id: string): Promise<DocumentBloc> {
    const bloc = new DocumentBloc({ id });
    bloc.add({ type: 'initial' });
    await expect.poll(() => bloc.state.isLoading).toBe(false);
    return bloc;
  }

  test('stays open while its page is in the trash, and closes when that is deleted for good', async () => {
    const id = await newDocument();
    const bloc = await open(id);
    expect(bloc.state).toMatchObject({ isDocumentEmpty: true, userProfilePB: { name: 'Me' } });
    await send('DeleteView', { items: [id] });
    // The trash alone must not close the page, as it can still be restored from there.
    expect(bloc.state).toMatchObject({ forceClose: false });
    await send('PermanentlyDeleteTrashItem', { items: [{ id }] });
    await expect.poll(() => bloc.state.forceClose).toBe(true);
    await bloc.close();
  });

  test('a document that is not there gives the reason, and can be tried again', async () => {
    core.refused.add('OpenDocument');
    const id = await newDocument();
    const failed = await open(id);
    expect(failed.state.error?.msg).toBe('The store is full.');
    core.refused.clear();
    // Works while the failed one is still open, because a failed opening is taken out of the map
    // and the next join asks the core again.
    const bloc = await open(id);
    expect(bloc.state.editorState).toBeDefined();
    await Promise.all([failed.close(), bloc.close()]);
  });
});
