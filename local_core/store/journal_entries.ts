import { entryHeadSize, headSize, journalMark } from './journal.ts';
import type { Readable } from './open_store.ts';
import { pageSize } from './store_file.ts';

/** Where in the journal the newest form of each page stands. */
export type PlacesOfPages = ReadonlyMap<number, number>;

interface JournalEntries {
  /** As SQLite reads it: up to the first damaged entry, and no further than the last whole transaction. */
  readonly whole: PlacesOfPages;
  /** What was stored behind a damaged entry, which SQLite drops without a word. */
  readonly dropped: PlacesOfPages;
}

export function entriesIn(journal: Readable): JournalEntries {
  const whole = new Map<number, number>();
  const dropped = new Map<number, number>();
  const start = new Uint8Array(headSize + entryHeadSize);
  journal.read(start, 0);
  // An emptied journal loses its first entry first.
  if (start.subarray(headSize).every((byte) => byte === 0)) return { whole, dropped };
  const startView = new DataView(start.buffer);
  // Each entry has a sum of all that stands before it.
  let sum = checksum(start.subarray(0, 24), [0, 0]);
  let isUnbroken = startView.getUint32(0) === journalMark && isAt(startView, 24, sum);

  let transactionsBehind = 0;
  let unfinished: [page: number, at: number][] = [];
  const head = new Uint8Array(entryHeadSize);
  const view = new DataView(head.buffer);
  const page = new Uint8Array(pageSize);
  for (let at = headSize; journal.read(head, at) === entryHeadSize; at += entryHeadSize + pageSize) {
    // Behind the last one there may be entries of a former journal.
    const isOfThisJournal =
      view.getUint32(0) > 0 && isAt(view, 8, [startView.getUint32(16), startView.getUint32(20)]);
    const isSound =
      isOfThisJournal &&
      journal.read(page, at + entryHeadSize) === pageSize &&
      isAt(view, 16, checksum(page, checksum(head.subarray(0, 8), sum)));
    isUnbroken &&= isSound;
    // So the entry behind a damaged one can still be checked.
    sum = [view.getUint32(16), view.getUint32(20)];
    if (isSound) unfinished.push([view.getUint32(0), at + entryHeadSize]);
    // The last entry of a transaction says how long the store has become.
    if (!isOfThisJournal || view.getUint32(4) === 0) continue;
    if (!isUnbroken) transactionsBehind++;
    for (const [number, place] of unfinished) (isUnbroken ? whole : dropped).set(number, place);
    unfinished = [];
  }
  // The last transaction may not have been stored yet when the core ended. Those before it were.
  if (transactionsBehind < 2) dropped.clear();
  return { whole, dropped };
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
