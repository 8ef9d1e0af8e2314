import { takeTurns } from '~/base/take_turns.ts';

const folderName = 'logs';
const filesKept = 5;
const largestFile = 1_000_000;

/** The part in use here of what only workers have, and the page's types therefore lack. */
interface OpenFile {
  getSize(): number;
  write(bytes: Uint8Array, options: { at: number }): number;
  close(): void;
}

let file: OpenFile | undefined;
const inTurn = takeTurns();

/** Adds a line to the log that users can send with a report. */
export function writeLogLine(level: number, text: string): void {
  const line = new TextEncoder().encode(`${new Date().toISOString()} ${level} ${text}\n`);
  // The disk may be full; a log isn't worth an error.
  inTurn(() => write(line)).catch(() => {});
}

async function write(line: Uint8Array): Promise<void> {
  if (file && file.getSize() > largestFile) {
    file.close();
    file = undefined;
  }
  file ??= await newFile();
  file.write(line, { at: file.getSize() });
}

/** The log files of this device, oldest first, each named "log." and the time of its first line. */
export async function readLogFiles(): Promise<File[]> {
  const folder = await openFolder();
  const files: File[] = [];
  for (const name of await namesIn(folder)) files.push(await (await folder.getFileHandle(name)).getFile());
  return files;
}

/** A file for each start of a worker, as only one may write to a file. */
async function newFile(): Promise<OpenFile> {
  const folder = await openFolder();
  const names = await namesIn(folder);
  // A file that another tab still writes to can't be removed.
  for (const name of names.slice(0, 1 - filesKept)) await folder.removeEntry(name).catch(() => {});
  const name = `log.${new Date().toISOString().replaceAll(':', '-')}`;
  const handle = await folder.getFileHandle(name, { create: true });
  return (handle as unknown as { createSyncAccessHandle(): Promise<OpenFile> }).createSyncAccessHandle();
}

async function openFolder(): Promise<FileSystemDirectoryHandle> {
  return (await navigator.storage.getDirectory()).getDirectoryHandle(folderName, { create: true });
}

async function namesIn(folder: FileSystemDirectoryHandle): Promise<string[]> {
  const names: string[] = [];
  for await (const name of folder.keys()) names.push(name);
  return names.sort();
}
