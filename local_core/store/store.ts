import type { Database } from '@sqlite.org/sqlite-wasm';
import type { Room } from './room.ts';
import type { Sqlite } from './sqlite.ts';
import { type Bindable, Statement, type StoreValue } from './statement.ts';
import { storeFailureOf } from './store_failure.ts';

export type { Bindable, StoreValue };

type StoreRow = Record<string, StoreValue>;

interface TransactionState {
  sqlite3_txn_state(database: number, schema: number): number;
}

/** An open SQLite database: plain SQL with `?` for values. Each text is compiled once and kept. */
export class Store {
  readonly #sqlite: Sqlite;
  readonly #database: Database;
  readonly #statements = new Map<string, Statement>();
  /** Is there from the opening on. */
  room!: Room;

  constructor(sqlite: Sqlite, database: Database) {
    this.#sqlite = sqlite;
    this.#database = database;
  }

  /** Runs one statement and gives the number of rows it changed. */
  run(sql: string, ...values: Bindable[]): number {
    this.#statement(sql).run(values, () => {});
    return this.#sqlite.capi.sqlite3_changes(this.#database.pointer!);
  }

  /** All rows, as objects named after the columns. */
  rows<Row extends object = StoreRow>(sql: string, ...values: Bindable[]): Row[] {
    const rows: Row[] = [];
    const statement = this.#statement(sql);
    const { columns } = statement;
    statement.run(values, (cells) => {
      const row: StoreRow = {};
      for (let i = 0; i < columns.length; i++) row[columns[i]!] = cells[i]!;
      rows.push(row as Row);
    });
    return rows;
  }

  /** The first row, or undefined when there is none. */
  row<Row extends object = StoreRow>(sql: string, ...values: Bindable[]): Row | undefined {
    return this.rows<Row>(sql, ...values)[0];
  }

  /** The first column of every row. */
  column<Value extends StoreValue = string>(sql: string, ...values: Bindable[]): Value[] {
    const column: Value[] = [];
    this.#statement(sql).run(values, (cells) => column.push(cells[0] as Value));
    return column;
  }

  /** The first column of the first row, or undefined when there is no row. */
  value<Value extends StoreValue = string>(sql: string, ...values: Bindable[]): Value | undefined {
    return this.column<Value>(sql, ...values)[0];
  }

  /** Runs several statements without values, such as a schema. */
  script(sql: string): void {
    this.#database.exec(sql);
  }

  /** Runs `work` in a transaction: all of it is stored, or, when it throws, nothing. */
  transaction<Result>(work: () => Result): Result {
    this.run('BEGIN');
    try {
      const result = work();
      this.run('COMMIT');
      return result;
    } catch (error) {
      // After some failures of the disk SQLite has already rolled back by itself.
      if (this.isInTransaction) this.run('ROLLBACK');
      throw error;
    }
  }

  /** Like `transaction`, within one: when `work` throws, only its own changes are taken back. */
  step<Result>(work: () => Result): Result {
    this.run('SAVEPOINT step');
    try {
      const result = work();
      this.run('RELEASE step');
      return result;
    } catch (error) {
      if (this.isInTransaction) {
        this.run('ROLLBACK TO step');
        this.run('RELEASE step');
      }
      throw error;
    }
  }

  /** Whether the transaction has changed anything. */
  get hasChanges(): boolean {
    // The engine's own function: this comes with every request.
    const { sqlite3_txn_state: stateOf } = this.#sqlite.wasm.exports as unknown as TransactionState;
    return stateOf(this.#database.pointer as number, 0) === this.#sqlite.capi.SQLITE_TXN_WRITE;
  }

  get isInTransaction(): boolean {
    return this.#sqlite.capi.sqlite3_get_autocommit(this.#database.pointer!) === 0;
  }

  /** Whether closing leaves the journal's contents where they are. */
  keepJournal(isKept: boolean): void {
    const { capi } = this.#sqlite;
    capi.sqlite3_db_config(this.#database, capi.SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, isKept ? 1 : 0, 0);
  }

  /** Whether the tables' own rules run along with each change. */
  keepTriggers(isKept: boolean): void {
    const { capi } = this.#sqlite;
    capi.sqlite3_db_config(this.#database, capi.SQLITE_DBCONFIG_ENABLE_TRIGGER, isKept ? 1 : 0, 0);
  }

  /** Moves the journal's contents into the store's file, and leaves nothing to read in it. */
  wipeJournal(): void {
    this.script('PRAGMA wal_checkpoint(truncate)');
  }

  get pageCount(): number {
    return this.value<number>('PRAGMA page_count')!;
  }

  /** The names of all tables, that of the list itself among them. */
  get tables(): string[] {
    return ['sqlite_schema', ...this.column("SELECT name FROM sqlite_schema WHERE type = 'table'")];
  }

  /** The number of the table's first page. */
  rootOf(table: string): number | undefined {
    return this.value<number>('SELECT rootpage FROM sqlite_schema WHERE name = ?', table);
  }

  /** Whether a table and its indexes are whole; undefined when that isn't known after so many milliseconds. */
  isWhole(table: string, longest: number): boolean | undefined {
    const { capi } = this.#sqlite;
    const end = performance.now() + longest;
    const isLate = () => (performance.now() > end ? 1 : 0);
    capi.sqlite3_progress_handler(this.#database, 10_000, isLate, 0);
    try {
      const found = this.#database.selectValues(`PRAGMA integrity_check("${table}")`);
      return found.length === 1 && found[0] === 'ok';
    } catch (error) {
      if ((error as { resultCode?: number }).resultCode === capi.SQLITE_INTERRUPT) return undefined;
      if (storeFailureOf(error) === 'damaged') return false;
      throw error;
    } finally {
      capi.sqlite3_progress_handler(this.#database, 0, 0, 0);
    }
  }

  /** The database file as it stands, for a copy in memory. */
  bytes(): Uint8Array {
    return this.#sqlite.capi.sqlite3_js_db_export(this.#database);
  }

  close(): void {
    for (const statement of this.#statements.values()) statement.finalize();
    this.#statements.clear();
    this.#database.close();
  }

  #statement(sql: string): Statement {
    let statement = this.#statements.get(sql);
    if (!statement) {
      statement = new Statement(this.#sqlite, this.#database, sql);
      this.#statements.set(sql, statement);
    }
    return statement;
  }
}
