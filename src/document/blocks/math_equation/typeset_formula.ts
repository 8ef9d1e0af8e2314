import 'katex/dist/katex.css';
import katex, { type KatexOptions } from 'katex';

const options: KatexOptions = {
  output: 'html',
  errorColor: 'var(--danger)',
  throwOnError: false,
  trust: false,
  strict: 'ignore',
  maxSize: 100,
};

/** What takes longer than a moment to set is no formula for a page. */
const longest = 5000;
/**
 * So many elements may lie in each other, as with twenty fractions. The browser's layout runs out of room at some
 * thousand, on phones earlier, and the tab is gone; the blocks around the formula lie in each other, too.
 */
const deepest = 150;
/** Two dozen letters can define a word that doubles until the memory is full, and no limit of the engine stops it. */
const definition = /\\(?:[egx]?def|let|futurelet|(?:re)?newcommand|providecommand)(?![a-z])/i;

/**
 * Draws a formula into the element. What can't be read stays as it was written, in the danger colour. Nothing in
 * a formula opens an address, loads anything or keeps the page busy.
 */
export function typesetFormula(
  formula: string,
  element: HTMLElement,
  { isInline = false }: { isInline?: boolean } = {},
): void {
  const isRead = typeset(formula, element, !isInline);
  if (!isRead) element.textContent = formula;
  element.toggleAttribute('data-unread', !isRead);
}

function typeset(formula: string, element: HTMLElement, displayMode: boolean): boolean {
  if (formula.length > longest || definition.test(formula)) return false;
  // Nothing is laid out until it is on the page.
  const sheet = document.createElement('span');
  try {
    katex.render(formula, sheet, { ...options, displayMode });
  } catch {
    // Thousands of brackets in each other are more than it can follow.
    return false;
  }
  if (sheet.querySelector('.katex-error') || isDeeperThan(deepest, sheet)) return false;
  element.replaceChildren(...sheet.childNodes);
  return true;
}

const isDeeperThan = (levels: number, element: Element): boolean =>
  levels === 0 || Array.from(element.children).some((child) => isDeeperThan(levels - 1, child));
