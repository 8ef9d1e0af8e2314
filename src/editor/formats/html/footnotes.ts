import { attributeIn } from './element_looks.ts';
import { type Element, isElement, isText, nodesWithin } from './parse_html.ts';

/** A footnote of a word processor, which copies it below the words. */
export interface Footnote {
  /** Its sign among the words, and the one before the note. */
  readonly signs: readonly [Element, Element];
  readonly note: Element;
}

export function footnotesIn(body: Element): Footnote[] {
  const named = new Map<string, Element>();
  const footnotes: Footnote[] = [];
  for (const node of nodesWithin(body)) {
    const name = isElement(node) && node.tagName === 'a' && attributeIn(node, 'name');
    if (!name) continue;
    named.set(`#${name}`, node);
    // Both signs lead to each other.
    const first = named.get(attributeIn(node, 'href') ?? '');
    const isPair = first && first !== node && attributeIn(first, 'href') === `#${name}`;
    const note = isPair && noteAround(node, name);
    if (note) footnotes.push({ signs: [first, node], note });
  }
  return footnotes;
}

/** The sign's name has that of the note in it. */
function noteAround(sign: Element, name: string): Element | undefined {
  for (let at = sign.parentNode; at && isElement(at); at = at.parentNode) {
    const id = at.tagName === 'div' && attributeIn(at, 'id');
    if (id) return name.includes(id) ? at : undefined;
  }
  return undefined;
}

/** Only a style may set a note apart from its sign: "50 €" would be "150 €". */
export function partFootnotes(body: Element): void {
  for (const { signs } of footnotesIn(body)) {
    const last = [...nodesWithin(signs[1])].findLast(isText);
    if (last) last.value += ' ';
  }
}
