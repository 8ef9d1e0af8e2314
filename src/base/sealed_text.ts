// Texts that never lie readable on the device: the keys that people pay for, the session of their account.

const ivLength = 12;

export async function sealText(text: string, key: CryptoKey): Promise<Uint8Array<ArrayBuffer>> {
  const iv = crypto.getRandomValues(new Uint8Array(ivLength));
  const sealed = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, key, new TextEncoder().encode(text));
  const bytes = new Uint8Array(ivLength + sealed.byteLength);
  bytes.set(iv);
  bytes.set(new Uint8Array(sealed), ivLength);
  return bytes;
}

/** Throws when the text was sealed with another key, or has been changed. */
export async function openSealedText(bytes: Uint8Array, key: CryptoKey): Promise<string> {
  const iv = bytes.slice(0, ivLength);
  const text = await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, key, bytes.slice(ivLength));
  return new TextDecoder().decode(text);
}
