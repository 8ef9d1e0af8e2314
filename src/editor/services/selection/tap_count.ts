import type { Point } from '../geometry/editor_geometry.ts';

/** After a tap, so long the next one makes a double tap of it, and the third a triple tap. */
export const doubleTapWindow = 300;
const tripleTapWindow = 500;

/** Tells single, double and triple taps apart. They follow each other soon, and at the same spot. */
export class TapCount {
  readonly #reach: number;
  #first = Number.NEGATIVE_INFINITY;
  #spot: Point = { x: 0, y: 0 };
  #count = 0;

  /** So many pixels lie between two taps at most. */
  constructor(reach: number) {
    this.#reach = reach;
  }

  /** `time` in milliseconds, from any start. */
  tap(time: number, spot: Point): 1 | 2 | 3 {
    // A tap elsewhere sets the caret, and selects no word: the next letter would replace it.
    if (Math.hypot(spot.x - this.#spot.x, spot.y - this.#spot.y) > this.#reach) this.#count = 0;
    this.#spot = spot;
    const since = time - this.#first;
    if (this.#count === 2 && since < tripleTapWindow) {
      this.#count = 0;
      return 3;
    }
    if (this.#count === 1 && since < doubleTapWindow) {
      this.#count = 2;
      return 2;
    }
    this.#first = time;
    this.#count = 1;
    return 1;
  }
}
