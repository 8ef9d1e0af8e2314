const letters = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_';
export const idLength = 12;

/** Random bytes for the next ids. To draw them for each id alone takes several times as long. */
const pool = new Uint8Array(idLength * 256);
let used = pool.length;

/** A new random id: 12 characters that need no escaping anywhere. Unique over all kinds of things. */
export function newId(): string {
  if (used === pool.length) {
    crypto.getRandomValues(pool);
    used = 0;
  }
  let id = '';
  for (const end = used + idLength; used < end; used++) id += letters[pool[used]! & 63];
  return id;
}

/** Whether `newId` can have made it. */
export const isId = (text: string): boolean => /^[\w-]{12}$/.test(text);
