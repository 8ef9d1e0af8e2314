// The browser's own database tells by events what has happened: here they are promises.

export const answerOf = <Value>(request: IDBRequest<Value>): Promise<Value> =>
  new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });

/** Fulfilled when all of it is stored, not merely accepted. */
export const endOf = (transaction: IDBTransaction): Promise<void> =>
  new Promise((resolve, reject) => {
    transaction.oncomplete = () => resolve();
    transaction.onabort = () => reject(transaction.error);
  });

/**
 * A database of the browser, opened when it is first needed and kept open. `makeShelves` is called when it is new.
 */
export function databaseNamed(
  name: string,
  makeShelves: (database: IDBDatabase) => void,
): () => Promise<IDBDatabase> {
  let opening: Promise<IDBDatabase> | undefined;
  const forget = () => {
    opening = undefined;
  };
  const open = async () => {
    const request = indexedDB.open(name, 1);
    request.onupgradeneeded = () => makeShelves(request.result);
    const database = await answerOf(request);
    database.onclose = forget;
    // Another tab has a newer version of the app, and waits for this one to let go.
    database.onversionchange = () => {
      database.close();
      forget();
    };
    return database;
  };
  return () => {
    opening ??= open().catch((error) => {
      forget();
      throw error;
    });
    return opening;
  };
}
