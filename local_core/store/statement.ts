import type { Database, PreparedStatement } from '@sqlite.org/sqlite-wasm';
import type { Sqlite } from './sqlite.ts';

export type StoreValue = string | number | null | Uint8Array;
/** What may be bound to a `?`: a truth value is stored as 0 or 1, `undefined` as null. */
export type Bindable = StoreValue | boolean | undefined;

/** The engine's own functions. They are called some hundred thousand times where a large table opens. */
interface Engine {
  sqlite3_bind_null(statement: number, place: number): number;
  sqlite3_bind_double(statement: number, place: number, value: number): number;
  sqlite3_bind_int(statement: number, place: number, value: number): number;
  sqlite3_bind_text(statement: number, place: number, from: number, size: number, release: number): number;
  sqlite3_bind_blob(statement: number, place: number, from: number, size: number, release: number): number;
  sqlite3_step(statement: number): number;
  sqlite3_reset(statement: number): number;
  sqlite3_column_type(statement: number, column: number): number;
  sqlite3_column_double(statement: number, column: number): number;
  sqlite3_column_text(statement: number, column: number): number;
  sqlite3_column_blob(statement: number, column: number): number;
  sqlite3_column_bytes(statement: number, column: number): number;
}

const hasRow = 100;
const isDone = 101;
/** SQLite then copies what it is given. */
const copied = -1;

const decoder = new TextDecoder();
const encoder = new TextEncoder();

/** Where bound texts and bytes lie until SQLite has copied them. It grows with the longest. */
let buffer = { at: 0, size: 0 };
const largestKept = 2 ** 20;

/** A compiled statement, ready to run again and again. */
export class Statement {
  readonly columns: string[];
  readonly #sqlite: Sqlite;
  readonly #engine: Engine;
  readonly #database: Database;
  readonly #prepared: PreparedStatement;
  readonly #pointer: number;

  constructor(sqlite: Sqlite, database: Database, sql: string) {
    this.#sqlite = sqlite;
    this.#engine = sqlite.wasm.exports as unknown as Engine;
    this.#database = database;
    this.#prepared = database.prepare(sql);
    this.#pointer = this.#prepared.pointer as number;
    this.columns = this.#prepared.columnCount > 0 ? this.#prepared.getColumnNames([]) : [];
  }

  /** Runs it, and calls `take` with each row's cells. */
  run(values: readonly Bindable[], take: (cells: StoreValue[]) => void): void {
    if (values.length !== this.#prepared.parameterCount) {
      throw new Error(`The statement needs ${this.#prepared.parameterCount} values, not ${values.length}.`);
    }
    try {
      for (let i = 0; i < values.length; i++) this.#bind(i + 1, values[i]);
      let code: number;
      while ((code = this.#engine.sqlite3_step(this.#pointer)) === hasRow) take(this.#cells());
      if (code !== isDone) this.#database.checkRc(code);
    } finally {
      this.#engine.sqlite3_reset(this.#pointer);
    }
  }

  finalize(): void {
    this.#prepared.finalize();
  }

  #cells(): StoreValue[] {
    const cells = new Array<StoreValue>(this.columns.length);
    for (let column = 0; column < cells.length; column++) cells[column] = this.#cell(column);
    return cells;
  }

  #cell(column: number): StoreValue {
    const engine = this.#engine;
    const statement = this.#pointer;
    switch (engine.sqlite3_column_type(statement, column)) {
      case 1: // integer: exact below 2^53, and larger ones are never stored
      case 2:
        return engine.sqlite3_column_double(statement, column);
      case 3: {
        const from = engine.sqlite3_column_text(statement, column);
        return decoder.decode(this.#memory(from, engine.sqlite3_column_bytes(statement, column)));
      }
      case 4: {
        const from = engine.sqlite3_column_blob(statement, column);
        return this.#memory(from, engine.sqlite3_column_bytes(statement, column)).slice();
      }
      default:
        return null;
    }
  }

  #bind(place: number, value: Bindable): void {
    const engine = this.#engine;
    const statement = this.#pointer;
    let code: number;
    if (value === null || value === undefined) code = engine.sqlite3_bind_null(statement, place);
    else if (typeof value === 'string') {
      // No character takes more than three bytes for each of its units.
      const from = this.#reserve(value.length * 3);
      const { written } = encoder.encodeInto(value, this.#memory(from, buffer.size));
      code = engine.sqlite3_bind_text(statement, place, from, written, copied);
    } else if (value instanceof Uint8Array) {
      const from = this.#reserve(value.length);
      this.#memory(from, value.length).set(value);
      code = engine.sqlite3_bind_blob(statement, place, from, value.length, copied);
    } else if ((+value | 0) === +value) code = engine.sqlite3_bind_int(statement, place, +value);
    // Columns of integers take a larger whole number as an integer, too.
    else code = engine.sqlite3_bind_double(statement, place, +value);
    if (code) this.#database.checkRc(code);
  }

  #memory(from: number, size: number): Uint8Array {
    return this.#sqlite.wasm.heap8u().subarray(from, from + size);
  }

  #reserve(size: number): number {
    const isWasteful = buffer.size > largestKept && size < largestKept;
    if (buffer.size <= size || isWasteful) {
      const { wasm } = this.#sqlite;
      if (buffer.at) wasm.dealloc(buffer.at);
      buffer = { at: 0, size: 0 };
      const grown = Math.max(size + 1, 4096);
      buffer = { at: wasm.alloc(grown) as number, size: grown };
    }
    return buffer.at;
  }
}
