import { answerOf, endOf } from '~/base/indexed_db.ts';
import { pictureDatabase } from './picture_database.ts';
import { largestPicture } from './picture_limits.ts';

interface KeptPicture {
  readonly content: Blob;
  readonly keptAt: number;
}

const longest = 30 * 24 * 60 * 60 * 1000;
const most = 200;

/** The copy of a picture from the web that is still good. */
export async function findKeptPicture(address: string): Promise<Blob | undefined> {
  const database = await pictureDatabase();
  const kept = await answerOf<KeptPicture | undefined>(
    database.transaction('kept').objectStore('kept').get(address),
  );
  return kept && kept.keptAt > Date.now() - longest ? kept.content : undefined;
}

/** Keeps a copy, so that the picture is there without a network, and lets go of the oldest ones. */
export async function keepPicture(address: string, content: Blob): Promise<void> {
  if (content.size > largestPicture) return;
  const database = await pictureDatabase();
  const saving = database.transaction('kept', 'readwrite');
  const copies = saving.objectStore('kept');
  copies.put({ content, keptAt: Date.now() } satisfies KeptPicture, address);
  const count = copies.count();
  count.onsuccess = () => {
    let tooMany = count.result - most;
    const oldestFirst = copies.index('keptAt').openCursor();
    oldestFirst.onsuccess = () => {
      const cursor = oldestFirst.result;
      const isOver = cursor && (tooMany-- > 0 || (cursor.value as KeptPicture).keptAt < Date.now() - longest);
      if (!isOver) return;
      cursor.delete();
      cursor.continue();
    };
  };
  await endOf(saving);
}
