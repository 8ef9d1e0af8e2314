import { entryHeadSize, headSize, journalMark } from '../store/journal.ts';
import type { Readable, StoredContents } from '../store/open_store.ts';
import { pageSize } from '../store/store_file.ts';

/** The pages of a store that SQLite may refuse to open: those of its file, or newer ones in its journal. */
export class StoredPages {
  readonly #file: Readable;
  readonly #journal: Readable;
  /** Where in the journal a page stands. */
  readonly #inJournal: Map<number, number>;

  constructor({ file, journal }: StoredContents) {
    this.#file = file;
    this.#journal = journal;
    this.#inJournal = findInJournal(journal);
  }

  has(number: number): boolean {
    return this.#inJournal.has(number) || this.#file.read(new Uint8Array(1), (number - 1) * pageSize) > 0;
  }

  /** Pages count from 1. What is missing at the end of the file is zeros. */
  read(number: number): Uint8Array {
    const page = new Uint8Array(pageSize);
    const at = this.#inJournal.get(number);
    if (at === undefined) this.#file.read(page, (number - 1) * pageSize);
    else this.#journal.read(page, at);
    return page;
  }
}

/** As SQLite reads it: up to the first entry with a wrong checksum, and no further than the last whole transaction. */
function findInJournal(journal: Readable): Map<number, number> {
  const found = new Map<number, number>();
  const head = new Uint8Array(headSize);
  if (journal.read(head, 0) < headSize) return found;
  const headView = new DataView(head.buffer);
  let sum = checksum(head.subarray(0, 24), [0, 0]);
  if (headView.getUint32(0) !== journalMark || !isAt(headView, 24, sum)) return found;

  let unfinished: [page: number, at: number][] = [];
  const entry = new Uint8Array(entryHeadSize + pageSize);
  const view = new DataView(entry.buffer);
  for (let at = headSize; journal.read(entry, at) === entry.length; at += entry.length) {
    sum = checksum(entry.subarray(entryHeadSize), checksum(entry.subarray(0, 8), sum));
    const isOfThisJournal = isAt(view, 8, [headView.getUint32(16), headView.getUint32(20)]);
    if (!isOfThisJournal || !isAt(view, 16, sum) || view.getUint32(0) === 0) break;
    unfinished.push([view.getUint32(0), at + entryHeadSize]);
    // The last entry of a transaction says how long the store has become.
    if (view.getUint32(4) === 0) continue;
    for (const [page, place] of unfinished) found.set(page, place);
    unfinished = [];
  }
  return found;
}

type Checksum = readonly [number, number];

const isAt = (view: DataView, at: number, [first, second]: Checksum) =>
  view.getUint32(at) === first && view.getUint32(at + 4) === second;

function checksum(bytes: Uint8Array, [first, second]: Checksum): Checksum {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.length);
  let [a, b] = [first, second];
  for (let at = 0; at < bytes.length; at += 8) {
    a = (a + view.getUint32(at, true) + b) >>> 0;
    b = (b + view.getUint32(at + 4, true) + a) >>> 0;
  }
  return [a, b];
}
