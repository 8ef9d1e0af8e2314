import { Delta } from '~/editor/core/delta.ts';
import { withoutSentence } from '~/editor/formats/address.ts';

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

/** The address, when the text is nothing else. All signs then belong to it, except right behind the host's name. */
export function onlyAddressIn(text: string): string | null {
  const only = text.trim();
  const isOne = only.match(address)?.[0] === only && URL.canParse(only);
  return isOne && /[\p{L}\p{N}\]]$/u.test(new URL(only).hostname) ? only : null;
}
