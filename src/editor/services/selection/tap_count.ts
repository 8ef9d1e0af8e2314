/** After a tap, so long the next one makes a double tap of it, and the third a triple tap. */
export const doubleTapWindow = 300;
const tripleTapWindow = 500;

/** Tells single, double and triple taps apart by the time between them. */
export class TapCount {
  #first = Number.NEGATIVE_INFINITY;
  #count = 0;

  /** `time` in milliseconds, from any start. */
  tap(time: number): 1 | 2 | 3 {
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
