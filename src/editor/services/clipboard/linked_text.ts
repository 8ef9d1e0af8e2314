import { Delta } from '~/editor/core/delta.ts';

/** An address of a web page as people write it; a sign behind it belongs to the sentence. */
const address = /https?:\/\/[^\s<>"]*[^\s<>"'.,:;!?)\]}]/gi;

/** The text with a link on each address in it, and on nothing else. */
export function linkedText(text: string): Delta {
  const linked = new Delta();
  let end = 0;
  for (const { 0: href, index } of text.matchAll(address)) {
    if (!URL.canParse(href)) continue;
    linked.insert(text.slice(end, index)).insert(href, { href });
    end = index + href.length;
  }
  return linked.insert(text.slice(end));
}

/** The address, when the text is one and nothing else. */
export function onlyAddressIn(text: string): string | null {
  const [first, ...others] = linkedText(text.trim());
  return first && 'insert' in first && first.attributes && others.length === 0 ? first.insert : null;
}
