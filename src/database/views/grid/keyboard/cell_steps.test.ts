/*
 * Tries stepFrom on a small table: walking steps are held at the edges, while filling steps wrap
 * from row to row and answer 'start' or 'end' once they lead out.
 */
import { expect, test } from 'vitest';
import { type Step, stepFrom } from './cell_steps.ts';

const extent = { rows: 100, columns: 5, page: 10 };

// Rows count from 0, with the header at -1. PageDown from 95 gives 105, cut to 99; PageUp from 4
// stops at 0, not in the header.
test.each([
  ['ArrowDown', [3, 1], [4, 1]],
  ['ArrowUp', [0, 1], [-1, 1]],
  ['ArrowUp', [-1, 1], [-1, 1]],
  ['ArrowRight', [3, 4], [3, 4]],
  ['PageDown', [95, 1], [99, 1]],
  ['PageUp', [4, 1], [0, 1]],
  ['Home', [3, 2], [3, 0]],
  ['End', [3, 2], [3, 4]],
  ['Control+Home', [3, 2], [0, 0]],
  ['Control+End', [3, 2], [99, 4]],
  ['next', [3, 2], [3, 3]],
  ['next', [3, 4], [4, 0]],
  ['previous', [3, 0], [2, 4]],
  ['below', [3, 2], [4, 2]],
] as const)('%s leads from %j to %j', (step, [row, column], [nextRow, nextColumn]) => {
  expect(stepFrom({ row, column }, step, extent)).toEqual({ row: nextRow, column: nextColumn });
});

test.each<[Step, number, number, string]>([
  ['next', 99, 4, 'end'],
  ['below', 99, 0, 'end'],
  ['previous', 0, 0, 'start'],
])('%s leads from row %i, column %i out of the table at its %s', (step, row, column, side) => {
  expect(stepFrom({ row, column }, step, extent)).toBe(side);
});

// ArrowDown gives row 0, but the last row is 0 - 1 = -1.
test('a table without rows has its header', () => {
  const place = stepFrom({ row: -1, column: 0 }, 'ArrowDown', { ...extent, rows: 0 });
  expect(place).toEqual({ row: -1, column: 0 });
});
