/*
 * Checks the Markdown export of a page from the stored document to the name and text of the file.
 * The tests run against a workspace in memory, with the saving of files mocked, and look at what
 * would be saved and at the message shown. They share one page and nothing clears it between them,
 * so what one test writes is still there for the next, and their order matters.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { send } from '~/bridge/dispatch.ts';
import { answerOf, open } from '~/database/testing/database_in_memory.ts';
import { setFieldVisibility } from '~/database/views/fields/field_actions.ts';
import { createTransaction } from '~/editor/core/editor_state.ts';
import { Node } from '~/editor/core/node.ts';
import { imageNode, paragraphNode } from '~/editor/core/node_builders.ts';
import * as files from '~/platform/files.ts';
import { currentMessage, dismissMessage } from '~/ui_kit/message_bar/messages.ts';
import { WorkspaceInMemory } from '~/workspace/testing/workspace_in_memory.ts';
import type { View } from '~/workspace/views/view_cache.ts';
import { FieldType } from '~proto/field_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { joinDocument, openedDocument } from '../session/document_session.ts';
import { exportViewAsMarkdown } from './export_markdown.ts';
import { fileNameOf, shareMarkdown } from './share_markdown.ts';

let view: View;
beforeAll(async () => {
  const workspace = await WorkspaceInMemory.start();
  const made = await send('CreateView', {
    parentViewId: workspace.id,
    name: 'Tea: green/black?',
    layout: ViewLayoutPB.Document,
  });
  // Without a page no test here can mean anything, so a failure stops them all at once.
  if (made.kind === 'failure') throw new Error(made.failure.msg);
  view = made.value;
});

/**
 * Puts blocks at the top of the shared page and returns the function that leaves the document
 * again. The caller has to call it, or the document stays open for the tests that follow.
 */
async function write(text: string, picture?: string, below?: Node) {
  const { opening, leave } = joinDocument(view.id);
  const session = await opening;
  if (session.kind === 'failure') throw new Error(session.failure.msg);
  const { editorState } = session.value;
  const transaction = createTransaction(editorState);
  // Everything goes in at [0], so the blocks are inserted in reverse: the page then reads picture,
  // text, `below`.
  if (below) transaction.insertNode([0], below);
  transaction.insertNode([0], paragraphNode({ text }));
  if (picture) transaction.insertNode([0], imageNode({ name: picture }));
  editorState.apply(transaction);
  return leave;
}

test('a page becomes a file, with words that are still on their way, and stays as open as it was', async () => {
  // The mock keeps the promise of the text, which is awaited further down.
  const saved: [string, Promise<string>][] = [];
  vi.spyOn(files, 'saveFile').mockImplementation(async (name, content) => {
    saved.push([name, content.text()]);
    return true;
  });
  const leave = await write('Pour *slowly*');
  // Shared twice: here while the document is open and just written to, then once it has been left.
  // Both files must be the same.
  await shareMarkdown(view);
  await leave();
  await shareMarkdown(view);
  // The export had to open the closed page by itself and must not leave it open.
  expect(await openedDocument(view.id)).toBeNull();
  for (const [name, text] of saved) {
    // The colon, the slash and the question mark of `Tea: green/black?` can't stay in a file name.
    expect(name).toBe('Tea green black.md');
    expect(await text).toBe('Pour \\*slowly\\*\n');
  }
  // Without this count the loop would also pass if nothing had been saved.
  expect(saved).toHaveLength(2);
});

test('a table in the text is one in the file, with the columns and the rows that its view shows', async () => {
  const table = { parentViewId: view.id, name: 'Leaves', layout: ViewLayoutPB.Grid };
  const { id: viewId } = answerOf(await send('CreateView', table));
  const database = await open(viewId);
  // Fields and rows are taken by their position in the new grid, so this leans on what a fresh
  // grid contains.
  const [name, status, date] = database.state.fields.map(({ field }) => field.id);
  const [first, second] = database.state.rows.map(({ rowId }) => rowId);
  const fieldType = FieldType.Checkbox;
  await send('UpdateFieldType', { viewId, fieldId: status!, fieldType });
  // A hidden column and, below, a deleted row: neither may turn up in the file.
  await setFieldVisibility({ viewId, fieldId: date! }, false);
  await send('UpdateCell', { viewId, rowId: first!, fieldId: name!, cellChangeset: 'green | *black*' });
  await send('UpdateCell', { viewId, rowId: first!, fieldId: status!, cellChangeset: 'Yes' });
  await send('DeleteRow', { viewId, rowId: second! });
  await send('CloseView', { value: viewId });

  const leave = await write('Mine', undefined, new Node({ type: 'grid', attributes: { view_id: viewId } }));
  const exported = answerOf(await exportViewAsMarkdown(view.id));
  // The bar within the cell is escaped, or it would begin a new column. Looking for a part is
  // enough, as the page also holds the text of the test before.
  expect(exported.text).toContain('|Name|Status|\n|-|-|\n|green \\| \\*black\\*|☑|\n| |☐|\n');
  expect([...exported.told]).toEqual([]);
  await send('DeleteView', { items: [viewId] });
  // The block still names the deleted view. The export must succeed all the same and just leave
  // the table out.
  expect(answerOf(await exportViewAsMarkdown(view.id)).text).not.toContain('Name');
  await leave();
});

test('who gets no file is told', async () => {
  // Two ways to get no file: the saving itself reports false, or there is no such page, although
  // saving would have worked.
  for (const [id, isWritten] of [
    [view.id, false],
    ['gone', true],
  ] as const) {
    vi.spyOn(files, 'saveFile').mockResolvedValue(isWritten);
    await shareMarkdown({ ...view, id });
    const told = currentMessage();
    expect(told?.text).toBeTruthy();
    // Taken away so that the next round can't pass on this round's message.
    dismissMessage(told!);
  }
});

test('who exports a page with pictures is told that they are only named', async () => {
  vi.spyOn(files, 'saveFile').mockResolvedValue(true);
  // The picture with a web address has to come first. The second one stays in the page, so after
  // it each export would bring the message.
  for (const [picture, isTold] of [
    ['https://example.com/a.png', false],
    [`images/${'a'.repeat(36)}.png`, true],
  ] as const) {
    const leave = await write('Look', picture);
    await shareMarkdown(view);
    await leave();
    const told = currentMessage();
    expect(told !== undefined).toBe(isTold);
    if (told) dismissMessage(told);
  }
});

test('any name makes the name of a file', () => {
  // Names with nothing usable left become `page`, dots at either end go, and 500 letters are cut
  // to 80.
  expect(['..', '', '\u0000/', '.a b.', 'x'.repeat(500)].map(fileNameOf)).toEqual([
    'page',
    'page',
    'page',
    'a b.',
    'x'.repeat(80),
  ]);
});
