import { attributeIn } from './element_looks.ts';
import { isFormula } from './formula.ts';
import { type Element, isText, nearest, nodesWithin, type TextNode } from './parse_html.ts';

/** A text has no raised words, but signs for raised and lowered digits: without them 10⁶ would be 106. */
export function keepRaisedDigits(body: Element): void {
  const raisedAround = nearest((element) => signsFor(element) !== undefined);
  const raised = new Map<Element, TextNode[]>();
  for (const node of nodesWithin(body, isFormula)) {
    const element = raisedAround(node);
    if (!element || !isText(node)) continue;
    if (raised.has(element)) raised.get(element)!.push(node);
    else raised.set(element, [node]);
  }
  for (const [element, texts] of raised) {
    const signs = signsFor(element)!;
    // "1st" and "[3]" are read as well on the line.
    if (!texts.every(({ value }) => [...value.trim()].every((sign) => signs.has(sign)))) continue;
    for (const text of texts) text.value = text.value.replace(/\S/g, (sign) => signs.get(sign)!);
  }
}

const digits = [...'0123456789+-−=()'];
const signsAs = (written: string): ReadonlyMap<string, string> =>
  new Map([...written].map((sign, index) => [digits[index]!, sign]));

const raisedSigns = signsAs('⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻⁻⁼⁽⁾');
const loweredSigns = signsAs('₀₁₂₃₄₅₆₇₈₉₊₋₋₌₍₎');

function signsFor(element: Element): ReadonlyMap<string, string> | undefined {
  const [, place] = /vertical-align:\s*(super|sub)\b/.exec(attributeIn(element, 'style') ?? '') ?? [];
  if (place === 'super' || element.tagName === 'sup') return raisedSigns;
  return place === 'sub' || element.tagName === 'sub' ? loweredSigns : undefined;
}
