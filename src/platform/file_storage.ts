/**
 * Whether the browser lets the app keep files. `missing`: it has no place for them, or can't run the engine
 * that writes them. `closed`: it lets nobody in, as in a private window, or by its settings.
 */
export type FileStorage = 'open' | 'closed' | 'missing';

export async function fileStorage(): Promise<FileStorage> {
  if (!navigator.storage?.getDirectory || !globalThis.WebAssembly) return 'missing';
  return navigator.storage.getDirectory().then(
    () => 'open',
    () => 'closed',
  );
}
