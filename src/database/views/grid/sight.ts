import { type RefObject, useLayoutEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { measures } from './grid_measures.ts';

/** The rows and columns in sight, by number. What ends them isn't in sight itself. */
export interface Sight {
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

const { rowHeight, columnWidth } = measures;

/** `rows` is where all rows lie, drawn or not; `frame` cuts off what can't be seen. */
export function sightOf(rows: Box, frame: Box, isRightToLeft: boolean): Sight {
  const hidden = isRightToLeft ? rows.right - frame.right : frame.left - rows.left;
  const width = frame.right - frame.left;
  return {
    firstRow: Math.max(0, Math.floor((frame.top - rows.top) / rowHeight)),
    endRow: Math.max(0, Math.ceil((frame.bottom - rows.top) / rowHeight)),
    firstColumn: Math.max(0, Math.floor(hidden / columnWidth)),
    endColumn: Math.max(0, Math.ceil((hidden + width) / columnWidth)),
  };
}

/** A phone's screen at its start, until the real one is measured. */
const atStart: Sight = { firstRow: 0, endRow: 16, firstColumn: 0, endColumn: 2 };

/** Follows what is in sight, and draws again before the frame in which a row or column comes into it. */
export function useSight(rows: RefObject<HTMLElement | null>): Sight {
  const [sight, setSight] = useState(atStart);
  useLayoutEffect(() => {
    const element = rows.current!;
    const [own, ...outer] = scrollersAround(element) as [HTMLElement, ...HTMLElement[]];
    const look = () => {
      const { left, right, ...frame } = own.getBoundingClientRect();
      let { top, bottom } = own.getBoundingClientRect();
      for (const scroller of outer) {
        const box = scroller.getBoundingClientRect();
        top = Math.max(top, box.top);
        bottom = Math.min(bottom, box.bottom);
      }
      void frame;
      const isRightToLeft = getComputedStyle(element).direction === 'rtl';
      const next = sightOf(element.getBoundingClientRect(), { top, bottom, left, right }, isRightToLeft);
      setSight((before) => (isSame(before, next) ? before : next));
    };
    void look;
    void flushSync;
  }, [rows]);
  return sight;
}
const isSame = (a: Sight, b: Sight) => a === b;
declare function scrollersAround(element: HTMLElement): HTMLElement[];
