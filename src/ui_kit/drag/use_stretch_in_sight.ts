import { type RefObject, useLayoutEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { scrollersAround } from '../elements/scrollers_around.ts';
import { isReversed } from './reorder_move.ts';

/** A stretch of a list, counted from its start. */
export interface Stretch {
  readonly from: number;
  readonly to: number;
}

/** What is drawn first; the real size is known once the list stands. */
const atStart: Stretch = { from: 0, to: 800 };

/**
 * Follows the part of a long list that is in sight, with half as much on either side, so that a fast finger doesn't
 * outrun it. Where something above turns out longer than it was taken for, what is in sight stays in its place.
 */
export function useStretchInSight(list: RefObject<HTMLElement | null>, isHorizontal: boolean): Stretch {
  const [stretch, setStretch] = useState(atStart);
  useLayoutEffect(() => {
    const element = list.current!;
    const scrollers = scrollersAround(element);
    let shown = atStart;

    const look = () => {
      const next = stretchInSight(element, scrollers, isHorizontal);
      if (!next || (next.from === shown.from && next.to === shown.to)) return;
      shown = next;
      const anchor = firstInSight(element, scrollers[0], isHorizontal);
      const before = anchor && startOf(anchor, isHorizontal);
      flushSync(() => setStretch(next));
      if (!anchor?.isConnected || before === undefined) return;
      const moved = startOf(anchor, isHorizontal) - before;
      if (moved) scrollers[0]?.scrollBy(isHorizontal ? { left: moved } : { top: moved });
    };
    const scrolled = () => look();
    // Inside React's own work nothing can be drawn at once.
    const sizes = new ResizeObserver(look);
    for (const scroller of scrollers) {
      sizes.observe(scroller);
      scroller.addEventListener('scroll', scrolled, { passive: true });
    }
    return () => {
      sizes.disconnect();
      for (const scroller of scrollers) scroller.removeEventListener('scroll', scrolled);
    };
  }, [list, isHorizontal]);
  return stretch;
}

/** Undefined for what isn't shown at all, such as a hidden tab: it keeps what it has. */
function stretchInSight(
  element: HTMLElement,
  scrollers: readonly HTMLElement[],
  isHorizontal: boolean,
): Stretch | undefined {
  if (element.offsetParent === null) return undefined;
  // The window doesn't count: a sheet that is still on its way up lies below it.
  const boxes = scrollers.map((scroller) => scroller.getBoundingClientRect());
  const all = element.getBoundingClientRect();
  const [start, end] = isHorizontal
    ? [Math.max(...boxes.map(({ left }) => left)), Math.min(...boxes.map(({ right }) => right))]
    : [Math.max(...boxes.map(({ top }) => top)), Math.min(...boxes.map(({ bottom }) => bottom))];
  const length = Math.max(0, end - start);
  const from = isHorizontal ? (isReversed() ? all.right - end : start - all.left) : start - all.top;
  // In steps, so that most of the scrolling draws nothing.
  const step = Math.max(100, length / 4);
  return {
    from: Math.floor((from - length / 2) / step) * step,
    to: Math.ceil((from + length * 1.5) / step) * step,
  };
}

const startOf = (element: Element, isHorizontal: boolean) => {
  const { left, top } = element.getBoundingClientRect();
  return isHorizontal ? left : top;
};

function firstInSight(
  list: HTMLElement,
  scroller: HTMLElement | undefined,
  isHorizontal: boolean,
): Element | undefined {
  const { left, top } = scroller?.getBoundingClientRect() ?? { left: 0, top: 0 };
  return [...list.children].find((item) => {
    const { right, bottom } = item.getBoundingClientRect();
    return isHorizontal ? right > left : bottom > top;
  });
}
