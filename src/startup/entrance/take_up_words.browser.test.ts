/*
 * Checks that words typed before a page could store them are found after the next start. The tests
 * make chosen calls of an in-memory core fail, type into a page that is being made, and then play
 * a start that leaves the unsaved words, takes them up and reads the texts of all pages. Words
 * count as kept only if exactly one page has them.
 */
import { beforeEach, expect, test } from 'vitest';
import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { leaveUnsaved } from '~/bridge/unsaved/unsaved.ts';
import { answerOf } from '~/database/testing/database_in_memory.ts';
import { writeFirstLine } from '~/document/session/write_first_line.ts';
import { currentMessage, dismissMessages } from '~/ui_kit/message_bar/messages.ts';
import { createPage } from '~/workspace/pages/create_page.ts';
import { writeFirstLineKey } from '~/workspace/pages/first_line.ts';
import { WorkspaceInMemory } from '~/workspace/testing/workspace_in_memory.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { takeUpWords } from './take_up_words.ts';

let workspace: WorkspaceInMemory;
beforeEach(async () => {
  workspace = await WorkspaceInMemory.start();
  services.register(writeFirstLineKey, () => writeFirstLine);
});

/**
 * The text goes wherever the focus is, so it arrives only if the code under test has put the focus
 * into a field by then.
 */
const type = (words: string) => document.execCommand('insertText', false, words);

/** Begins a page, and types before it has a text. */
function begin(words: string): Promise<void> {
  // Not awaited before typing, so the words come while the core is still making the page.
  const made = createPage({ parentViewId: workspace.id });
  type(words);
  return made;
}

/** The texts of all pages once the app has started anew. */
async function textsAtNextStart(): Promise<string[]> {
  dismissMessages();
  // Has to come before takeUpWords, which returns at once when nothing is left.
  leaveUnsaved();
  // Words whose page was never made need a new one, and a test may still have this call refused.
  workspace.core.allow('CreateView');
  await takeUpWords(answerOf(await send('GetUserProfile')));
  const { items } = answerOf(await send('ReadWorkspaceViews', { value: workspace.id }));
  const documents = items.map(async ({ id }) => answerOf(await send('GetDocumentData', { documentId: id })));
  // The texts of a page are joined with commas, so words that were split over two of them wouldn't
  // be found.
  return (await Promise.all(documents)).map(({ meta }) => Object.values(meta!.textMap).join());
}

/**
 * Counts pages: 0 means that the words are lost, 2 that they were stored twice, and both fail.
 */
const once = (words: string) => (texts: string[]) =>
  texts.filter((text) => text.includes(words)).length === 1;

test('what was typed for a page that the core couldn’t make, or has just made, is there at the next start', async () => {
  workspace.core.refuse('CreateView', ErrorCode.Internal);
  await begin('Never made');
  await begin('Tried again');
  workspace.core.allow('CreateView');
  void begin('Just made');
  // The two refused pages aren't in the list, so a length of 1 means that the core has made the
  // third.
  await expect.poll(() => workspace.pages).toHaveLength(1);
  const texts = await textsAtNextStart();
  for (const words of ['Never made', 'Tried again', 'Just made']) expect(texts).toSatisfy(once(words));
});

test('whoever goes on typing when the files are gone finds every letter at the next start', async () => {
  workspace.core.refuse('CreateView', ErrorCode.RocksdbIOError);
  await begin('Every');
  // Typed after the making has failed; both pieces must end up as one text on one page.
  type(' letter');
  expect(await textsAtNextStart()).toSatisfy(once('Every letter'));
});

test('words for a page that somebody has left again wait until its document can be opened', async () => {
  void begin('Left again');
  await expect.poll(() => workspace.pages).toHaveLength(1);
  workspace.core.refuse('OpenDocument', ErrorCode.RocksdbIOError);
  workspace.pages[0]!.close();
  // The message shows that the refusal has been met. Allowing the call earlier could let the
  // document open after all, and the test would prove nothing.
  await expect.poll(currentMessage).toBeDefined();
  workspace.core.allow('OpenDocument');
  expect(await textsAtNextStart()).toSatisfy(once('Left again'));
});
