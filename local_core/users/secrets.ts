import { openSealedText, sealText } from '~/base/sealed_text.ts';
import type { Host } from '../engine/host.ts';

/** Texts that never lie readable in the store: the keys that users pay for. */
export class Secrets {
  readonly #host: Host;

  constructor(host: Host) {
    this.#host = host;
  }

  /** The encrypted text; null for the empty one. */
  async seal(text: string): Promise<Uint8Array | null> {
    return text ? sealText(text, await this.#host.secretKey()) : null;
  }

  /** The text again. Empty when the browser has lost its key, so that the user can enter it anew. */
  async open(bytes: Uint8Array | null): Promise<string> {
    if (!bytes) return '';
    try {
      return await openSealedText(bytes, await this.#host.secretKey());
    } catch {
      this.#host.log(3, 'A stored secret could not be decrypted.');
      return '';
    }
  }
}
