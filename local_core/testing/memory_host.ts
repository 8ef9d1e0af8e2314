/*
 * Gives a core its store's place, a key and a log without touching a disk. A place outlives the
 * release of its ownership, so a later `own` of the same path finds what was stored.
 */
import type { Host, Ownership } from '../engine/host.ts';
import { MemoryPlace } from '../store/memory_place.ts';
import { loadSqlite } from '../store/sqlite.ts';

/** Keeps the stores in memory, by the path of their data folder. */
export class MemoryHost implements Host {
  readonly places = new Map<string, MemoryPlace>();
  readonly logLines: string[] = [];
  readonly #owned = new Set<string>();
  readonly #key = crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt']);

  async own(path: string): Promise<Ownership | null> {
    // No `await` separates the test from the entry, so of two calls at once just one gets the
    // path.
    if (this.#owned.has(path)) return null;
    this.#owned.add(path);
    const sqlite = await loadSqlite();
    let place = this.places.get(path);
    if (!place) this.places.set(path, (place = new MemoryPlace(sqlite)));
    return { sqlite, place, release: async () => void this.#owned.delete(path) };
  }

  readLogFiles = async (): Promise<readonly File[]> => [];

  secretKey(): Promise<CryptoKey> {
    return this.#key;
  }

  log(_level: number, text: string, fault?: unknown): void {
    if (fault) console.error(fault);
    this.logLines.push(text);
  }
}
