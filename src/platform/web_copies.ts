/*
 * Keeps content in an IndexedDB store under its address, together with the time of keeping.
 * Reading passes over copies that are too old but leaves them there; each write removes them,
 * along with the oldest beyond the limit, in its own transaction. Clearing also notes the time, so
 * that answers asked for earlier are turned away.
 */
import { answerOf, endOf } from '~/base/indexed_db.ts';
import { longestAddress } from './links.ts';

interface Copy<Content> {
  readonly content: Content;
  readonly keptAt: number;
}

const longest = 30 * 24 * 60 * 60 * 1000;

/**
 * Creating a store works only while the database is being upgraded. The index lists copies by age,
 * which the trimming in `keep` relies on.
 */
export const makeShelfOfCopies = (database: IDBDatabase, shelf: string) =>
  database.createObjectStore(shelf).createIndex('keptAt', 'keptAt');

/**
 * Copies of what other sites have let the app read, so that it is there without a network. The newest are kept, for a
 * month.
 */
export class WebCopies<Content> {
  readonly #database: () => Promise<IDBDatabase>;
  readonly #shelf: string;
  readonly #most: number;
  #clearedAt = 0;

  constructor(database: () => Promise<IDBDatabase>, shelf: string, most: number) {
    this.#database = database;
    this.#shelf = shelf;
    this.#most = most;
  }

  async find(address: string): Promise<Content | undefined> {
    const copies = (await this.#database()).transaction(this.#shelf).objectStore(this.#shelf);
    const copy = await answerOf<Copy<Content> | undefined>(copies.get(address));
    return copy && copy.keptAt > Date.now() - longest ? copy.content : undefined;
  }

  /** `askedAt` is when the other site was asked: what comes after a log-out is nobody's any more. */
  async keep(address: string, content: Content, askedAt = Date.now()): Promise<void> {
    if (address.length > longestAddress || askedAt < this.#clearedAt) return;
    await this.#change((copies) => {
      copies.put({ content, keptAt: Date.now() } satisfies Copy<Content>, address);
      const count = copies.count();
      count.onsuccess = () => {
        // The count includes the copy just put. With 202 copies and a limit of 200 the two oldest
        // go; from the third on only age decides, and the first one young enough ends the walk.
        let tooMany = count.result - this.#most;
        const oldestFirst = copies.index('keptAt').openCursor();
        oldestFirst.onsuccess = () => {
          const cursor = oldestFirst.result;
          const isOver =
            cursor && (tooMany-- > 0 || (cursor.value as Copy<Content>).keptAt < Date.now() - longest);
          if (!isOver) return;
          cursor.delete();
          cursor.continue();
        };
      };
    });
  }

  clear(): Promise<void> {
    // Set before anything is awaited: an answer asked for at 1000 that arrives after a clearing at
    // 2000 is dropped.
    this.#clearedAt = Date.now();
    return this.#change((copies) => copies.clear());
  }

  /**
   * `change` must make its first request before it returns, as a transaction without open requests
   * ends by itself.
   */
  async #change(change: (copies: IDBObjectStore) => void): Promise<void> {
    const saving = (await this.#database()).transaction(this.#shelf, 'readwrite');
    change(saving.objectStore(this.#shelf));
    await endOf(saving);
  }
}
