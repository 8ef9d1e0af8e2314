import { plainDigits } from '~/base/writing/plain_digits.ts';
import { attributeIn } from './element_looks.ts';
import { isFormula } from './formula.ts';
import { type Element, inOwnLine, isText, nearest, nodesWithin, type TextNode } from './parse_html.ts';

/**
 * A text has no raised words, but signs for raised and lowered digits and letters: without them 10⁶ would be 106. Digits
 * never come down to the line beside others.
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

/** "1st", "2e" and "[3]" are. A single letter that isn't an ordinal's is a number that one doesn't know, as in 2ⁿ. */
const isReadOnLine = (words: string): boolean =>
  /\p{L}{2}|^\s*\[/u.test(words) || (!/\p{N}/u.test(words) && /[^\P{L}ijkmnptxyz]/u.test(words));

/** Parts as "½" are digits, too. */
const rise = (text: string, signs: ReadonlyMap<string, string>): string =>
  plainDigits(text.replace(/\p{No}/gu, (sign) => sign.normalize('NFKD'))).replace(
    /\S/gu,
    (sign) => signs.get(sign) ?? sign,
  );

const levelSigns = [...'0123456789+-−–=()'];
const signsAs = (written: string, letters: string, writtenLetters: string): ReadonlyMap<string, string> =>
  new Map([
    ...[...written].map((sign, index) => [levelSigns[index]!, sign] as const),
    ...[...writtenLetters].map((sign, index) => [letters[index]!, sign] as const),
  ]);

const raisedSigns = signsAs('⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻⁻⁻⁼⁽⁾', 'abcdefghijklmnoprstuvwxyz', 'ᵃᵇᶜᵈᵉᶠᵍʰⁱʲᵏˡᵐⁿᵒᵖʳˢᵗᵘᵛʷˣʸᶻ');
const loweredSigns = signsAs('₀₁₂₃₄₅₆₇₈₉₊₋₋₋₌₍₎', 'aehijklmnoprstuvx', 'ₐₑₕᵢⱼₖₗₘₙₒₚᵣₛₜᵤᵥₓ');

function signsFor(element: Element): ReadonlyMap<string, string> | undefined {
  // It moves no cell, nor what has lines of its own.
  const style = inOwnLine.has(element.tagName) ? undefined : attributeIn(element, 'style');
  const [, place] = /vertical-align:\s*(super|sub)\b/.exec(style ?? '') ?? [];
  if (place === 'super' || element.tagName === 'sup') return raisedSigns;
  return place === 'sub' || element.tagName === 'sub' ? loweredSigns : undefined;
}
