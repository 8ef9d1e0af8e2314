import type { Sqlite3Static } from '@sqlite.org/sqlite-wasm';

export type Sqlite = Sqlite3Static;

let loading: Promise<Sqlite> | undefined;

/** The SQLite engine, loaded once. */
export function loadSqlite(): Promise<Sqlite> {
  const silent = () => {};
  const configured = globalThis as { sqlite3ApiConfig?: object };
  configured.sqlite3ApiConfig = { log: silent, warn: silent, debug: silent, error: silent };
  keepNodeFromCrashing();
  loading ??= import('./engine.ts').then(({ default: load }) => load());
  return loading;
}

/** Node 20 dies when a hot loop calls into WebAssembly and this optimisation sets in. Browsers are newer. */
function keepNodeFromCrashing(): void {
  const node = (globalThis as { process?: NodeJS.Process }).process;
  node?.getBuiltinModule?.('node:v8').setFlagsFromString('--no-turbo-inline-js-wasm-calls');
}
