import type { StoreValue } from '../store/statement.ts';
import { pageSize, sumSize } from '../store/store_file.ts';
import type { StoredPages } from './stored_pages.ts';

/** Kinds of pages. In a table by row number only the leaves hold rows, in one by key the branches do, too. */
const keyBranch = 2;
const numberBranch = 5;
const keyLeaf = 10;
const numberLeaf = 13;

/** A row as it is stored: its values in the file's order, and its number where it has one. */
export interface StoredRow {
  number: number | undefined;
  values: StoreValue[];
  /** Its head is damaged: these are the values in front of the damage. */
  isCut: boolean;
}

/** Reads the rows of a store page by page, past SQLite, which reads nothing behind the first damaged page. */
export class StoredRows {
  readonly #pages: StoredPages;
  /** What a page holds for rows: some stores keep a few bytes at its end for themselves. */
  readonly #usable: number;
  /** Damaged branches may lead in circles. */
  readonly #seen = new Set<number>();

  constructor(pages: StoredPages) {
    this.#pages = pages;
    const head = pages.read(1);
    // The size of the pages stands in front of it. Where even that is damaged, this is most likely a store with sums.
    const hasSums = head[16] !== pageSize >> 8 || head[20] !== 0;
    this.#usable = pageSize - (hasSums ? sumSize : 0);
  }

  /** All rows that can be read of the table that begins with the page `root`. */
  *of(root: number): Generator<StoredRow> {
    if (root < 1 || this.#seen.has(root)) return;
    const page = this.#pages.read(root);
    const view = new DataView(page.buffer);
    const start = root === 1 ? 100 : 0;
    const kind = page[start]!;
    const isBranch = kind === keyBranch || kind === numberBranch;
    // Other pages hold the rest of a long row, and are read with that.
    if (!isBranch && kind !== keyLeaf && kind !== numberLeaf) return;
    this.#seen.add(root);

    const cells = start + (isBranch ? 12 : 8);
    const count = Math.min(view.getUint16(start + 3), (this.#usable - cells) >> 1);
    for (let cell = 0; cell < count; cell++) {
      const at = view.getUint16(cells + 2 * cell);
      if (at < cells || at + 4 > this.#usable) continue;
      if (isBranch) yield* this.of(view.getUint32(at));
      if (kind === numberBranch) continue;
      const row = this.#row(page, isBranch ? at + 4 : at, kind === numberLeaf);
      if (row) yield row;
    }
    if (isBranch) yield* this.of(view.getUint32(start + 8));
  }

  /** Rows of pages to which no way has led so far. What was deleted isn't among them: the store leaves nothing of it. */
  *unreached(): Generator<StoredRow> {
    for (let page = 2; this.#pages.has(page); page++) yield* this.of(page);
  }

  /** Rows in pages whose list of rows is damaged. Every place is tried, and counts when it has a whole row. */
  *strewn(): Generator<StoredRow> {
    for (let number = 2; this.#pages.has(number); number++) {
      if (this.#seen.has(number)) continue;
      const page = this.#pages.read(number);
      for (let at = 8; at < this.#usable; at++) {
        // Most of it was never used.
        if (page[at] === 0) continue;
        for (const hasNumber of [false, true]) {
          const row = this.#row(page, at, hasNumber, true);
          if (row) yield row;
        }
      }
    }
  }

  #row(page: Uint8Array, at: number, hasNumber: boolean, isWhole = false): StoredRow | undefined {
    const reader = new Reader(page, at);
    const size = reader.varint();
    const number = hasNumber ? reader.varint() : undefined;
    // Damaged bytes seem to go on in other pages at nearly every place. To follow them all would take minutes.
    if (isWhole && sizeByHead(page, reader.at) !== size) return undefined;
    const record = this.#record(page, reader.at, size, hasNumber);
    if (!record || (isWhole && record.length < size)) return undefined;
    const found = valuesIn(record);
    return found && { number, ...found };
  }

  /**
   * What doesn't fit into the page goes on in others, each of which names the next. Where one of them is lost, the
   * record ends there.
   */
  #record(page: Uint8Array, at: number, size: number, hasNumber: boolean): Uint8Array | undefined {
    const usable = this.#usable;
    const most = hasNumber ? usable - 35 : Math.floor(((usable - 12) * 64) / 255) - 23;
    const least = Math.floor(((usable - 12) * 32) / 255) - 23;
    const rest = least + ((size - least) % (usable - 4));
    const here = size <= most ? size : rest <= most ? rest : least;
    if (at + here > usable || size > 2 ** 30) return undefined;
    if (here === size) return page.subarray(at, at + size);

    const parts = [page.subarray(at, at + here)];
    let filled = here;
    for (let next = new DataView(page.buffer).getUint32(at + here); filled < size; ) {
      if (next < 1 || this.#seen.has(next) || !this.#pages.has(next)) break;
      const more = this.#pages.read(next);
      // Only pages of other rows begin with anything else.
      if (more[0] !== 0) break;
      this.#seen.add(next);
      const part = more.subarray(4, 4 + Math.min(size - filled, usable - 4));
      parts.push(part);
      filled += part.length;
      next = new DataView(more.buffer).getUint32(0);
    }
    const record = new Uint8Array(filled);
    let written = 0;
    for (const part of parts) {
      record.set(part, written);
      written += part.length;
    }
    return record;
  }
}

const decoder = new TextDecoder();

/** How many bytes a value of this kind takes; undefined for an unknown kind. */
const sizeOf = (kind: number): number | undefined =>
  kind >= 12 ? Math.floor((kind - 12) / 2) : [0, 1, 2, 3, 4, 6, 8, 8, 0, 0][kind];

/** How many bytes a record takes by its header; undefined when there is no valid one. */
function sizeByHead(page: Uint8Array, start: number): number | undefined {
  const head = new Reader(page, start);
  let size = head.varint();
  const end = start + size;
  if (end > page.length) return undefined;
  while (head.at < end) {
    const value = sizeOf(head.varint());
    if (value === undefined) return undefined;
    size += value;
  }
  return size;
}

/**
 * Undefined when it isn't a record. Texts and bytes may be cut off, and a damaged head ends the values: what is left of
 * them is still worth having.
 */
function valuesIn(record: Uint8Array): Pick<StoredRow, 'values' | 'isCut'> | undefined {
  const head = new Reader(record, 0);
  const headSize = head.varint();
  if (headSize > record.length) return undefined;
  const values: StoreValue[] = [];
  let at = headSize;
  while (head.at < headSize) {
    const kind = head.varint();
    const size = sizeOf(kind);
    const isWhole = size !== undefined && (size === 0 || at + size <= record.length);
    if (size === undefined || (!isWhole && kind < 12)) return { values, isCut: true };
    values.push(storedValue(kind, record.subarray(at, at + size)));
    at += size;
  }
  return { values, isCut: false };
}

function storedValue(kind: number, bytes: Uint8Array): StoreValue {
  if (kind >= 12) return kind % 2 ? decoder.decode(bytes) : bytes.slice();
  if (kind === 0) return null;
  if (kind >= 8) return kind - 8;
  if (kind === 7) return new DataView(bytes.buffer, bytes.byteOffset).getFloat64(0);
  let value = (bytes[0]! << 24) >> 24;
  for (const byte of bytes.subarray(1)) value = value * 256 + byte;
  return value;
}

class Reader {
  readonly #bytes: Uint8Array;
  at: number;

  constructor(bytes: Uint8Array, at: number) {
    this.#bytes = bytes;
    this.at = at;
  }

  /** Seven bits of each byte, as long as the eighth is set. All that is stored is below 2^53. */
  varint(): number {
    let value = 0;
    for (let count = 0; count < 8; count++) {
      const byte = this.#bytes[this.at++] ?? 0;
      value = value * 128 + (byte & 127);
      if (byte < 128) return value;
    }
    return value * 256 + (this.#bytes[this.at++] ?? 0);
  }
}
