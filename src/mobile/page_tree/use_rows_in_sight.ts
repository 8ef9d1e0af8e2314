import { type RefObject, useEffect, useState } from 'react';

/** The rows to draw: from `first` up to but without `end`. */
interface RowsInSight {
  readonly first: number;
  readonly end: number;
}

/** Rows drawn above and below the screen, so that a fast finger doesn't outrun them. */
const spare = 8;

/** Which rows of a long list, all of one height, are on screen. The list lies in any element that scrolls. */
export function useRowsInSight(
  list: RefObject<HTMLElement | null>,
  rowHeight: number,
  count: number,
): RowsInSight {
  const [sight, setSight] = useState<RowsInSight>({ first: 0, end: 30 });
  useEffect(() => {
    const element = list.current!;
    const measure = () => {
      // Hidden with its tab, it keeps what it shows.
      if (element.offsetParent === null) return;
      const above = -element.getBoundingClientRect().top;
      const first = Math.floor(above / rowHeight) - spare;
      const end = Math.ceil((above + window.innerHeight) / rowHeight) + spare;
      // Moves by several rows at a time: most steps of the scrolling then draw nothing.
      const step = spare / 2;
      const next = { first: Math.floor(first / step) * step, end: Math.ceil(end / step) * step };
      setSight((now) => (now.first === next.first && now.end === next.end ? now : next));
    };
    measure();
    document.addEventListener('scroll', measure, { capture: true, passive: true });
    window.addEventListener('resize', measure);
    return () => {
      document.removeEventListener('scroll', measure, true);
      window.removeEventListener('resize', measure);
    };
  }, [list, rowHeight]);
  return { first: Math.min(Math.max(0, sight.first), count), end: Math.min(sight.end, count) };
}
