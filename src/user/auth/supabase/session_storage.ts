import { describeError } from '~/base/describe_error.ts';
import { deviceKey } from '~/base/device_key.ts';
import { answerOf, endOf } from '~/base/indexed_db.ts';
import { openSealedText, sealText } from '~/base/sealed_text.ts';
import { logError } from '~/bridge/log.ts';

const databaseName = 'supabase_auth';
const boxName = 'velquist_supabase_authentication';
/** The name under which the session lies. The proof of a sign-in that is under way lies beside it. */
export const sessionName = 'SUPABASE_PERSIST_SESSION_KEY';

const key = deviceKey('account-keys');

/**
 * Keeps the session between runs, encrypted with a key that can't leave this browser. A box that can't be read
 * counts as signed out: a new one takes its place, and the app goes on.
 */
export const supabaseSessionStorage = {
  async getItem(name: string): Promise<string | null> {
    try {
      const sealed = await inBox('readonly', (box) => answerOf<Uint8Array | undefined>(box.get(name)));
      return sealed ? await openSealedText(sealed, await key()) : null;
    } catch (error) {
      await renewBox(error);
      return null;
    }
  },

  async setItem(name: string, text: string): Promise<void> {
    const sealed = await sealText(text, await key());
    const store = () => inBox('readwrite', (box) => answerOf(box.put(sealed, name)));
    await store().catch(async (error) => {
      await renewBox(error);
      await store();
    });
  },

  async removeItem(name: string): Promise<void> {
    await inBox('readwrite', (box) => answerOf(box.delete(name))).catch(renewBox);
  },
};

async function inBox<Answer>(
  mode: IDBTransactionMode,
  work: (box: IDBObjectStore) => Promise<Answer>,
): Promise<Answer> {
  const opening = indexedDB.open(databaseName, 1);
  opening.onupgradeneeded = () => opening.result.createObjectStore(boxName);
  const database = await answerOf(opening);
  try {
    const transaction = database.transaction(boxName, mode);
    const [answer] = await Promise.all([work(transaction.objectStore(boxName)), endOf(transaction)]);
    return answer;
  } finally {
    database.close();
  }
}

async function renewBox(reason: unknown): Promise<void> {
  logError(`The stored session can't be read: ${describeError(reason)}`);
  await answerOf(indexedDB.deleteDatabase(databaseName)).catch(logError);
}
