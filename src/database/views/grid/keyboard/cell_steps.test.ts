import { expect, test } from 'vitest';
import { stepFrom } from './cell_steps.ts';

const extent = { rows: 100, columns: 5, page: 10 };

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
] as const)('%s leads from %j to %j', (key, [row, column], [nextRow, nextColumn]) => {
  expect(stepFrom({ row, column }, key, extent)).toEqual({ row: nextRow, column: nextColumn });
});

test('other keys lead nowhere, and a table without rows has its header', () => {
  expect(stepFrom({ row: 0, column: 0 }, 'a', extent)).toBeUndefined();
  expect(stepFrom({ row: -1, column: 0 }, 'ArrowDown', { ...extent, rows: 0 })?.row).toBe(-1);
});
