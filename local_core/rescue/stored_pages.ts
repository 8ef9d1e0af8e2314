import { entriesIn, type PlacesOfPages } from '../store/journal_entries.ts';
import type { Readable, StoredContents } from '../store/open_store.ts';
import { pageSize } from '../store/store_file.ts';

/** The pages of a store that SQLite may refuse to open: those of its file, or newer ones in its journal. */
export class StoredPages {
  readonly #file: Readable;
  readonly #journal: Readable;
  readonly #inJournal: PlacesOfPages;

  private constructor({ file, journal }: StoredContents, inJournal: PlacesOfPages) {
    this.#file = file;
    this.#journal = journal;
    this.#inJournal = inJournal;
  }

  /**
   * The newest form of each page. Where the journal is damaged, also the store's last whole state: its rows may
   * since have moved to a page that is lost.
   */
  static statesOf(contents: StoredContents): readonly [StoredPages, StoredPages?] {
    const { whole, dropped } = entriesIn(contents.journal);
    const last = new StoredPages(contents, whole);
    return dropped.size === 0 ? [last] : [new StoredPages(contents, new Map([...whole, ...dropped])), last];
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
