import { readLogFiles } from '~/bridge/log.ts';
import { saveFile } from '~/platform/files.ts';
import { t } from '~/ui_kit/translations/index.ts';

/** Readable for everybody, writable for their owner, as archives say it on Unix. */
const usualRights = { os: 3, attrs: 0o644 << 16 };

const archiveName = 'velquist_logs.zip';

/**
 * Saves an archive of the app's log, to send with a report. Returns a sentence about the result, unless the person has
 * chosen the place themselves.
 */
export async function exportLogFiles(): Promise<string | undefined> {
  try {
    const files = await readLogFiles();
    if (files.length === 0) return t('noLogFiles');
    const { zipSync } = await import('fflate');
    const names = entryNames(files.map(({ name }) => name));
    const contents = await Promise.all(files.map(async (file) => new Uint8Array(await file.arrayBuffer())));
    const archive = zipSync(
      Object.fromEntries(names.map((name, index) => [name, [contents[index]!, usualRights]])),
    );
    const content = new Blob([archive as Uint8Array<ArrayBuffer>], { type: 'application/zip' });
    const saved = await saveFile(archiveName, content);
    if (saved === 'downloaded') return t('settings.files.logsSaved', { file: archiveName });
    if (saved) return undefined;
  } catch {
    // What keeps the log from being read can't be written into it.
  }
  return t('settings.files.exportFileFail');
}

/** No entry may lead into another folder when somebody unpacks it, or take the place of another one. */
function entryNames(names: readonly string[]): string[] {
  const taken = new Set<string>();
  return names.map((name) => {
    const plain = name.replace(/[/\\]/g, '_');
    let unique = plain;
    for (let count = 2; taken.has(unique); count++) unique = `${plain} (${count})`;
    taken.add(unique);
    return unique;
  });
}
