import { answerOf } from '~/base/indexed_db.ts';

/** `own`: what people have added, by its name. `kept`: copies of pictures from the web, by their address. */
type PictureShelf = 'own' | 'kept';

let opening: Promise<IDBDatabase> | undefined;

/** Where the device keeps pictures: every browser takes them there, also from a page. */
export function pictureDatabase(): Promise<IDBDatabase> {
  opening ??= open().catch((error) => {
    opening = undefined;
    throw error;
  });
  return opening;
}

async function open(): Promise<IDBDatabase> {
  const request = indexedDB.open('pictures', 1);
  request.onupgradeneeded = () => {
    const shelf = (name: PictureShelf) => request.result.createObjectStore(name);
    shelf('own');
    shelf('kept').createIndex('keptAt', 'keptAt');
  };
  const database = await answerOf(request);
  const forget = () => {
    opening = undefined;
  };
  database.onclose = forget;
  // Another tab has a newer version of the app, and waits for this one to let go.
  database.onversionchange = () => {
    database.close();
    forget();
  };
  return database;
}
