import { attributeIn } from './element_looks.ts';
import { type Element, isElement, nodesWithin, textIn } from './parse_html.ts';

/** Pages hold a formula twice, for eyes and for screen readers, in one of these. */
const holders = /(?:^|\s)(?:katex|MathJax)(?:\s|$)/;

/** Whether the element is a formula, whole. */
export const isFormula = (element: Element): boolean =>
  element.tagName === 'math' ||
  element.tagName === 'mjx-container' ||
  holders.test(attributeIn(element, 'class') ?? '');

/** How a formula is written, where the page says so in TeX; null where it doesn't. */
export function texIn(formula: Element): string | null {
  const tex = elementsIn(formula).find(
    (element) =>
      element.tagName === 'annotation' &&
      attributeIn(element, 'encoding')?.toLowerCase() === 'application/x-tex',
  );
  return (tex && textIn(tex).trim()) || null;
}

/** The signs of a formula, from one of its forms. */
export const signsIn = (formula: Element): string =>
  textIn(elementsIn(formula).find(({ tagName }) => tagName === 'math') ?? formula);

const elementsIn = (element: Element): Element[] => [...nodesWithin(element)].filter(isElement);
