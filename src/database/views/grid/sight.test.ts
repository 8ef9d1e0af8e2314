/*
 * Checks `sightOf` by plain numbers, without a page: a table shifted by its scrolling is held
 * against a fixed frame.
 */
import { expect, test } from 'vitest';
import { sightOf } from './sight.ts';

/** 1,000 rows of 52 and 12 columns of 200, scrolled to this point. */
const table = (left: number, top: number) => ({
  left: 20 - left,
  top: 50 - top,
  right: 2420 - left,
  bottom: 52_050 - top,
});
const phone = { left: 0, top: 0, right: 390, bottom: 800 };

// Scrolled both ways, the rows begin at 50 - 5200 = -5150: 5150 / 52 rounds down to 99, and (800 +
// 5150) / 52 up to 115, the first row out of sight.
test.each([
  { what: 'at its start', rows: table(0, 0), sight: [0, 15, 0, 2] },
  { what: 'scrolled both ways', rows: table(220, 5200), sight: [99, 115, 1, 3] },
  { what: 'at its end', rows: table(2030, 51_250), sight: [984, 1000, 10, 12] },
  { what: 'read from right to left', rows: table(2030, 0), isTurned: true, sight: [0, 15, 0, 2] },
  { what: 'below the screen, in a long document', rows: table(0, -900), sight: [0, 0, 0, 2] },
])('the rows and columns in sight of a table $what', ({ rows, isTurned, sight }) => {
  const { firstRow, endRow, firstColumn, endColumn } = sightOf(rows, phone, isTurned);
  expect([firstRow, endRow, firstColumn, endColumn]).toEqual(sight);
});
