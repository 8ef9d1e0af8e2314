import type { Sqlite3Static } from '@sqlite.org/sqlite-wasm';

export type Sqlite = Sqlite3Static;

let loading: Promise<Sqlite> | undefined;
let lastWriteMetFullDisk = false;

/**
 * The SQLite engine, loaded once. The browser reports a full disk only as a thrown `QuotaExceededError`,
 * which SQLite passes on as "disk I/O error"; so the engine's error log is watched for it.
 */
export function loadSqlite(): Promise<Sqlite> {
  const watched = globalThis as { sqlite3ApiConfig?: object };
  watched.sqlite3ApiConfig = {
    log: () => {},
    warn: () => {},
    debug: () => {},
    error: (...details: unknown[]) => {
      lastWriteMetFullDisk ||= details.some(
        (detail) => detail instanceof Error && detail.name === 'QuotaExceededError',
      );
    },
  };
  keepNodeFromCrashing();
  loading ??= import('./engine.ts').then(({ default: load }) => load());
  return loading;
}

/** Node 20 dies when a hot loop calls into WebAssembly and this optimisation sets in. Browsers are newer. */
function keepNodeFromCrashing(): void {
  const node = (globalThis as { process?: NodeJS.Process }).process;
  node?.getBuiltinModule?.('node:v8').setFlagsFromString('--no-turbo-inline-js-wasm-calls');
}

/** Whether a write met a full disk since the last call. */
export function takeFullDiskSign(): boolean {
  const sign = lastWriteMetFullDisk;
  lastWriteMetFullDisk = false;
  return sign;
}
