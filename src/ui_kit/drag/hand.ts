import type { CollisionDetection, DragMoveEvent, KeyboardCoordinateGetter } from '@dnd-kit/core';
import type { ReactNode } from 'react';
import { flushSync } from 'react-dom';
import { lineUnder, type Move, type Place, placeOn, type ReorderLine, stepWith } from './reorder_move.ts';

/** What an item tells the hand that lifts it. */
export interface ItemData {
  readonly kind: string;
  readonly list: string;
  readonly id: string;
  /** What a screen reader calls it. */
  readonly nameOf: () => string;
  /** Draws what follows the finger. Without it the item itself does. */
  readonly draw?: () => ReactNode;
  /** A finger has rested on the item, there, and let go of it without moving it. */
  readonly onHeld?: ((place: Element) => void) | undefined;
  readonly element: { readonly current: HTMLElement | null };
}

/** An item that has been put down. */
export interface Moved {
  readonly kind: string;
  readonly id: string;
  readonly from: Place;
  readonly to: Place;
  /** The item whose place it takes; undefined behind the last one. */
  readonly insteadOf: string | undefined;
}

/** Lifts an item, carries it from place to place and puts it down, in all lists of an area. */
export class Hand {
  /** The newest move, before it is drawn and after it has ended: the announcements come late. */
  move: Move | undefined;
  /** The element that was lifted last. */
  held: Element | undefined;
  readonly #lines = new Set<{ readonly current: ReorderLine }>();

  constructor(
    private readonly show: (move: Move) => void,
    private readonly keepsLists: boolean,
  ) {}

  /** Lists enter themselves, and leave with the function that they get. */
  enter(line: { readonly current: ReorderLine }): () => void {
    this.#lines.add(line);
    return () => void this.#lines.delete(line);
  }

  lineOf({ kind }: { readonly kind: string }, list: string): ReorderLine | undefined {
    return this.#linesOf(kind).find((line) => line.list === list);
  }

  #linesOf(kind: string): readonly ReorderLine[] {
    return [...this.#lines].flatMap(({ current }) => (current.kind === kind ? current : []));
  }

  /** The list in which the held thing has to stay. Undefined when it can be moved to others. */
  get ownLine(): ReorderLine | undefined {
    return this.move && this.keepsLists ? this.lineOf(this.move, this.move.to.list) : undefined;
  }

  /** The direction in which it moves in that list. */
  get axis(): 'x' | 'y' | undefined {
    return this.ownLine && (this.ownLine.isHorizontal ? 'x' : 'y');
  }

  /** The columns of a board, whose cards go both ways. */
  get columns(): HTMLElement | undefined {
    if (this.keepsLists) return undefined;
    return [...this.#lines].find(({ current }) => current.isHorizontal)?.current.element;
  }

  lift({ kind, list, id, element }: ItemData): void {
    const from = { list, index: this.lineOf({ kind }, list)!.ids.indexOf(id) };
    this.held = element.current!;
    // It may still be gliding to where it was put down before.
    for (const animation of element.current!.getAnimations()) animation.finish();
    const { width, height } = element.current!.getBoundingClientRect();
    this.#change({ kind, id, from, to: from, width, height });
  }

  #change(move: Move): void {
    this.move = move;
    this.show(move);
  }

  #carryTo(to: Place | undefined): void {
    const { move } = this;
    if (move && to && !isSame(move.to, to)) this.#change({ ...move, to });
  }

  /** Says which list lies under what is held. */
  readonly findLine: CollisionDetection = ({ active, pointerCoordinates, collisionRect }) => {
    const { left, top, width, height } = collisionRect;
    const point = pointerCoordinates ?? { x: left + width / 2, y: top + height / 2 };
    const line = lineUnder(point, this.#linesOf((active.data.current as ItemData).kind));
    return line ? [{ id: line.list, data: { line, finger: pointerCoordinates } }] : [];
  };

  follow({ active, collisions }: DragMoveEvent): void {
    const edges = active.rect.current.translated;
    const line: ReorderLine | undefined = collisions?.[0]?.data?.line;
    if (line && edges && this.move) this.#carryTo(placeOn(line, this.move, edges));
  }

  /** An arrow key takes the item to its next place, which it then lies on. */
  readonly step: KeyboardCoordinateGetter = (event) => {
    const { move } = this;
    const from = move && this.#roomOf(move);
    const to = from && stepWith(event.code, move, this.#linesOf(move.kind), from.getBoundingClientRect());
    if (!to) return undefined;
    event.preventDefault();
    flushSync(() => this.#carryTo(to));
    const room = this.#roomOf({ ...move, to });
    room?.scrollIntoView({
      block: this.axis === 'x' ? 'nearest' : 'center',
      inline: this.axis === 'y' ? 'nearest' : 'center',
    });
    const edges = room?.getBoundingClientRect();
    return edges && { x: edges.left, y: edges.top };
  };

  /** The room that the others make for what is lifted. */
  #roomOf(move: Move): Element | null | undefined {
    return this.lineOf(move, move.to.list)?.element.querySelector(':scope > [data-room]');
  }

  /** Says where the item has come to lie; undefined where nothing changes. */
  putDown(): Moved | undefined {
    if (!this.move) return undefined;
    const { kind, id, from, to } = this.move;
    const idsOf = (list: string) => this.lineOf({ kind }, list)?.ids ?? [];
    const index = idsOf(from.list).indexOf(id);
    // Somebody has taken it away meanwhile.
    if (index < 0) return undefined;
    const others = idsOf(to.list);
    const place = Math.min(to.index, from.list === to.list ? others.length - 1 : others.length);
    if (from.list === to.list && place === index) return undefined;
    return {
      kind,
      id,
      from: { list: from.list, index },
      to: { list: to.list, index: place },
      insteadOf: others[place],
    };
  }

  /** It goes back to where it was. */
  cancel(): void {
    this.move = undefined;
  }
}

export const isSame = (a: Place, b: Place): boolean => a.list === b.list && a.index === b.index;
