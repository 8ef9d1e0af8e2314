import { correctionsIn, type WordsPlace } from '~/base/writing/corrections.ts';
import { withoutBlanks } from './clipboard.ts';

/**
 * A page's plain text without the struck words beside which others stand in their place, which the page loses, too. One
 * that has other words than the page stays as it is.
 */
export function withCorrections(text: string, page: HTMLElement): string {
  const words = wordsIn(page);
  const corrected = correctionsIn(words.map(placeOf));
  if (corrected.size === 0 || withoutBlanks(page.textContent) !== withoutBlanks(text)) return text;
  const isCorrected = words.flatMap((node) =>
    [...withoutBlanks(node.textContent ?? '')].map(() => corrected.has(struckAround(node)!)),
  );
  for (const struck of corrected) struck.remove();
  let at = 0;
  const marked = text
    .replace(/\S/gu, (letter) => (isCorrected[at++] ? '\0' : letter))
    .replace(/\0(?:[^\S\n]*\0)+/g, '\0');
  // Of the blanks on both sides one is left.
  return marked.replace(/(^|[^\S\n])\0[^\S\n]?/gm, '$1').replaceAll('\0', '');
}

/** The texts of a page, and its line breaks. */
function wordsIn(page: HTMLElement): Node[] {
  const words: Node[] = [];
  const walker = document.createTreeWalker(page, NodeFilter.SHOW_TEXT | NodeFilter.SHOW_ELEMENT);
  for (let node = walker.nextNode(); node; node = walker.nextNode()) {
    if (node.nodeName === 'BR' || (node instanceof Text && node.data.trim())) words.push(node);
  }
  return words;
}

const placeOf = (node: Node): WordsPlace<Element> | undefined =>
  node.nodeName === 'BR'
    ? undefined
    : {
        line: node.parentElement!.closest('p, div, li, td, th, h1, h2, h3, h4, h5, h6'),
        struck: struckAround(node),
        isNew: node.parentElement!.closest('ins, u') !== null,
      };

const struckAround = (node: Node): Element | undefined => node.parentElement!.closest('del') ?? undefined;
