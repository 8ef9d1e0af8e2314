import { fromBinary } from '@bufbuild/protobuf';
import { expect, test } from 'vitest';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { UserFolderPBSchema } from '~proto/folder_pb.ts';
import type { CoreFailure } from '../testing/core_client.ts';
import { TestCore } from '../testing/test_core.ts';
import { textOf } from './testing/test_tree.ts';

test('greets a new user with a first page', async () => {
  const core = await TestCore.withGuest();
  const { id, name, views } = await core.send('ReadCurrentWorkspace');
  expect([name, textOf(views)]).toEqual(['My workspace', 'Getting started']);
  expect(await core.send('ReadWorkspaceViews', { value: id })).toMatchObject({ items: views });
  expect(await core.send('GetCurrentWorkspaceSetting')).toMatchObject({ workspaceId: id });

  const { blocks, pageId, meta } = await core.send('OpenDocument', { documentId: views[0]!.id });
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
});

test('stores a further workspace without switching to it', async () => {
  const core = await TestCore.withGuest();
  const current = await core.send('ReadCurrentWorkspace');
  const made = await core.send('CreateWorkspace', { name: 'Second' });
  expect([made.name, textOf(made.views)]).toEqual(['Second', 'Getting started']);
  expect(await core.send('ReadCurrentWorkspace')).toEqual(current);
  const unknown = core.send('ReadWorkspaceViews', { value: 'nothing' });
  expect(await core.codeOf(unknown)).toBe(ErrorCode.RecordNotFound);
});

test('makes a workspace that is lost anew, with its old pages in the trash', async () => {
  const core = await TestCore.withGuest();
  const { id } = await core.send('ReadCurrentWorkspace');
  const { id: uid } = await core.send('GetUserProfile');
  await core.send('CreateView', { parentViewId: id, name: 'Old' });
  core.core.store!.run('DELETE FROM workspaces');

  const failure = await core.send('GetCurrentWorkspaceSetting').catch((error: CoreFailure) => error);
  expect(failure).toMatchObject({ code: ErrorCode.WorkspaceDataNotSync });
  const folder = fromBinary(UserFolderPBSchema, (failure as CoreFailure).payload);
  expect(folder).toMatchObject({ uid, workspaceId: id });

  core.takeNotifications();
  await core.send('ResetWorkspace', { uid, workspaceId: id });
  expect(core.takeNotifications()).toEqual([]);
  expect(textOf((await core.send('ReadCurrentWorkspace')).views)).toBe('Getting started');
  const { items } = await core.send('ListTrashItems');
  expect(items.map(({ name }) => name).sort()).toEqual(['Getting started', 'Old']);
  await core.send('RecoverAllTrashItems');
  expect(textOf((await core.send('ReadCurrentWorkspace')).views)).toBe('Getting started Old Getting started');
});

test("keeps each user's pages apart", async () => {
  const core = await TestCore.withGuest();
  const { id, views } = await core.send('ReadCurrentWorkspace');
  await core.send('CreateView', { parentViewId: id, name: 'Mine' });
  await core.send('ToggleFavorite', { items: [views[0]!.id] });
  await core.send('UpdateRecentViews', { viewIds: [views[0]!.id], addInRecent: true });
  await core.send('SignOut');
  await core.send('SignUp', { email: 'other@nuvex.io', password: 'secret' });
  expect(textOf((await core.send('ReadCurrentWorkspace')).views)).toBe('Getting started');
  for (const event of ['ReadFavorites', 'ReadRecentViews', 'ListTrashItems'] as const) {
    expect((await core.send(event)).items).toEqual([]);
  }
});
