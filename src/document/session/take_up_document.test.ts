/*
 * Checks that edits which the core has not confirmed outlive a sudden end of the app. Both tests
 * edit a document, limit what the core still hears through `core.hearsStill`, start again, take up
 * what was left, and only then open the document anew to compare it. The first does so with random
 * edits and a random end, the second with a change that another tab stores in between.
 */
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { services } from '~/base/services.ts';
import { seeded } from '~/base/testing/chance.ts';
import { disconnect, keepLogIn } from '~/bridge/connection.ts';
import { initNativeSdk } from '~/bridge/core_initialisation.ts';
import { send } from '~/bridge/dispatch.ts';
import { storageInMemory } from '~/bridge/testing/storage_in_memory.ts';
import { leaveUnsaved, takeUpUnsaved } from '~/bridge/unsaved/unsaved.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import { paragraphNode } from '~/editor/core/node_builders.ts';
import { nodesBetween } from '~/editor/core/node_iterator.ts';
import type { Path } from '~/editor/core/path.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { LocalCore } from '../../../local_core/local_core.ts';
import { MemoryHost } from '../../../local_core/testing/memory_host.ts';
import { joinDocument } from './document_session.ts';
import { takeUpDocument } from './take_up_document.ts';
import { editAtRandom } from './testing/random_edits.ts';
import { UnsteadyCore } from './testing/unsteady_core.ts';

const local = new LocalCore(new MemoryHost());
const core = new UnsteadyCore(local);
let parentViewId: string;

beforeAll(async () => {
  // `storage` and `startCore` are declared further down, which works because this hook runs only
  // after the whole module has been evaluated.
  vi.stubGlobal('localStorage', storage);
  await startCore();
  await send('SignUp', { email: 'guest@nuvex.io', name: 'Me', password: 'secret' });
  const workspace = await send('ReadCurrentWorkspace');
  if (workspace.kind === 'success') parentViewId = workspace.value.id;
});
afterAll(async () => {
  vi.unstubAllGlobals();
  await local.stop();
});
beforeEach(() => {
  // Infinity sets no limit, so a number left by an earlier test doesn't reach into the next one.
  core.hearsStill = Number.POSITIVE_INFINITY;
});

const storage = storageInMemory();
const startCore = () => initNativeSdk(core, { custom_app_path: '/data' } as never);

async function newDocument(): Promise<string> {
  const view = await send('CreateView', { parentViewId, name: 'Page', layout: ViewLayoutPB.Document });
  if (view.kind === 'failure') throw new Error(view.failure.msg);
  return view.value.id;
}

async function open(documentId: string): Promise<EditorState> {
  const opened = await joinDocument(documentId).opening;
  if (opened.kind === 'failure') throw new Error(opened.failure.msg);
  return opened.value.editorState;
}

/**
 * The way through JSON gives plain data that later edits can't change, without fields that are
 * undefined.
 */
const contentOf = ({ document }: EditorState) => JSON.parse(JSON.stringify(document.toJson()));
/** What stands beneath another line comes behind it. */
const linesOf = ({ document }: EditorState) =>
  [...nodesBetween(document.root)].slice(1).map((node) => node.delta?.toPlainText() ?? node.type);

/** The core is lost from one moment to the next; then the app starts again. */
async function startAgain(): Promise<void> {
  // What is unsaved has to be left before the connection and the services go. The limit is lifted
  // before the new start, which would otherwise run into it, too.
  leaveUnsaved();
  disconnect();
  keepLogIn({ backendLog: () => {} });
  await services.reset();
  core.hearsStill = Number.POSITIVE_INFINITY;
  await startCore();
}
const takeUp = () => takeUpUnsaved((unsaved) => takeUpDocument(unsaved as never));

test('400 random courses of edits end at any moment, and are whole after the next start', async () => {
  for (let course = 0; course < 400; course++) {
    // The course seeds its own random numbers and is named in the message on failure, so its edits
    // can be made again.
    const random = seeded(course);
    const id = await newDocument();
    const state = await open(id);
    for (let step = 0; step < 5; step++) editAtRandom(state, random);
    // The first changes are stored, of the next ones some, and some answers are never heard.
    await new Promise((resolve) => setTimeout(resolve, random() * 3));
    // Between 0 and 3: a random 0.6 gives 2.
    core.hearsStill = Math.floor(random() * 4);
    for (let step = 0; step < 5; step++) {
      editAtRandom(state, random);
      // Now and then the timers get a turn, so some edits are sent on their own and others pile
      // up.
      if (random() < 0.3) await new Promise((resolve) => setTimeout(resolve));
    }
    const shown = contentOf(state);
    await startAgain();
    await takeUp();
    expect(contentOf(await open(id)), `course ${course}`).toEqual(shown);
    // Nothing may stay behind, or the next start would take up the same changes once more.
    expect(Object.keys(storage)).toEqual([]);
  }
});

const lines = async (...texts: string[]) => {
  const id = await newDocument();
  const state = await open(id);
  const transaction = createTransaction(state);
  transaction.insertNodes(
    [0],
    texts.map((text) => paragraphNode({ text })),
  );
  // The path counts in the document as it was before the transaction, so this removes the line
  // that a new document comes with, not the first of the texts.
  transaction.deleteNodesAtPath([0]);
  state.apply(transaction);
  return id;
};
const type = (state: EditorState, line: number, text: string) => {
  const transaction = createTransaction(state);
  const node = state.getNodeAtPath([line])!;
  transaction.insertText(node, node.delta!.length, text);
  state.apply(transaction);
};
/**
 * Takes a whole path, not a line number, so that [1, 0] can put a line beneath the second one.
 */
const insert = (state: EditorState, path: Path, text: string) => {
  const transaction = createTransaction(state);
  transaction.insertNode(path, paragraphNode({ text }));
  state.apply(transaction);
};
const remove = (state: EditorState, line: number) => {
  const transaction = createTransaction(state);
  transaction.deleteNodesAtPath([line]);
  state.apply(transaction);
};

// Each row gives the edit that is left unsaved, the edit that another tab stores, and the lines
// expected after both. In 'the same line' the stored text 'one theirs' doesn't contain 'one mine',
// so that follows as a line of its own; 'one mine, and more' does contain it, so nothing is added.
// A line deleted elsewhere but changed here comes back at the end, as its old place isn't known.
test.each<[string, (state: EditorState) => void, (state: EditorState) => void, string[]]>([
  [
    'another line',
    (here) => type(here, 0, ' mine'),
    (there) => type(there, 1, ' theirs'),
    ['one mine', 'two theirs', 'three'],
  ],
  [
    'the same line',
    (here) => type(here, 0, ' mine'),
    (there) => type(there, 0, ' theirs'),
    ['one theirs', 'one mine', 'two', 'three'],
  ],
  [
    'the end of the same words',
    (here) => type(here, 0, ' mine'),
    (there) => type(there, 0, ' mine, and more'),
    ['one mine, and more', 'two', 'three'],
  ],
  [
    'a line that was deleted here',
    (here) => remove(here, 1),
    (there) => type(there, 1, '!'),
    ['one', 'two!', 'three'],
  ],
  [
    'a new line beneath one that was deleted here',
    (here) => remove(here, 1),
    (there) => insert(there, [1, 0], 'theirs'),
    ['one', 'two', 'theirs', 'three'],
  ],
  [
    'no line, but one is deleted',
    (here) => type(here, 1, ' mine'),
    (there) => remove(there, 1),
    ['one', 'three', 'two mine'],
  ],
])('somebody else has meanwhile written in %s', async (_, editHere, editThere, expected) => {
  const id = await lines('one', 'two', 'three');
  // The three lines have to be stored first, or they would themselves be among the unsaved
  // changes.
  await expect.poll(() => core.events.at(-1)).toBe('ApplyAction');
  await services.reset();
  const here = await open(id);
  // From here on nothing gets through, so the whole edit depends on being taken up.
  core.hearsStill = 0;
  editHere(here);
  await startAgain();

  // Another tab, which hasn't found yet what was left.
  const there = await open(id);
  editThere(there);
  // The other tab is done before the take-up, which has to find that tab's edit in the stored
  // document to compare with.
  await services.reset();
  await takeUp();
  expect(linesOf(await open(id))).toEqual(expected);
});
