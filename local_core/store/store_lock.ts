/**
 * How long a start waits for the lock: after a reload the former worker lives until its last call ends,
 * on a slow phone for seconds, and nobody should then read that the app is open elsewhere.
 */
const patience = 3000;

const lockName = (path: string) => `nuvex-store:${path}`;

/**
 * Takes the lock that makes this worker the store's only owner, and gives the function that lets it go.
 * Gives null when another tab keeps it. The lock is never stolen: its owner may still be writing.
 */
export async function takeStoreLock(path: string): Promise<(() => void) | null> {
  const giveUp = AbortSignal.timeout(patience);
  return new Promise((resolve, reject) => {
    navigator.locks
      .request(lockName(path), { signal: giveUp }, () => new Promise<void>((release) => resolve(release)))
      .catch((error) => (giveUp.aborted ? resolve(null) : reject(error)));
  });
}

/** For the page: resolves once no tab owns the store. The lock isn't kept; the core takes it on its start. */
export async function whenStoreIsFree(path: string): Promise<void> {
  await navigator.locks.request(lockName(path), () => {});
}
