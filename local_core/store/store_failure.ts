export type StoreFailure = 'full' | 'damaged' | 'broken';

/** SQLite's primary result codes for trouble with the file, as opposed to a mistake in a statement. */
const failures: Record<number, StoreFailure> = {
  7: 'broken', // out of memory
  8: 'broken', // read-only
  10: 'broken', // disk I/O error
  11: 'damaged', // malformed database
  13: 'full',
  14: 'broken', // can't open
  26: 'damaged', // not a database
};

/** What is wrong with the storage, or undefined when `error` has another cause. */
export function storeFailureOf(error: unknown): StoreFailure | undefined {
  const code = (error as { resultCode?: unknown } | null)?.resultCode;
  return typeof code === 'number' ? failures[code & 0xff] : undefined;
}
