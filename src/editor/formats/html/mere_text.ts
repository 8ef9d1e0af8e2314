import { attributeIn, stylesOf } from './element_looks.ts';
import { type Element, isElement, isText, nearest, nodesWithin } from './parse_html.ts';

/**
 * Whether all that was copied is a plain text that a browser or mail program shows as it is: a file or a letter, not code.
 * The text beside the HTML says all of it then.
 */
export function isMereText(body: Element, text: string): boolean {
  const sheetAround = nearest(isSheet);
  for (const node of nodesWithin(body)) {
    const sheet = sheetAround(node);
    if (isText(node) && node.value.trim() && !sheet) return false;
    if (isElement(node) && !sheet && !/^(div|blockquote|br)$/.test(node.tagName)) return false;
    if (isElement(node) && node !== sheet && sheet && !(node.tagName === 'br' || isOfMail(node)))
      return false;
  }
  return !isCode(text);
}

/** Whether a `pre` shows plain text. Code on a page has a font or ground of its own, or doesn't wrap. */
function isSheet(element: Element): boolean {
  if (element.tagName !== 'pre') return false;
  if (isOfMail(element)) return true;
  const style = stylesOf(element);
  const hasLook = ['font', 'font-family', 'background', 'background-color'].some((name) => style.has(name));
  const wraps = style.size === 0 || style.get('white-space') === 'pre-wrap';
  return wraps && !hasLook && !attributeIn(element, 'class');
}

/** Whether a mail program has made it out of a plain text, such as a link of an address. */
export const isOfMail = (element: Element): boolean => /^moz-/.test(attributeIn(element, 'class') ?? '');

/** How lines of programs end, begin or go on. A letter has few of them; lists in some languages end their items with ";". */
const codeLine =
  /[{}[(\\]$|[)\]}"'`];$|^\s*(<[/!a-z]|\/\/|\/\*|#include|\$ |>>> |"[^"]*":)|\w\([^()\s][^()]*\)[:,.]?$|\w\(\)|\s([=!:+-]=|=>|&&|\|\|)\s|\w = .*[([{"']/i;
/** Tables and chords need letters of one width. */
const columns = /\S {3,}\S/;

function isCode(text: string): boolean {
  const lines = text.split('\n').flatMap((line) => line.trimEnd() || []);
  const isCommon = (sign: RegExp) => lines.filter((line) => sign.test(line)).length * 6 >= lines.length;
  return text.startsWith('#!') || isCommon(codeLine) || isCommon(columns);
}
