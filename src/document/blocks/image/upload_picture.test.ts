/*
 * Checks the three outcomes of uploadPicture against one in-memory workspace that the whole file
 * shares. The steps build on each other: an upload with nothing set up, then a prepared answer,
 * then a refusal.
 */
import { beforeAll, expect, test } from 'vitest';
import { WorkspaceInMemory } from '~/workspace/testing/workspace_in_memory.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { uploadPicture } from './upload_picture.ts';

let workspace: WorkspaceInMemory;
beforeAll(async () => {
  workspace = await WorkspaceInMemory.start();
});

test('a core without a cloud says so, and one with a cloud gives the address there', async () => {
  expect(await uploadPicture('images/a.png')).toMatchObject({
    failure: { msg: expect.stringContaining('has no cloud') },
  });
  workspace.core.answer('UploadFile', { url: 'https://files.example/a.png' });
  expect(await uploadPicture('images/a.png')).toMatchObject({ value: 'https://files.example/a.png' });
  expect(workspace.core.requestsOf('UploadFile').at(-1)).toMatchObject({
    workspaceId: workspace.id,
    localFilePath: 'images/a.png',
  });
  // Comes last, because without a workspace the upload stops before its second request. The
  // refusal's own code is replaced by this fixed message.
  workspace.core.refuse('ReadCurrentWorkspace', ErrorCode.RecordNotFound);
  expect(await uploadPicture('images/a.png')).toMatchObject({ failure: { msg: 'Workspace not found' } });
});
