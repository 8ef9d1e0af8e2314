import { scrollersAround } from '../elements/scrollers_around.ts';

/** A board's side, as a part of its width. On a phone that is a thumb's breadth, in a window half a column. */
const sidePart = 0.12;
/** The side's greatest width, in pixels. */
const widestSide = 48;
/** How long something has to be held at the side before the board moves, in milliseconds: it may only pass there. */
const beforeFirst = 150;
/** From one column to the next: time to come, to be read, and to let go. */
const betweenColumns = 1100;

/**
 * Brings a board's columns into sight one by one while something is held at its side. Each comes to lie under the
 * finger, and rests there, so that what is let go lands in it.
 */
export class ColumnSteps {
  #side = 0;
  #next: ReturnType<typeof setTimeout> | undefined;
  #leftmost = Number.POSITIVE_INFINITY;
  #rightmost = Number.NEGATIVE_INFINITY;

  /** Called when what is held has moved, with its distance from the window's left in pixels. */
  follow(columns: HTMLElement, x: number): void {
    this.#leftmost = Math.min(this.#leftmost, x);
    this.#rightmost = Math.max(this.#rightmost, x);
    const board = scrollersAround(columns)[0];
    if (!board) return;
    const { left, right, width } = board.getBoundingClientRect();
    const reach = Math.min(width * sidePart, widestSide);
    // A hand that moves something straight down drifts. So the side only counts once half of the way there is done.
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
