/**
 * Takes the lock that makes this worker the store's only owner, and gives the function that lets it go. Gives
 * null when another tab keeps it: at once, or when `until` ends the waiting. The lock is never stolen: its owner
 * may still be writing.
 */
export function takeStoreLock(path: string, until?: AbortSignal): Promise<(() => void) | null> {
  return new Promise((resolve, reject) => {
    navigator.locks
      .request(`nuvex-store:${path}`, until ? { signal: until } : { ifAvailable: true }, (lock) =>
        lock ? new Promise<void>((release) => resolve(release)) : resolve(null),
      )
      .catch((error) => (until?.aborted ? resolve(null) : reject(error)));
  });
}
