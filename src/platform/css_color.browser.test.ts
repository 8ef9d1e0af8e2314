/*
 * Compares `readCssColor` with numbers that hold alpha, red, green and blue, one byte each from
 * the top.
 */
import { expect, test } from 'vitest';
import { readCssColor } from './css_color.ts';

test.each([
  ['yellow', 0xffffff00],
  ['#f00', 0xffff0000],
  ['#ff0000', 0xffff0000],
  ['rgb(255 0 0)', 0xffff0000],
  ['rgba(255, 0, 0, 0.5)', 0x7fff0000],
  ['hsl(120 100% 50%)', 0xff00ff00],
  ['color(srgb 1 0 0)', 0xffff0000],
  ['transparent', 0],
  ['none', null],
  ['', null],
  ['url(https://a.org/b.png)', null],
  ['red, red), url(https://a.org/b.png', null],
])('"%s"', (text, color) => {
  expect(readCssColor(text)).toBe(color);
});

test('newer kinds are brought to red, green and blue', () => {
  // Shifting by 16, 8 and 0 bits and keeping the lowest byte takes out one part each; alpha is
  // left aside.
  const [red = 0, green = 0, blue = 0] = [16, 8, 0].map(
    (shift) => (readCssColor('oklch(0.63 0.25 29)')! >>> shift) & 255,
  );
  expect([red > 240, green < 40, blue < 40]).toEqual([true, true, true]);
});
