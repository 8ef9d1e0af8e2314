import type { PoolFile } from './file_pool.ts';

/**
 * What the journal always keeps on the device, so that a full one still takes changes. SQLite moves its contents
 * into the store's file as soon as it holds a thousand pages.
 */
export const journalRoom = 1100 * (8192 + 24);

/** SQLite's own parts of the journal: one at its beginning, which starts with a mark, and one before each page. */
export const headSize = 32;
export const entryHeadSize = 24;
export const journalMark = 0x377f0682;

/** The file of SQLite's journal. What is cut off can't be read any more, but its room stays. */
export class Journal {
  readonly #file: PoolFile;
  /** Behind this there are only zeros. */
  #end: number;

  constructor(file: PoolFile) {
    this.#file = file;
    const start = new Uint8Array(32);
    file.read(start, 0);
    this.#end = start.some((byte) => byte !== 0) ? file.size : 0;
    this.#keepRoom();
  }

  get size(): number {
    return this.#file.size;
  }

  read(into: Uint8Array, at: number): number {
    return this.#file.read(into, at);
  }

  write(bytes: Uint8Array, at: number): void {
    this.#end = Math.max(this.#end, at + bytes.length);
    this.#file.write(bytes, at);
  }

  truncate(size: number): void {
    if (this.#end > size) {
      // Without its first entry none counts. That has to be so before any goes: with only some of them the store
      // would be brought back to a state that never was.
      this.#file.clear(size + headSize, size + headSize + entryHeadSize);
      this.#file.flush();
    }
    if (this.#file.size > journalRoom) this.#file.truncate(Math.max(size, journalRoom));
    // The beginning last: while it is there, the next start knows that there may be more.
    for (const from of [size + 4096, size]) {
      const to = Math.min(this.#end, this.#file.size);
      if (from < to) this.#file.clear(from, to);
      this.#end = Math.min(this.#end, from);
    }
  }

  flush(): void {
    this.#file.flush();
  }

  /** Without room, the journal works with what it has. */
  #keepRoom(): void {
    if (this.#file.size >= journalRoom) return;
    try {
      this.#file.truncate(journalRoom);
    } catch {}
  }
}
