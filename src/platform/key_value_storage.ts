import { ServiceKey } from '~/base/services.ts';
import { takeTurns } from '~/base/take_turns.ts';
import { devicePreferences, type Preferences } from './preferences.ts';

/**
 * The app's small local settings: texts by key, kept across restarts. One object serves the whole
 * run, so that its operations can follow one another: what is read holds every earlier write.
 */
export class KeyValueStorage {
  readonly #preferences: Preferences;
  readonly #inTurn = takeTurns();

  constructor(preferences: Preferences = devicePreferences()) {
    this.#preferences = preferences;
  }

  /** Undefined when nothing is stored under the key. */
  get(key: string): Promise<string | undefined> {
    return this.#inTurn(() => this.#preferences.get(key));
  }

  set(key: string, value: string): Promise<void> {
    return this.#inTurn(() => this.#preferences.set(key, value));
  }

  remove(key: string): Promise<void> {
    return this.#inTurn(() => this.#preferences.remove(key));
  }

  /** Removes all, or those whose key begins so. */
  clear(beginning?: string): Promise<void> {
    return this.#inTurn(() => this.#preferences.clear(beginning));
  }

  /** Makes a new value from the stored one; nothing else is written in between. */
  update(key: string, change: (value: string | undefined) => string): Promise<string> {
    return this.#inTurn(async () => {
      const value = change(await this.#preferences.get(key));
      await this.#preferences.set(key, value);
      return value;
    });
  }
}

export const keyValueStorageKey = new ServiceKey<KeyValueStorage>('KeyValueStorage', {
  make: () => new KeyValueStorage(),
});
