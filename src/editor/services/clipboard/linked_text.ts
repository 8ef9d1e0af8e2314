import { Delta } from '~/editor/core/delta.ts';

const address = /https?:\/\/[^\s<>"]+/gi;

/** The text with a link on each address in it, and on nothing else. */
export function linkedText(text: string): Delta {
  const linked = new Delta();
  const only = onlyAddressIn(text);
  let end = 0;
  for (const { 0: found, index } of text.matchAll(address)) {
    const href = only ?? withoutSentence(found);
    if (!URL.canParse(href)) continue;
    linked.insert(text.slice(end, index)).insert(href, { href });
    end = index + href.length;
  }
  return linked.insert(text.slice(end));
}

/** The address, when the text is one and nothing else: then each of its signs belongs to it, but for one behind a name. */
export function onlyAddressIn(text: string): string | null {
  const only = text.trim();
  const isOne = only.match(address)?.[0] === only && URL.canParse(only);
  return isOne && /[\p{L}\p{N}\]]$/u.test(new URL(only).hostname) ? only : null;
}

const openings: { readonly [closing: string]: string } = { ')': '(', ']': '[', '}': '{' };

/** Signs behind an address belong to the sentence, and so does a bracket that wasn't opened in it. */
function withoutSentence(found: string): string {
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
