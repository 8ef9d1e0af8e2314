import { boundaryAfter, boundaryBefore } from '~/editor/core/graphemes.ts';
import { detectTextDirection } from '~/editor/core/letter_direction.ts';
import type { TextDirection } from '../blocks/text_direction.ts';
import type { Point } from './editor_geometry.ts';

/** A text node, or an element that stands for a stretch of text as one piece. */
interface Piece {
  readonly start: number;
  readonly end: number;
  readonly node: Text | Element;
}

/** One line as the browser breaks the text: the first and the last place where the caret stands on it. */
export interface Line {
  readonly start: number;
  readonly end: number;
  readonly top: number;
  readonly bottom: number;
  readonly isLast: boolean;
  /** Where the text goes on below, or its end. */
  readonly next: number;
}

/**
 * The text of one block as the browser has laid it out. Offsets count in the block's text, boxes from
 * the window's top left. Good for one moment: the next edit needs a new one.
 */
export class TextLayout {
  readonly #element: HTMLElement;
  readonly #direction: TextDirection;
  readonly #stretches: readonly Stretch[];
  readonly #parts: readonly Part[];
  readonly #text: string;
  readonly #lineHeight: number;

  constructor(element: HTMLElement, direction: TextDirection) {
    this.#element = element;
    this.#direction = direction;
    const { stretches, parts, text } = drawnTextOf(element);
    this.#stretches = stretches;
    this.#parts = parts;
    this.#text = text;
    this.#lineHeight = Number.parseFloat(getComputedStyle(element).lineHeight) || 0;
  }

  /**
   * The caret's box before the character at the offset, without width and one line high; or, where the line is broken
   * there, behind the last letter of that line. Beside a word against the block's direction, it stands where the next
   * letter in that direction goes, or at the word itself while somebody writes it.
   */
  caretBox(offset: number, { isAtLineEnd = false, isWritten = false } = {}): DOMRect {
    const at = Math.min(Math.max(offset, 0), this.#text.length);
    const letter = isAtLineEnd ? this.#characterBox(at - 1) : undefined;
    if (letter)
      return this.#lineHigh(this.#edge(this.#runsAgainst(at - 1) ? this.#lineOf(letter) : letter, 'end'));
    const outer = isWritten ? undefined : this.#besideLine(at);
    if (outer) return this.#lineHigh(outer);
    const places = this.#caretPlaces(at);
    const place = places.length > 1 ? this.#chosen(places, at, isWritten) : places[0];
    // An empty line in the middle has no place for a caret, only the line break that ends it.
    const lineBreak = place ? undefined : this.#characterBox(at);
    return this.#lineHigh(place ?? (lineBreak ? this.#edge(lineBreak, 'start') : this.#behindAll()));
  }

  /** What the stretch covers near the screen: a box for each part of a line, one line high. */
  boxes(start: number, end: number): DOMRect[] {
    const near = this.#parts.filter((part) => part.start < end && start < part.end && isNearScreen(part));
    const boxes: DOMRect[] = [];
    if (near.length === 0) return boxes;
    const from = Math.max(start, near[0]!.start);
    const to = Math.min(end, near.at(-1)!.end);
    for (const piece of this.#piecesBetween(from, to)) {
      for (const part of boxesIn(piece, from, to)) {
        const box = this.#lineHigh(part);
        const last = boxes.at(-1);
        if (box.width === 0) continue;
        if (last && sameLine(last, box) && areNeighbours(last, box))
          boxes[boxes.length - 1] = union(last, box);
        else boxes.push(box);
      }
    }
    return boxes;
  }

  /** The line on which the caret stands at this offset. */
  lineAt(offset: number, isAtLineEnd = false): Line {
    const { top, bottom } = this.caretBox(offset, { isAtLineEnd });
    const part = this.#parts.findLast(({ start }) => start <= offset)!;
    const start = this.#firstOffset(part, (at) => middle(this.caretBox(at)) > top);
    const next = this.#firstOffset(part, (at) => middle(this.caretBox(at)) > bottom);
    const isLast = next > this.#text.length;
    // The caret at the next line's first letter is drawn there, so this line ends one letter earlier.
    const end = isLast ? this.#text.length : boundaryBefore(this.#text, next);
    return { start, end, top, bottom, isLast, next: Math.min(next, this.#text.length) };
  }

  /** Behind the last letter that one sees of a line; a blank at which it is broken isn't seen. */
  endOf({ end, next, isLast }: Line): { offset: number; isAtLineEnd: boolean } {
    const isAtLineEnd = !isLast && !/\s/.test(this.#text.charAt(end));
    return { offset: isAtLineEnd ? next : end, isAtLineEnd };
  }

  /** The place nearest to the point, in the line at its height. */
  offsetAt({ x, y }: Point): number {
    const last = this.#parts.at(-1)!;
    const part = this.#parts.find((one) => one !== last && boxOf(one).bottom > y) ?? last;
    const inLine = this.#firstOffset(part, (at) => this.caretBox(at).bottom > y);
    const line = this.lineAt(Math.min(inLine, part.end - 1));
    const text = this.#text.slice(line.start, line.end);
    let nearest = line.start;
    let distance = Number.POSITIVE_INFINITY;
    for (let at = 0; at <= text.length; at = at < text.length ? boundaryAfter(text, at) : at + 1) {
      const away = Math.abs(this.caretBox(line.start + at).left - x);
      if (away < distance) [nearest, distance] = [line.start + at, away];
    }
    return nearest;
  }

  /** The smallest offset in the part that passes the test, its end when none does. All after it pass too. */
  #firstOffset({ start, end }: Part, passes: (offset: number) => boolean): number {
    let low = start;
    let high = end;
    while (low < high) {
      const at = (low + high) >> 1;
      if (passes(at)) high = at;
      else low = at + 1;
    }
    return low;
  }

  #pieceAt(offset: number): Piece | undefined {
    return this.#piecesBetween(offset, offset + 1)[0];
  }

  #piecesBetween(from: number, to: number): Piece[] {
    const found: Piece[] = [];
    for (const { start: at, text, pieces } of this.#stretches) {
      if (at + text.length <= from) continue;
      if (at >= to) break;
      for (const { start, end, node } of pieces) {
        if (from < at + end && at + start < to) found.push({ start: at + start, end: at + end, node });
      }
    }
    return found;
  }

  #characterBox(offset: number): DOMRect | undefined {
    const piece = this.#pieceAt(offset);
    return piece && boxesIn(piece, offset, offset + 1)[0];
  }

  /**
   * An offset can have two places for the caret. At a line's break, the one on the new line is chosen; beside a word
   * against the block's direction, the one at the word, but only while somebody writes that.
   */
  #chosen(places: readonly DOMRect[], offset: number, isWritten: boolean): DOMRect | undefined {
    const next = this.#characterBox(offset);
    const onLine = next ? places.filter((place) => sameLine(place, next)) : places;
    const [before, after] = [this.#runsAgainst(offset - 1), this.#runsAgainst(offset)];
    const word = after ? next : before ? this.#characterBox(offset - 1) : undefined;
    if (!word || onLine.length < 2) return onLine.at(-1);
    const x = after === (this.#direction === 'rtl') ? word.left : word.right;
    const byDistance = onLine.toSorted((a, b) => Math.abs(a.left - x) - Math.abs(b.left - x));
    return byDistance.at(isWritten ? 0 : -1);
  }

  /** At the edge of a line, beside a word against the block's direction, the caret goes to the line's own edge. */
  #besideLine(offset: number): DOMRect | undefined {
    const [isBefore, isNext] = [this.#runsAgainst(offset - 1), this.#runsAgainst(offset)];
    if (isBefore === isNext && !isNext) return undefined;
    const [before, next] = [offset - 1, offset].map((at) =>
      /[^\n]/.test(this.#text.charAt(at)) ? this.#characterBox(at) : undefined,
    );
    if (isNext && next && !(before && sameLine(before, next))) return this.#edge(this.#lineOf(next), 'start');
    return isBefore && before && !next ? this.#edge(this.#lineOf(before), 'end') : undefined;
  }

  /** All letters on the line of this one. */
  #lineOf(letter: DOMRect): DOMRect {
    return this.#piecesBetween(0, this.#text.length)
      .flatMap((piece) => boxesIn(piece, piece.start, piece.end))
      .filter((box) => box.width > 0 && sameLine(box, letter))
      .reduce(union, letter);
  }

  #runsAgainst(offset: number): boolean {
    const character = this.#text.charAt(offset);
    // Numbers run from left to right in every text.
    const found = /[0-9]/.test(character) ? 'ltr' : detectTextDirection(character);
    return found !== null && found !== this.#direction;
  }

  /** Empty behind a final line break, and in an empty text. */
  #caretPlaces(offset: number): DOMRect[] {
    const piece = this.#pieceAt(offset) ?? this.#pieceAt(this.#text.length - 1);
    if (!piece) return [];
    if (piece.node instanceof Text) {
      const range = document.createRange();
      range.setStart(piece.node, offset - piece.start);
      return [...range.getClientRects()];
    }
    return [this.#edge(piece.node.getBoundingClientRect(), offset < piece.end ? 'start' : 'end')];
  }

  /** WebKit knows no place behind the last letter where a line holds words of both directions. */
  #behindAll(): DOMRect {
    const last = this.#text.length - 1;
    const letter = /[^\n]/.test(this.#text.charAt(last)) ? this.#characterBox(last) : undefined;
    if (!letter) return this.#openEnd();
    return this.#edge(letter, this.#runsAgainst(last) ? 'start' : 'end');
  }

  #openEnd(): DOMRect {
    const lineBreak = this.#element.querySelector(':scope > br:last-of-type');
    return this.#edge((lineBreak ?? this.#element).getBoundingClientRect(), 'start');
  }

  #edge({ left, right, top, height }: DOMRect, side: 'start' | 'end'): DOMRect {
    return new DOMRect((side === 'start') === (this.#direction === 'ltr') ? left : right, top, 0, height);
  }

  #lineHigh(box: DOMRect): DOMRect {
    const height = Math.max(this.#lineHeight, box.height);
    return new DOMRect(box.left, box.top + (box.height - height) / 2, box.width, height);
  }
}

/** The text in one child of the element, such as a few lines of code. The pieces count from its start. */
interface Stretch {
  readonly start: number;
  readonly text: string;
  readonly pieces: readonly Piece[];
}

/**
 * Whole lines, in an element that the browser passes over while it is off the screen. What it then says of the
 * letters in there doesn't fit the letters elsewhere, so nothing is looked for across parts.
 */
interface Part {
  readonly start: number;
  readonly end: number;
  readonly element: Element;
}

interface DrawnText {
  readonly text: string;
  readonly stretches: readonly Stretch[];
  /** A text that isn't drawn in such elements is one part. The end counts as a place, too. */
  readonly parts: readonly Part[];
}

/**
 * Code has thousands of pieces, and each key asks for them several times. So what has been read of an element
 * holds until it changes, and then only the lines around the change are read again.
 */
let watched: HTMLElement | null = null;
let latest: DrawnText | null = null;
let known = new WeakMap<Node, Stretch>();
let changes: MutationObserver | null = null;

function drawnTextOf(element: HTMLElement): DrawnText {
  changes ??= new MutationObserver(forget);
  if (watched === element) {
    forget(changes.takeRecords());
  } else {
    changes.disconnect();
    changes.observe(element, { subtree: true, childList: true, characterData: true, attributes: true });
    watched = element;
    latest = null;
    known = new WeakMap();
  }
  latest ??= readText(element);
  return latest;
}

function forget(records: readonly MutationRecord[]): void {
  for (const { target, removedNodes } of records) {
    latest = null;
    for (const node of removedNodes) known.delete(node);
    let child: Node | null = target;
    while (child && child.parentNode !== watched) child = child.parentNode;
    if (child) known.delete(child);
  }
}

function readText(element: HTMLElement): DrawnText {
  const isInParts = element.firstChild instanceof HTMLDivElement;
  const stretches: Stretch[] = [];
  const parts: Part[] = [];
  let text = '';
  for (let child = element.firstChild; child; child = child.nextSibling) {
    const stretch = { ...(known.get(child) ?? readStretch(child)), start: text.length };
    known.set(child, stretch);
    stretches.push(stretch);
    text += stretch.text;
    if (isInParts) parts.push({ start: stretch.start, end: text.length, element: child as Element });
  }
  const last = parts.pop() ?? { start: 0, element };
  parts.push({ ...last, end: text.length + 1 });
  return { stretches, parts, text };
}

function readStretch(child: Node): Stretch {
  const pieces: Piece[] = [];
  let text = '';
  const add = (node: Text | Element, part: string) => {
    if (part) pieces.push({ start: text.length, end: text.length + part.length, node });
    text += part;
  };
  // `dataset` would take most of the time.
  const read = (node: Node) => {
    if (node.nodeType === Node.TEXT_NODE) add(node as Text, (node as Text).data);
    else if (!(node instanceof HTMLElement) || node.hasAttribute('data-outside-text')) return;
    else if (node.hasAttribute('data-text-length')) {
      add(node, '\ufffc'.repeat(Number(node.dataset.textLength)));
    } else for (let inner = node.firstChild; inner; inner = inner.nextSibling) read(inner);
  };
  read(child);
  return { start: 0, pieces, text };
}

function boxesIn({ node, start, end }: Piece, from: number, to: number): DOMRect[] {
  if (!(node instanceof Text)) return [node.getBoundingClientRect()];
  const range = document.createRange();
  range.setStart(node, Math.max(from, start) - start);
  range.setEnd(node, Math.min(to, end) - start);
  return [...range.getClientRects()];
}

const boxOf = ({ element }: Part) => element.getBoundingClientRect();

function isNearScreen(part: Part): boolean {
  const { top, bottom } = boxOf(part);
  return bottom > -window.innerHeight && top < 2 * window.innerHeight;
}

const middle = (box: DOMRect) => (box.top + box.bottom) / 2;

/** Letters of different sizes stand at different heights on one line. */
const sameLine = (a: DOMRect, b: DOMRect) =>
  (a.top < middle(b) && middle(b) < a.bottom) || (b.top < middle(a) && middle(a) < b.bottom);

const areNeighbours = (a: DOMRect, b: DOMRect) =>
  Math.abs(a.right - b.left) < 1 || Math.abs(b.right - a.left) < 1;

function union(a: DOMRect, b: DOMRect): DOMRect {
  const left = Math.min(a.left, b.left);
  const top = Math.min(a.top, b.top);
  return new DOMRect(left, top, Math.max(a.right, b.right) - left, Math.max(a.bottom, b.bottom) - top);
}
