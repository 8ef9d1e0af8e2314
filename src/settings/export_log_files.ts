import { readLogFiles } from '~/bridge/log.ts';
import { saveFile } from '~/platform/files.ts';

/** Hands the person an archive of the app's log, to send with a report. False when there is nothing in it yet. */
export async function exportLogFiles(): Promise<boolean> {
  const files = await readLogFiles();
  if (files.length === 0) return false;
  const { zipSync } = await import('fflate');
  const contents = await Promise.all(
    files.map(async (file) => [file.name, new Uint8Array(await file.arrayBuffer())] as const),
  );
  const archive = zipSync(Object.fromEntries(contents));
  await saveFile(
    'velquist_logs.zip',
    new Blob([archive as Uint8Array<ArrayBuffer>], { type: 'application/zip' }),
  );
  return true;
}
