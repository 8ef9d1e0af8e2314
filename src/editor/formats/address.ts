import { toOpenableAddress } from '~/platform/links.ts';

const known = /^(https?|mailto|tel):/i;

/** Where a link from outside leads: to web pages, e-mail and phone numbers. Null for all else. */
export const addressFromOutside = (text: string): string | null => {
  const address = text.trim();
  return known.test(address) && URL.canParse(address) ? address : null;
};

/** A stored link as other programs need it, complete. Null for one that this app wouldn't open itself. */
export const addressForOutside = (stored: unknown): string | null =>
  typeof stored === 'string' ? (addressFromOutside(stored) ?? toOpenableAddress(stored) ?? null) : null;

/** Whether only the program that it comes from can open it. */
export const isOwnFile = (address: string): boolean => /^(file|cid|webkit-fake-url):/i.test(address);

/** Stands for a picture that couldn't be copied along. It never loads, so the block shows that it is missing. */
export const lostPicture = 'about:invalid';

const openings: { readonly [closing: string]: string } = { ')': '(', ']': '[', '}': '{' };

/** An address found in a text. Signs behind it belong to the sentence, and so does a bracket that wasn't opened in it. */
export function withoutSentence(found: string): string {
  /** How many more brackets are closed than opened, of each kind. */
  const unopened = new Map(
    Object.entries(openings).map(([closing, opening]) => [
      closing,
      found.split(closing).length - found.split(opening).length,
    ]),
  );
  let end = found.length;
  for (; end > 0; end--) {
    const sign = found[end - 1]!;
    const left = unopened.get(sign) ?? 0;
    if (left > 0) unopened.set(sign, left - 1);
    else if (!/['.,:;!?]/.test(sign)) break;
  }
  return found.slice(0, end);
}
