import { attributeIn } from './element_looks.ts';
import { type Element, isElement, isText, nearest, nodesWithin } from './parse_html.ts';

/** A footnote of a word processor, which copies it below the words. */
export interface Footnote {
  /** Its sign among the words, and the one before the note. */
  readonly signs: readonly [Element, Element];
  readonly note: Element;
}

export function footnotesIn(body: Element): Footnote[] {
  const noteAround = nearest((element) => element.tagName === 'div' && !!attributeIn(element, 'id'));
  const named = new Map<string, Element>();
  const footnotes: Footnote[] = [];
  for (const node of nodesWithin(body)) {
    const note = noteAround(node);
    const name = isElement(node) && node.tagName === 'a' && attributeIn(node, 'name');
    if (!name) continue;
    named.set(`#${name}`, node);
    // Both signs lead to each other.
    const first = named.get(attributeIn(node, 'href') ?? '');
    const isPair = first && first !== node && attributeIn(first, 'href') === `#${name}`;
    const isInNote = note && name.includes(attributeIn(note, 'id')!);
    if (isPair && isInNote) footnotes.push({ signs: [first, node], note });
  }
  return footnotes;
}

/** Only a style may set a note apart from its sign: "50 €" would be "150 €". */
export function partFootnotes(body: Element): void {
  for (const { signs } of footnotesIn(body)) {
    const last = [...nodesWithin(signs[1])].findLast(isText);
    if (last) last.value += ' ';
  }
}
