/*
 * Tests how long opening a pool file goes on trying, with a stub for the browser's file handle and
 * a faked clock, so that seconds of waiting pass at once.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { type FileAccess, PoolFile } from './file_pool.ts';

afterEach(() => vi.useRealTimers());

/**
 * Reading nothing leaves the head all zeros, which gives the empty name of a free file.
 */
const empty = { read: () => 0, getSize: () => 0 } as unknown as FileAccess;
/** A file whose opening fails so often, and then succeeds. */
const file = (name: string, failures: number) =>
  ({
    createSyncAccessHandle: async () => {
      if (failures-- > 0) throw new DOMException('', name);
      return empty;
    },
  }) as unknown as FileSystemFileHandle;

it('opens a file that a tab still holds which has just ended, and waits for no other failure', async () => {
  vi.useFakeTimers();
  // Three failures with pauses of 50 ms mean success after 150 ms, within the 200 that pass.
  const opened = PoolFile.open(file('NoModificationAllowedError', 3));
  await vi.advanceTimersByTimeAsync(200);
  expect((await opened).name).toBe('');

  // A thousand failures would take 50 s, but waiting ends after 10. The expectation is attached
  // before the clock moves, so the rejection never goes unhandled.
  const held = expect(PoolFile.open(file('NoModificationAllowedError', 1000))).rejects.toThrow(DOMException);
  await vi.advanceTimersByTimeAsync(20_000);
  await held;
  // A second try would succeed, so the rejection shows that there was none.
  await expect(PoolFile.open(file('NotFoundError', 1))).rejects.toThrow(DOMException);
});
