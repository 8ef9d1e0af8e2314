import { type RefObject, useLayoutEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { isReversed } from '../elements/is_reversed.ts';
import { scrollersAround } from '../elements/scrollers_around.ts';
import { type Pace, type Stretch, stretchBetween } from './stretch.ts';

/** The ways in which a list is longer than what is in sight, with their paces. */
interface Paces {
  readonly x?: Pace;
  readonly y?: Pace;
}

interface Sight {
  readonly x: Stretch;
  readonly y: Stretch;
}

/**
 * Tells which part of a long list to draw. What comes into sight is drawn before the next frame, and where something
 * above turns out longer than it was taken for, what is in sight stays in its place. Sideways, where all things are
 * equally wide, nothing is corrected: that would stop a browser on its way to a column's edge.
 */
export function useSight(list: RefObject<HTMLElement | null>, paces: Paces): Sight {
  // The real size is known once the list stands.
  const [sight, setSight] = useState<Sight>(() => ({
    x: { from: 0, to: window.innerWidth },
    y: { from: 0, to: window.innerHeight },
  }));
  const latest = useRef(paces);
  latest.current = paces;
  useLayoutEffect(() => {
    const element = list.current!;
    const scrollers = scrollersAround(element);
    let shown: Sight | undefined;

    const look = () => {
      const next = sightOf(element, scrollers, latest.current);
      if (!next || (shown && isSame(next.x, shown.x) && isSame(next.y, shown.y))) return;
      shown = next;
      // In a low window a list can be as long as its items, and lie in something else that scrolls.
      const scroller = scrollers.find(({ scrollHeight, clientHeight }) => scrollHeight > clientHeight);
      const anchor = latest.current.y && firstInSight(element, scroller);
      const before = anchor?.getBoundingClientRect().top;
      flushSync(() => setSight(next));
      if (!anchor?.isConnected || before === undefined) return;
      const top = anchor.getBoundingClientRect().top - before;
      if (top) scroller?.scrollBy({ top });
    };
    // Inside React's own work nothing can be drawn at once.
    const sizes = new ResizeObserver(look);
    const [nearest, ...others] = scrollers;
    if (nearest) sizes.observe(nearest);
    // A list within a list comes while the browser tells of sizes: of what lies around both it would tell too late.
    const next = requestAnimationFrame(() => {
      for (const scroller of others) sizes.observe(scroller);
    });
    for (const scroller of scrollers) scroller.addEventListener('scroll', look, { passive: true });
    return () => {
      cancelAnimationFrame(next);
      sizes.disconnect();
      for (const scroller of scrollers) scroller.removeEventListener('scroll', look);
    };
  }, [list]);
  return sight;
}

const nothing: Stretch = { from: 0, to: 0 };

const isSame = (a: Stretch, b: Stretch) => a.from === b.from && a.to === b.to;

/** Undefined for what isn't shown at all, such as a hidden tab: it keeps what it has. */
function sightOf(
  element: HTMLElement,
  scrollers: readonly HTMLElement[],
  { x, y }: Paces,
): Sight | undefined {
  if (element.offsetParent === null) return undefined;
  // The window doesn't count: a sheet that is still on its way up lies below it.
  const boxes = scrollers.map((scroller) => scroller.getBoundingClientRect());
  const list = element.getBoundingClientRect();
  const left = Math.max(...boxes.map(({ left }) => left));
  const right = Math.min(...boxes.map(({ right }) => right));
  const top = Math.max(...boxes.map(({ top }) => top));
  const bottom = Math.min(...boxes.map(({ bottom }) => bottom));
  return {
    x: !x
      ? nothing
      : isReversed()
        ? stretchBetween(-list.right, -right, -left, x)
        : stretchBetween(list.left, left, right, x),
    y: y ? stretchBetween(list.top, top, bottom, y) : nothing,
  };
}

/** What is held hangs on the finger: it doesn't tell whether the list has moved. */
function firstInSight(list: HTMLElement, scroller: HTMLElement | undefined): Element | undefined {
  const { left, top } = scroller?.getBoundingClientRect() ?? { left: 0, top: 0 };
  return [...list.children].find((item) => {
    const { right, bottom } = item.getBoundingClientRect();
    return right > left && bottom > top && !item.hasAttribute('data-lifted');
  });
}
