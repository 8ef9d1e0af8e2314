import type { Page } from 'playwright-core';

/** Overwrites a part of all that the app has stored as files, as a failing device does, and opens the app again. */
export async function spoilStore(page: Page, address: string, position: number, size: number): Promise<void> {
  // A file of the same site that is kept offline and doesn't start the app, as any other address would.
  await page.goto(`${address}/icons/logo.svg`);
  await page.evaluate(
    async ([position, size]) => {
      const spoilIn = async (folder: FileSystemDirectoryHandle): Promise<void> => {
        for await (const entry of folder.values()) {
          if (entry instanceof FileSystemDirectoryHandle) await spoilIn(entry);
          else {
            const file = await (entry as FileSystemFileHandle).createWritable({ keepExistingData: true });
            await file.write({ type: 'write', position: position!, data: new Uint8Array(size!).fill(7) });
            await file.close();
          }
        }
      };
      const folder = await navigator.storage.getDirectory();
      // Files can't be written while the last core still holds them.
      while (
        !(await spoilIn(folder).then(
          () => true,
          () => false,
        ))
      ) {
        await new Promise((resolve) => setTimeout(resolve, 100));
      }
    },
    [position, size],
  );
  await page.goto(address);
}
