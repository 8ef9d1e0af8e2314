import { scrollersAround } from '../elements/scrollers_around.ts';

/** A board's side, as a part of its width. On a phone that is a thumb's breadth, in a window half a column. */
const sidePart = 0.12;
/** So it is never wider than this, in pixels. */
const widestSide = 48;
/** Passing the side on the way to another place calls nothing, in milliseconds. */
const beforeFirst = 150;
/** From one column to the next: time to come, to be read, and to let go. */
const betweenColumns = 1100;

/**
 * Brings a board's columns into sight one by one while something is held at its side. Each comes to lie under the
 * finger, and rests there: whoever lets go meets the one that has just come.
 */
export class ColumnSteps {
  #side = 0;
  #next: ReturnType<typeof setTimeout> | undefined;
  #leftmost = Number.POSITIVE_INFINITY;
  #rightmost = Number.NEGATIVE_INFINITY;

  /** What is held is there now, in pixels from the window's left. */
  follow(columns: HTMLElement, x: number): void {
    this.#leftmost = Math.min(this.#leftmost, x);
    this.#rightmost = Math.max(this.#rightmost, x);
    const board = scrollersAround(columns)[0];
    if (!board) return;
    const { left, right, width } = board.getBoundingClientRect();
    const reach = Math.min(width * sidePart, widestSide);
    // A hand that carries something straight down drifts: whoever wants the side has gone half of the way to it.
    const isRight = right - x < Math.min(reach, (right - this.#leftmost) / 2);
    const isLeft = x - left < Math.min(reach, (this.#rightmost - left) / 2);
    const side = isRight ? 1 : isLeft ? -1 : 0;
    if (side === this.#side) return;
    this.#side = side;
    clearTimeout(this.#next);
    if (!side) return;
    const step = () => {
      showNext(columns, board, side);
      this.#next = setTimeout(step, betweenColumns);
    };
    this.#next = setTimeout(step, beforeFirst);
  }

  /** It has been let go. */
  end(): void {
    clearTimeout(this.#next);
    this.#side = 0;
    this.#leftmost = Number.POSITIVE_INFINITY;
    this.#rightmost = Number.NEGATIVE_INFINITY;
  }
}

/** The nearest column that the side cuts off, or hides, comes wholly into sight, up to the side itself. */
function showNext(columns: HTMLElement, board: HTMLElement, side: 1 | -1): void {
  const shown = board.getBoundingClientRect();
  const hidden = [...columns.children]
    // Without the room that keeps columns apart.
    .map((place) => (place.firstElementChild ?? place).getBoundingClientRect())
    .map(({ left, right }) => (side > 0 ? right - shown.right : shown.left - left))
    .filter((width) => width > 1);
  if (hidden.length === 0) return;
  const isQuiet = matchMedia('(prefers-reduced-motion: reduce)').matches;
  board.scrollBy({ left: side * Math.min(...hidden), behavior: isQuiet ? 'auto' : 'smooth' });
}
