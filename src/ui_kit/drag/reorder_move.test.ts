/*
 * Checks `placeAfter` against the list that `moveTo` really builds, for all 25 pairs of places in
 * a list of five, staying put included.
 */
import { expect, test } from 'vitest';
import { moveTo } from '~/base/move_to.ts';
import { placeAfter } from './reorder_move.ts';

test('every item is where the move puts it, and is found there', () => {
  const places = [0, 1, 2, 3, 4];
  for (const from of places) {
    for (const to of places) {
      const moved = moveTo(places, from, to);
      // Turned round, it names the item at a place: from 0 to 2 gives 1, 2, 0, 3, 4.
      expect(places.map((place) => placeAfter(place, to, from))).toEqual(moved);
      expect(places.map((place) => moved.indexOf(place))).toEqual(
        places.map((place) => placeAfter(place, from, to)),
      );
    }
  }
});
