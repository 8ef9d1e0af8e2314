import { attributeIn } from './element_looks.ts';
import {
  type Element,
  type HtmlChild,
  isElement,
  isText,
  isUnread,
  nodesWithin,
  textIn,
} from './parse_html.ts';
import { signs, words } from './tex_of_math.ts';

/**
 * Writes a formula in TeX that a page only draws: what stands above each other there lies in piles, the lowest first, so
 * that ½ would be "21".
 */
export const texOfDrawing = (drawing: Element): string => texOf(drawing, 0).trim();

/** What lies deeper is read as mere text: no formula that somebody wrote is so deep. */
const deepest = 300;

function texOf(element: Element, depth: number): string {
  if (depth > deepest) return words(textIn(element));
  const read = (node: HtmlChild) =>
    isText(node) ? letters(node.value) : isElement(node) && !isUnread(node) ? texOf(node, depth + 1) : '';
  const pile = hasClass(element, 'vlist-t') ? pileIn(element).map(read).filter(Boolean) : null;
  if (!pile) return element.childNodes.map(read).join('');
  const around = element.parentNode as Element;
  const [lowest = '', highest = ''] = [pile[0], pile.at(-1)];
  if (hasClass(around, 'mfrac') && pile.length === 2) return `\\frac{${highest}}{${lowest}}`;
  if (hasClass(around, 'sqrt')) return `\\sqrt{${lowest}}`;
  if (hasClass(around, 'root') || hasClass(around, 'katex-root')) return `{}^{${lowest}}`;
  if (!hasClass(around, 'msupsub')) return `${pile.join('\\;')}\\;`;
  if (pile.length === 2) return `_{${lowest}}^{${highest}}`;
  // Only what reaches below the line has a second row for that.
  return `${hasClass(element, 'vlist-t2') ? '_' : '^'}{${lowest}}`;
}

const hasClass = (element: Element, name: string): boolean =>
  (attributeIn(element, 'class') ?? '').split(/\s+/).includes(name);

function pileIn(element: Element): Element[] {
  for (const node of nodesWithin(element)) {
    if (isElement(node) && hasClass(node, 'vlist')) return node.childNodes.filter(isElement);
  }
  return [];
}

const letters = (text: string): string => (/\p{L}{2}/u.test(text) ? words(text) : signs(text));
