import { isPackaged } from './packaged.ts';

/** The device's own place for small texts, which survive restarts. */
export interface Preferences {
  get(key: string): Promise<string | undefined>;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
  /** Removes those whose key begins so. */
  clear(beginning?: string): Promise<void>;
}

export const devicePreferences = (): Preferences => (isPackaged() ? phonePreferences : browserPreferences);

/** Other code may keep things in the same storage; only keys that begin so are the app's preferences. */
const prefix = 'preferences.';

const browserPreferences: Preferences = {
  get: async (key) => localStorage.getItem(prefix + key) ?? undefined,
  set: async (key, value) => localStorage.setItem(prefix + key, value),
  remove: async (key) => localStorage.removeItem(prefix + key),
  clear: async (beginning = '') => {
    for (const key of Object.keys(localStorage)) {
      if (key.startsWith(prefix + beginning)) localStorage.removeItem(key);
    }
  },
};

/** A phone may empty the storage of its web views when space runs short, but keeps this one. */
const phoneStore = async () => (await import('@capacitor/preferences')).Preferences;

const phonePreferences: Preferences = {
  get: async (key) => (await (await phoneStore()).get({ key })).value ?? undefined,
  set: async (key, value) => (await phoneStore()).set({ key, value }),
  remove: async (key) => (await phoneStore()).remove({ key }),
  clear: async (beginning = '') => {
    const store = await phoneStore();
    const { keys } = await store.keys();
    for (const key of keys) if (key.startsWith(beginning)) await store.remove({ key });
  },
};
