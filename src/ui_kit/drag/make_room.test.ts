/*
 * Checks how far each of three items moves aside when one moves within the list, leaves it or
 * comes in.
 */
import { expect, test } from 'vitest';
import { makeRoom } from './make_room.ts';

/** Three items of 10, 20 and 30, with 5 between them. */
const spans = [
  { start: 0, end: 10 },
  { start: 15, end: 35 },
  { start: 40, end: 70 },
];

// The first goes last by lining up the ends: 70 - 10 = 60. What comes in brings its length and one
// gap: 8 + 5 = 13.
test.each([
  { what: 'the first goes last', from: 0, to: 2, length: 10, moves: [60, -15, -15] },
  { what: 'the last goes first', from: 2, to: 0, length: 30, moves: [35, 35, -40] },
  { what: 'back to its own place', from: 1, to: 1, length: 20, moves: [0, 0, 0] },
  { what: 'the second leaves for another list', from: 1, to: undefined, length: 20, moves: [0, 0, -25] },
  { what: 'one of 8 comes in at the second place', from: undefined, to: 1, length: 8, moves: [0, 13, 13] },
])('$what', ({ from, to, length, moves }) => {
  expect(spans.map((_, index) => makeRoom(index, spans, { from, to, length }))).toEqual(moves);
});
