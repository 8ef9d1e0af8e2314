import { expect, test } from 'vitest';
import { typesetFormula } from './typeset_formula.ts';

const fractions = (count: number) => `${'\\frac{1}{'.repeat(count)}x${'}'.repeat(count)}`;

test.each([
  { formula: fractions(20), isRead: true },
  // The browser's layout has no end of a thousand elements in each other, and takes the tab with it.
  { formula: fractions(21), isRead: false },
  { formula: fractions(400), isRead: false },
  { formula: '\\sqrt{x', isRead: false },
])('a formula is drawn, or stands there as it was written', async ({ formula, isRead }) => {
  const place = document.body.appendChild(document.createElement('span'));
  typesetFormula(formula, place);
  expect(place.hasAttribute('data-unread')).toBe(!isRead);
  expect(place.querySelector('.katex') !== null).toBe(isRead);
  if (!isRead) expect(place.textContent).toBe(formula);
  // Makes the browser lay out the formula now.
  expect(place.getBoundingClientRect().height).toBeGreaterThan(0);
  place.remove();
});
