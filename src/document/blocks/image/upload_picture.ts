import { makeFailure, makeSuccess, type Result } from '~/base/result.ts';
import { send } from '~/bridge/dispatch.ts';
import { logError } from '~/bridge/log.ts';
import { keepPicture } from '~/platform/pictures/kept_pictures.ts';
import { readStoredPicture } from '~/platform/pictures/picture_store.ts';

/** Puts a picture of this device into the person's cloud. Answers with its address there. */
export async function uploadPicture(name: string): Promise<Result<string, { readonly msg: string }>> {
  const workspace = await send('ReadCurrentWorkspace');
  if (workspace.kind === 'failure') return makeFailure({ msg: 'Workspace not found' });
  const uploaded = await send('UploadFile', { workspaceId: workspace.value.id, localFilePath: name });
  if (uploaded.kind === 'failure') return uploaded;
  const { url } = uploaded.value;
  // It shows at once, without coming back from there.
  const content = await readStoredPicture(name).catch(logError);
  if (content) await keepPicture(url, content).catch(logError);
  return makeSuccess(url);
}
