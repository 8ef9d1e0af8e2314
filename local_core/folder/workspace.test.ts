/*
 * Checks the workspaces that a core makes: for a guest, as a further one, again after its loss,
 * and for another user. Each test starts a core with a guest of its own, sends requests and
 * compares the pages as text through `textOf`. `cellsOf` turns a table into one line per row, so
 * that its contents can be compared as well.
 */
import { fromBinary } from '@bufbuild/protobuf';
import { expect, test } from 'vitest';
import { SelectOptionCellDataPBSchema } from '~proto/cell_pb.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { UserFolderPBSchema } from '~proto/folder_pb.ts';
import type { CoreFailure } from '../testing/core_client.ts';
import { TestCore } from '../testing/test_core.ts';
import { textOf } from './testing/test_tree.ts';

/**
 * Each new workspace in these tests starts with these pages, however it was made: the table lies
 * inside the page.
 */
const firstPages = 'Getting started(Packing list)';

test('greets a new user with a page and a table inside it, both among the recent', async () => {
  const core = await TestCore.withGuest();
  const { id, name, views } = await core.send('ReadCurrentWorkspace');
  expect([name, textOf(views)]).toEqual(['My workspace', firstPages]);
  expect(await core.send('ReadWorkspaceViews', { value: id })).toMatchObject({ items: views });
  expect(await core.send('GetCurrentWorkspaceSetting')).toMatchObject({ workspaceId: id });

  const { blocks, pageId, meta } = await core.send('OpenDocument', { documentId: views[0]!.id });
  // Blocks come as a flat map without order. The page block names a list in `childrenMap`, and
  // that list gives the order of the blocks.
  const page = meta!.childrenMap[blocks[pageId]!.childrenId]!.children.map((child) => blocks[child]!);
  expect(page.map(({ ty, data }) => `${ty} ${data}`)).toMatchInlineSnapshot(`
    [
      "heading {"level":1,"delta":[{"insert":"Welcome"}]}",
      "paragraph {"delta":[{"insert":"Everything you write stays on this device."}]}",
      "todo_list {"checked":false,"delta":[{"insert":"Tap here and type"}]}",
      "todo_list {"checked":false,"delta":[{"insert":"Tick this off"}]}",
      "todo_list {"checked":false,"delta":[{"insert":"Add a page"}]}",
      "paragraph {"delta":[]}",
    ]
  `);

  // The table has to come first here, since the check of the cells below takes `recent[0]` for it.
  const recent = (await core.send('ReadRecentViews')).items;
  expect(recent.map(({ name, icon }) => `${icon?.value} ${name}`)).toEqual([
    '🎒 Packing list',
    '👋 Getting started',
  ]);
  // One line for each row, its cells in the order of the fields. A gap between two commas is a
  // cell without text, as in the row of the socks.
  expect(await cellsOf(core, recent[0]!.id)).toEqual([
    'Tickets, Yes, Backpack',
    'Good book, Yes, Backpack',
    'Warm socks, , Suitcase',
    'Rain jacket, , Suitcase',
    'Toothbrush, , Wash bag',
  ]);
});

/** What the rows of a table show. */
async function cellsOf(core: TestCore, viewId: string): Promise<string[]> {
  const { rows, fields } = await core.send('GetDatabase', { value: viewId });
  const textOfCell = async (rowId: string, { fieldId }: { fieldId: string }) => {
    const { data, fieldType } = await core.send('GetCell', { viewId, rowId, fieldId });
    // The data of a single select is an encoded message with the chosen options; that of the other
    // fields is read as plain text.
    if (fieldType !== FieldType.SingleSelect) return new TextDecoder().decode(data);
    // Gives an array, which the outer `join` turns into text: one option becomes its name, none
    // becomes an empty cell.
    return fromBinary(SelectOptionCellDataPBSchema, data).selectOptions.map(({ name }) => name);
  };
  // `Promise.all` keeps the order of what it was given, so rows and cells stay in order whichever
  // answer comes first.
  return Promise.all(
    rows.map(async ({ id }) => (await Promise.all(fields.map((field) => textOfCell(id, field)))).join(', ')),
  );
}

test('stores a further workspace without switching to it', async () => {
  const core = await TestCore.withGuest();
  const current = await core.send('ReadCurrentWorkspace');
  const made = await core.send('CreateWorkspace', { name: 'Second' });
  expect([made.name, textOf(made.views)]).toEqual(['Second', firstPages]);
  // Compares the whole answer, so neither the current workspace nor its pages may have changed.
  expect(await core.send('ReadCurrentWorkspace')).toEqual(current);
  const unknown = core.send('ReadWorkspaceViews', { value: 'nothing' });
  expect(await core.codeOf(unknown)).toBe(ErrorCode.RecordNotFound);
});

test('makes a workspace that is lost anew, with its old pages in the trash', async () => {
  const core = await TestCore.withGuest();
  const { id } = await core.send('ReadCurrentWorkspace');
  const { id: uid } = await core.send('GetUserProfile');
  await core.send('CreateView', { parentViewId: id, name: 'Old' });
  // Removes the workspace directly in the store, while its pages stay in `views`.
  core.core.store!.run('DELETE FROM workspaces');

  // Turns the rejection into a value, because its payload is needed: it names the user and the
  // workspace to reset.
  const failure = await core.send('GetCurrentWorkspaceSetting').catch((error: CoreFailure) => error);
  expect(failure).toMatchObject({ code: ErrorCode.WorkspaceDataNotSync });
  const folder = fromBinary(UserFolderPBSchema, (failure as CoreFailure).payload);
  expect(folder).toMatchObject({ uid, workspaceId: id });

  // Drops what `CreateView` posted, so that the next check sees only what the reset itself posts.
  core.takeNotifications();
  await core.send('ResetWorkspace', { uid, workspaceId: id });
  expect(core.takeNotifications()).toEqual([]);
  expect(textOf((await core.send('ReadCurrentWorkspace')).views)).toBe(firstPages);
  const { items } = await core.send('ListTrashItems');
  // Sorted, since only the items matter here and not their order. The table has no entry because
  // it went along with its page.
  expect(items.map(({ name }) => name).sort()).toEqual(['Getting started', 'Old']);
  await core.send('RecoverAllTrashItems');
  // The old pages find the workspace under their old parent id and return to its top level, so the
  // first pages appear twice.
  expect(textOf((await core.send('ReadCurrentWorkspace')).views)).toBe(`${firstPages} Old ${firstPages}`);
});

test("keeps each user's pages apart", async () => {
  const core = await TestCore.withGuest();
  const { id, views } = await core.send('ReadCurrentWorkspace');
  await core.send('CreateView', { parentViewId: id, name: 'Mine' });
  await core.send('ToggleFavorite', { items: [views[0]!.id] });
  // Gives the guest a favourite and a changed recent list, which would show up for the next user
  // if the two were mixed.
  await core.send('UpdateRecentViews', { viewIds: [views[0]!.id], addInRecent: true });
  await core.send('SignOut');
  await core.send('SignUp', { email: 'other@nuvex.io', password: 'secret' });
  expect(textOf((await core.send('ReadCurrentWorkspace')).views)).toBe(firstPages);
  const recent = (await core.send('ReadRecentViews')).items;
  // The order is that of a fresh workspace, although the guest has just added the first page
  // again.
  expect(recent.map(({ name }) => name)).toEqual(['Packing list', 'Getting started']);
  // `as const` keeps the names as literal types; otherwise they would widen to `string`, and
  // `send` could not tell which answer to expect.
  for (const event of ['ReadFavorites', 'ListTrashItems'] as const) {
    expect((await core.send(event)).items).toEqual([]);
  }
});
