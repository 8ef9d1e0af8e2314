const letters = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_';

/** A new random id: 12 characters that need no escaping anywhere. Unique over all kinds of things. */
export function newId(): string {
  let id = '';
  for (const byte of crypto.getRandomValues(new Uint8Array(12))) id += letters[byte & 63];
  return id;
}
