import type { StorePlace } from '../store/open_store.ts';
import type { Sqlite } from '../store/sqlite.ts';

/** What the core needs of the place it runs in: a browser's worker, or a test. */
export interface Host {
  /** Makes this core the only owner of the data folder; null when another one keeps it, for as long as `until` lasts. */
  own(path: string, until?: AbortSignal): Promise<Ownership | null>;
  /** The key under which secrets are stored. It can be used, but not read. */
  secretKey(): Promise<CryptoKey>;
  /** `fault` is for whoever is at work on the core: its message may quote what the user has written. */
  log(level: number, text: string, fault?: unknown): void;
  /** Oldest first. */
  readLogFiles(): Promise<readonly File[]>;
}

export interface Ownership {
  sqlite: Sqlite;
  place: StorePlace;
  /** Lets another core have the folder. The store must be closed. */
  release(): Promise<void>;
}
