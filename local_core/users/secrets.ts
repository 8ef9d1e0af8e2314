import type { Host } from '../engine/host.ts';

const ivLength = 12;

/** Texts that never lie readable in the store: the keys that users pay for. */
export class Secrets {
  readonly #host: Host;

  constructor(host: Host) {
    this.#host = host;
  }

  /** The encrypted text; null for the empty one. */
  async seal(text: string): Promise<Uint8Array | null> {
    if (!text) return null;
    const iv = crypto.getRandomValues(new Uint8Array(ivLength));
    const key = await this.#host.secretKey();
    const sealed = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, key, new TextEncoder().encode(text));
    const bytes = new Uint8Array(ivLength + sealed.byteLength);
    bytes.set(iv);
    bytes.set(new Uint8Array(sealed), ivLength);
    return bytes;
  }

  /** The text again. Empty when the browser has lost its key, so that the user can enter it anew. */
  async open(bytes: Uint8Array | null): Promise<string> {
    if (!bytes) return '';
    try {
      const iv = bytes.slice(0, ivLength);
      const key = await this.#host.secretKey();
      const text = await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, key, bytes.slice(ivLength));
      return new TextDecoder().decode(text);
    } catch {
      this.#host.log(3, 'A stored secret could not be decrypted.');
      return '';
    }
  }
}
