import { isReadOnLine, loweredSigns, raisedSigns, rise } from '~/base/writing/raised_signs.ts';
import { attributeIn } from './element_looks.ts';
import { isFormula } from './formula.ts';
import { type Element, inOwnLine, isText, nearest, nodesWithin, type TextNode } from './parse_html.ts';

/**
 * Writes raised and lowered digits and letters with signs of their own, as a text has no other form for them: 10⁶ would
 * be 106. A blank parts words that stay on the line from a digit before them.
 */
export function keepRaisedDigits(body: Element): void {
  const raisedAround = nearest((element) => signsFor(element) !== undefined);
  const raised = new Map<Element, { readonly texts: TextNode[]; readonly before: string }>();
  let before = '';
  for (const node of nodesWithin(body, isFormula)) {
    const element = raisedAround(node);
    if (!isText(node)) continue;
    if (element && raised.has(element)) raised.get(element)!.texts.push(node);
    else if (element) raised.set(element, { texts: [node], before });
    before = node.value;
  }
  for (const [element, { texts, before }] of raised) {
    const signs = signsFor(element)!;
    const words = texts.map(({ value }) => value).join('');
    if (!isReadOnLine(words)) {
      // A comma or point between them stays where it is: 12³,⁴.
      for (const text of texts) text.value = rise(text.value, signs);
    } else if (/\p{N}$/u.test(before) && /^\p{N}/u.test(words)) {
      texts[0]!.value = ` ${texts[0]!.value}`;
    }
  }
}

function signsFor(element: Element): ReadonlyMap<string, string> | undefined {
  // `vertical-align` raises no table cell, nor any other element that has its own lines.
  const style = inOwnLine.has(element.tagName) ? undefined : attributeIn(element, 'style');
  const [, place] = /vertical-align:\s*(super|sub)\b/.exec(style ?? '') ?? [];
  if (place === 'super' || element.tagName === 'sup') return raisedSigns;
  return place === 'sub' || element.tagName === 'sub' ? loweredSigns : undefined;
}
