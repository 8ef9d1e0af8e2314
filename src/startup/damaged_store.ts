import type { DamagedFiles } from '~/bridge/damaged_files.ts';
import { saveFile } from '~/platform/files.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { runningCore } from './core_worker.ts';
import { dataFolder } from './data_folder.ts';

const folder = () => JSON.stringify({ custom_app_path: dataFolder() });

/** The damaged files of this device, also when nothing else works. */
export const damagedFiles: DamagedFiles = {
  async save() {
    const files = await runningCore().damagedFiles(folder());
    const [only] = files;
    // Browsers let a page save only one file at a time.
    const isOne = only && files.length === 1;
    const name = `velquist_damaged.${isOne ? 'sqlite' : 'zip'}`;
    return (await saveFile(name, isOne ? only : await archiveOf(files))) !== false;
  },
  async size() {
    const files = await runningCore().damagedFiles(folder());
    return files.reduce((sum, { size }) => sum + size, 0);
  },
  remove: () => runningCore().removeDamagedFiles(folder()),
};

async function archiveOf(files: readonly File[]): Promise<Blob> {
  const { zipSync } = await import('fflate');
  const contents: Record<string, Uint8Array> = {};
  for (const file of files) contents[file.name] = new Uint8Array(await file.arrayBuffer());
  return new Blob([zipSync(contents) as Uint8Array<ArrayBuffer>], { type: 'application/zip' });
}

let wanted: string | undefined;

/** Has the next start carry over what can be read into a new store, and then tell the person this. */
export const carryOverNext = (told = t('start.carriedOver')): void => {
  wanted = told;
};

/** What to tell if this start is to carry over. It counts once: after a failure the person is asked again. */
export function takeCarryOver(): string | undefined {
  const taken = wanted;
  wanted = undefined;
  return taken;
}
