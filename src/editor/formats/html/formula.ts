import { attributeIn } from './element_looks.ts';
import { type Element, isElement, nodesWithin, textIn } from './parse_html.ts';
import { texOfDrawing } from './tex_of_drawing.ts';
import { texOfMath } from './tex_of_math.ts';

/** Pages hold a formula twice, for eyes and for screen readers, in one of these. */
const holders = /(?:^|\s)(?:katex|MathJax(?:_CHTML|_SVG)?)(?:\s|$)/;

/** Whether the element is a formula, whole. */
export const isFormula = (element: Element): boolean =>
  element.tagName === 'math' ||
  element.tagName === 'mjx-container' ||
  holders.test(attributeIn(element, 'class') ?? '') ||
  writtenIn(element) !== undefined;

/** A formula in TeX: as the page writes it, or else as it shows it. Empty when nothing of it can be seen. */
export function texIn(formula: Element): string {
  const elements = [formula, ...nodesWithin(formula)].filter(isElement);
  const written = elements.map(writtenIn).find(Boolean);
  if (written) return written.trim();
  const math = elements.find(({ tagName }) => tagName === 'math');
  return math ? texOfMath(math) : texOfDrawing(formula);
}

/** How an encyclopedia describes the picture of a formula. */
const inStyle = /^\{\\(?:display|text)style (.*)\}$/s;

/** Browsers leave out the annotation when they copy, as nobody sees it. */
function writtenIn(element: Element): string | undefined {
  const { tagName } = element;
  if (tagName === 'annotation') {
    const isTex = attributeIn(element, 'encoding')?.toLowerCase() === 'application/x-tex';
    return isTex ? textIn(element) : undefined;
  }
  if (tagName === 'img') return inStyle.exec(attributeIn(element, 'alt') ?? '')?.[1];
  if (tagName === 'mjx-math') return attributeIn(element, 'data-latex');
  const isHolder = /(?:^|\s)math-(?:inline|block)(?:\s|$)/.test(attributeIn(element, 'class') ?? '');
  return isHolder ? attributeIn(element, 'data-math') : undefined;
}
