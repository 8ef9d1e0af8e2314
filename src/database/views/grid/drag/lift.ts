/** A row or field that is being dragged: the place it had, and the one it would take. */
export interface Lift {
  readonly id: string;
  readonly from: number;
  readonly to: number;
}

/**
 * Where an item stands once one of its line has gone from one place to another. With the two turned round
 * it says which item has come to stand there.
 */
export function placeAfter(place: number, from: number, to: number): number {
  if (place === from) return to;
  if (place > from && place <= to) return place - 1;
  return place < from && place >= to ? place + 1 : place;
}
