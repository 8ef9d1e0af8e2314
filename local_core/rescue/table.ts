import { idLength } from '../engine/ids.ts';
import type { Store, StoreValue } from '../store/store.ts';
import type { StoredRow } from './stored_rows.ts';

interface Column {
  name: string;
  type: string;
  notnull: 0 | 1;
  /** Its place in the primary key, from 1. */
  pk: number;
}

/** A table that takes rows as they lie in a store's file. */
export class Table {
  readonly name: string;
  readonly #store: Store;
  /** In the order of the file, which has the key in front in tables that are ordered by it. */
  readonly #columns: Column[];
  /** The column that is the row's number, and has no other place in the file; -1 in tables ordered by a key. */
  readonly #numbered: number;
  readonly #insert: string;

  constructor(store: Store, name: string) {
    this.name = name;
    this.#store = store;
    const columns = store.rows<Column>(`PRAGMA table_info(${name})`);
    const isByKey = store.value<number>('SELECT wr FROM pragma_table_list WHERE name = ?', name) === 1;
    const key = columns.filter(({ pk }) => pk > 0).sort((a, b) => a.pk - b.pk);
    this.#columns = isByKey ? [...key, ...columns.filter(({ pk }) => pk === 0)] : columns;
    this.#numbered = isByKey ? -1 : columns.indexOf(key[0]!);
    const names = this.#columns.map((column) => column.name);
    this.#insert = `INSERT OR IGNORE INTO ${name} (${names}) VALUES (${names.map(() => '?')})`;
  }

  /** Whether it may be a row of this table. */
  fits({ number, values, isCut }: StoredRow): boolean {
    if (isCut) return false;
    if ((number === undefined) !== this.#numbered < 0 || values.length !== this.#columns.length) return false;
    return this.#columns.every((column, i) => i === this.#numbered || isFor(column, values[i]!));
  }

  /**
   * A row of this table with a damaged head: it keeps all values in front of the first one that is no longer what it was,
   * and the others are empty. Undefined when its key is among those.
   */
  completed({ number, values }: StoredRow): StoredRow | undefined {
    const isSound = (column: Column, i: number) => i < values.length && isFor(column, values[i]!);
    const lost = this.#columns.findIndex((column, i) => i !== this.#numbered && !isSound(column, i));
    const whole = lost < 0 ? this.#columns.length : lost;
    if (this.#columns.slice(whole).some(({ pk }) => pk > 0)) return undefined;
    // Bytes that are nothing but noise seem to begin with such keys at many places.
    if (`${values[0]}`.length < idLength) return undefined;
    const completed = this.#columns.map((column, i) => (i < whole ? values[i]! : emptyFor(column)));
    return { number, values: completed, isCut: false };
  }

  add({ number, values }: StoredRow): void {
    const sound = values.map((value, i) => {
      if (i === this.#numbered) return number;
      // Nothing could be placed behind an infinite or huge number.
      return this.#columns[i]!.type === 'REAL' && !(Math.abs(value as number) < 2 ** 50) ? 0 : value;
    });
    this.#store.run(this.#insert, ...sound);
  }
}

function isFor({ type, notnull, pk }: Column, value: StoreValue): boolean {
  if (value === null) return !notnull && !pk;
  if (type === 'TEXT') return typeof value === 'string' && !(pk && isNoise(value));
  if (type === 'BLOB') return value instanceof Uint8Array;
  return typeof value === 'number' && (type === 'REAL' || Number.isInteger(value));
}

function emptyFor({ type, notnull }: Column): StoreValue {
  if (!notnull) return null;
  if (type === 'BLOB') return new Uint8Array();
  return type === 'TEXT' ? '' : 0;
}

/** Whether a key is damaged bytes. With only a few wrong letters, its row may still hold somebody's words. */
const isNoise = (key: string): boolean => (key.match(/[\p{Cc}\uFFFD]/gu)?.length ?? 0) * 4 > key.length;
