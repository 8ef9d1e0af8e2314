import { type RefObject, useLayoutEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { scrollersAround } from '~/ui_kit/elements/scrollers_around.ts';
import { measures } from './grid_measures.ts';

/** The rows and columns in sight, by number. Those that end them are out of sight. */
interface Sight {
  readonly firstRow: number;
  readonly endRow: number;
  readonly firstColumn: number;
  readonly endColumn: number;
}

interface Box {
  readonly top: number;
  readonly bottom: number;
  readonly left: number;
  readonly right: number;
}

/** `rows` is where all rows lie, drawn or not; what is outside of the frame can't be seen. */
export function sightOf(rows: Box, frame: Box, isRightToLeft = false): Sight {
  const { rowHeight, columnWidth } = measures;
  const start = isRightToLeft ? rows.right - frame.right : frame.left - rows.left;
  const end = start + frame.right - frame.left;
  return {
    firstRow: Math.max(0, Math.floor((frame.top - rows.top) / rowHeight)),
    endRow: Math.max(0, Math.ceil((frame.bottom - rows.top) / rowHeight)),
    firstColumn: Math.max(0, Math.floor(start / columnWidth)),
    endColumn: Math.max(0, Math.ceil(end / columnWidth)),
  };
}

/** What a phone shows first; the real size is known once the grid stands. */
const atStart: Sight = { firstRow: 0, endRow: 15, firstColumn: 0, endColumn: 2 };

/** Follows what is in sight. What comes into it is drawn before the next frame. */
export function useSight(rows: RefObject<HTMLElement | null>): Sight {
  const [sight, setSight] = useState(atStart);
  useLayoutEffect(() => {
    const element = rows.current!;
    const isRightToLeft = getComputedStyle(element).direction === 'rtl';
    const scrollers = scrollersAround(element);
    const look = () => {
      const next = sightOf(element.getBoundingClientRect(), frameOf(scrollers), isRightToLeft);
      setSight((before) => (isSame(before, next) ? before : next));
    };
    const lookAtOnce = () => flushSync(look);
    look();
    const sizes = new ResizeObserver(look);
    for (const scroller of scrollers) {
      sizes.observe(scroller);
      scroller.addEventListener('scroll', lookAtOnce, { passive: true });
    }
    return () => {
      sizes.disconnect();
      for (const scroller of scrollers) scroller.removeEventListener('scroll', lookAtOnce);
    };
  }, [rows]);
  return sight;
}

const isSame = (a: Sight, b: Sight) =>
  a.firstRow === b.firstRow &&
  a.endRow === b.endRow &&
  a.firstColumn === b.firstColumn &&
  a.endColumn === b.endColumn;

/** The grid's own scroller comes first; in a document there is the document's, too. */
function frameOf(scrollers: readonly HTMLElement[]): Box {
  const [own, ...outer] = scrollers.map((scroller) => scroller.getBoundingClientRect());
  const { left = 0, right = 0 } = own ?? {};
  const all = own ? [own, ...outer] : [];
  return {
    left,
    right,
    top: Math.max(...all.map(({ top }) => top)),
    bottom: Math.min(...all.map(({ bottom }) => bottom)),
  };
}
