import { answerOf, endOf } from './indexed_db.ts';

const keyName = 'secrets';

/**
 * A key of this browser, made on first use. The browser's own database can keep it without anybody, this
 * code included, being able to read it.
 */
export function deviceKey(databaseName: string): () => Promise<CryptoKey> {
  let key: Promise<CryptoKey> | undefined;
  return () => {
    key ??= findOrMake(databaseName).catch((error) => {
      key = undefined;
      throw error;
    });
    return key;
  };
}

async function findOrMake(databaseName: string): Promise<CryptoKey> {
  const opening = indexedDB.open(databaseName, 1);
  opening.onupgradeneeded = () => opening.result.createObjectStore('keys');
  const database = await answerOf(opening);
  try {
    const find = () => database.transaction('keys').objectStore('keys').get(keyName);
    const known = (await answerOf(find())) as CryptoKey | undefined;
    if (known) return known;
    const made = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
      'encrypt',
      'decrypt',
    ]);
    const saving = database.transaction('keys', 'readwrite', { durability: 'strict' });
    saving.objectStore('keys').put(made, keyName);
    await endOf(saving);
    return made;
  } finally {
    database.close();
  }
}
