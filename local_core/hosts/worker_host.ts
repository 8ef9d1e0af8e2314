import { deviceKey } from '~/base/device_key.ts';
import type { Host, Ownership } from '../engine/host.ts';
import { PoolPlace } from '../store/pool_place.ts';
import { loadSqlite } from '../store/sqlite.ts';
import { takeStoreLock } from '../store/store_lock.ts';
import { readLogFiles, writeLogLine } from './log_files.ts';

/** The browser's worker: the store lies in the browser's private file system. */
export const workerHost: Host = {
  async own(path, until) {
    // Loading the engine takes longest, so the lock is waited for meanwhile.
    const loading = loadSqlite();
    const unlock = await takeStoreLock(path, until);
    if (!unlock) return null;
    try {
      const sqlite = await loading;
      const place = await PoolPlace.at(sqlite, path);
      const release = async () => {
        await place.release();
        unlock();
      };
      return { sqlite, place, release } satisfies Ownership;
    } catch (error) {
      unlock();
      throw error;
    }
  },

  secretKey: deviceKey('core-keys'),

  log(level, text) {
    if (level >= 4) console.error(text);
    else if (level === 3) console.warn(text);
    writeLogLine(level, text);
  },

  readLogFiles,
};
