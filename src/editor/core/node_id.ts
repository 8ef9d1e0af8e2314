const alphabet = '0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz_-';

/** A random id that is safe in an address. It needs to be unique within its document only. */
export function generateNodeId(length = 6): string {
  let id = '';
  while (id.length < length) id += alphabet[Math.floor(Math.random() * alphabet.length)];
  return id;
}
