import type { PoolFile } from './file_pool.ts';

/** The size of SQLite's pages. */
export const pageSize = 8192;
/** So many bytes SQLite leaves free at the end of each page, for its sum. */
export const sumSize = 8;
/** Where the first page says how many bytes are left free. Stores of the first versions have no sums. */
const sumSizeAt = 20;

/**
 * The file of a store. Each page is written with a sum of its bytes: SQLite notices damage to its own structure
 * only, and not to the words in it.
 */
export class StoreFile {
  readonly #file: PoolFile;
  #hasSums: boolean;

  constructor(file: PoolFile) {
    this.#file = file;
    this.#hasSums = hasSums(file);
  }

  get size(): number {
    return this.#file.size;
  }

  read(into: Uint8Array, at: number): number {
    return this.#file.read(into, at);
  }

  write(bytes: Uint8Array, at: number): void {
    if (at === 0) this.#hasSums = bytes[sumSizeAt] === sumSize;
    if (this.#hasSums && bytes.length === pageSize) bytes.set(sumOf(bytes), pageSize - sumSize);
    this.#file.write(bytes, at);
  }

  truncate(size: number): void {
    // It keeps what it has gained on the device, and is only emptied when its making failed.
    if (size === 0) this.#file.truncate(0);
  }

  flush(): void {
    this.#file.flush();
  }
}

/** Whether the pages are as they were written. Page 0 is the first. */
export function arePagesSound(file: PoolFile, first: number, count: number): boolean {
  if (!hasSums(file)) return true;
  const page = new Uint8Array(pageSize);
  for (let number = first; number < first + count; number++) {
    if (file.read(page, number * pageSize) < pageSize) return false;
    const sum = sumOf(page);
    if (sum.some((byte, i) => byte !== page[pageSize - sumSize + i])) return false;
  }
  return true;
}

function hasSums(file: PoolFile): boolean {
  const head = new Uint8Array(sumSizeAt + 1);
  file.read(head, 0);
  return head[sumSizeAt] === sumSize;
}

function sumOf(page: Uint8Array): Uint8Array {
  const view = new DataView(page.buffer, page.byteOffset, pageSize - sumSize);
  // Not zero: the sum of a page without anything on it would be nothing, too.
  let [a, b] = [1, 1];
  for (let at = 0; at < view.byteLength; at += 8) {
    a = (a + view.getInt32(at, true) + b) | 0;
    b = (b + view.getInt32(at + 4, true) + a) | 0;
  }
  const sum = new DataView(new ArrayBuffer(sumSize));
  sum.setInt32(0, a);
  sum.setInt32(4, b);
  return new Uint8Array(sum.buffer);
}
