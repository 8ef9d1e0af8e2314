import { attributeIn, isListSign, stylesOf } from './element_looks.ts';
import { type Element, inOwnLine, isElement, nearest, nodesWithin, textIn } from './parse_html.ts';

/**
 * A mail program that shows the mail of a word processor leaves out the styles that mark its lists. What stays of them is
 * a blank in small letters behind each sign. Slides mark their signs in a way of their own. Gives such lines the marks of a
 * word processor.
 */
export function markLists(body: Element): void {
  const lineOf = nearest(({ tagName }) => inOwnLine.has(tagName));
  for (const node of nodesWithin(body)) {
    const line = lineOf(node);
    if (!line || !isElement(node)) continue;
    const sign = isSignOfSlide(node) ? node : isGap(node) && (node.parentNode as Element);
    if (!sign) continue;
    const isMarked = isListSign(stylesOf(sign)) || stylesOf(line).has('mso-list');
    if (isMarked || sign === line || !textIn(line).trim().startsWith(textIn(sign).trim())) continue;
    addStyle(sign, 'mso-list: ignore');
    addStyle(line, `mso-list: level${levelOf(line)}`);
  }
}

const isSignOfSlide = (element: Element): boolean =>
  /mso-special-format:\W*(num)?bullet/.test(attributeIn(element, 'style') ?? '');

const isGap = (element: Element): boolean =>
  /font:\s*7(\.0)?pt\s/.test(attributeIn(element, 'style') ?? '') && !textIn(element).trim();

/** Each level stands half an inch further in. */
function levelOf(line: Element): number {
  const [, margin, unit = ''] = /^([\d.]+)(\w+)$/.exec(stylesOf(line).get('margin-left') ?? '') ?? [];
  return Math.max(1, Math.round(Number(margin ?? 0) / (stepIn[unit] ?? 36)));
}
const stepIn: { readonly [unit: string]: number } = { pt: 36, px: 48, in: 0.5, cm: 1.27 };

function addStyle(element: Element, style: string): void {
  const found = element.attrs.find(({ name }) => name === 'style');
  if (found) found.value += `; ${style}`;
  else element.attrs.push({ name: 'style', value: style });
}
