import { answerOf, endOf } from '~/base/indexed_db.ts';
import { pictureDatabase } from './picture_database.ts';

/** The kinds of picture that the app keeps, as their names end. */
export type PictureKind = 'png' | 'jpg' | 'gif' | 'webp';

const storedName = /^images\/[\da-f-]{36}\.(png|jpg|gif|webp)$/;

/** Whether a text from a document names a picture of this store. No text can name a file of the device. */
export const isStoredPicture = (text: string): boolean => storedName.test(text);

/**
 * Keeps a picture for good and answers with the name under which documents have it. Fails when there's no
 * room. None is ever removed by itself: an undo, the trash or a copy of the page may still need it.
 */
export async function storePicture(content: Blob, kind: PictureKind): Promise<string> {
  const name = `images/${crypto.randomUUID()}.${kind}`;
  const database = await pictureDatabase();
  // A document may name it as soon as this has ended: by then it must outlive even the phone's battery.
  const saving = database.transaction('own', 'readwrite', { durability: 'strict' });
  saving.objectStore('own').add(content, name);
  await endOf(saving);
  return name;
}

/** Undefined when this device doesn't have it. */
export async function readStoredPicture(name: string): Promise<Blob | undefined> {
  const database = await pictureDatabase();
  return answerOf<Blob | undefined>(database.transaction('own').objectStore('own').get(name));
}
