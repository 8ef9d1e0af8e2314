import { useEffect, useState } from 'react';

/** A scroll that comes later than this begins anew. */
const longestPause = 200;
/** From one step of a list to the next. Shorter ones would be so small that browsers round them off. */
const interval = 16;

/**
 * How fast a list moves under something that is held at its edge: at first so that each row can be read, then faster
 * and faster. Times in milliseconds.
 */
export class EdgePace {
  #start = 0;
  #last = Number.NEGATIVE_INFINITY;

  scrolled(now: number): void {
    if (now - this.#last > longestPause) this.#start = now;
    this.#last = now;
  }

  /** In pixels a step, at the very edge. A finger that is held beyond it gets up to three times as much. */
  accelerationAt(now: number): number {
    const seconds = now - this.#last > longestPause ? 0 : (now - this.#start) / 1000;
    return Math.min(180, Math.round(2 + 4 * seconds ** 3));
  }
}

/** Lets lists scroll while something is held near their edge: along the line in which it is kept, or else both ways. */
export function useEdgeScrolling(lineNow: () => 'x' | 'y' | undefined = () => undefined) {
  const [pace] = useState(() => new EdgePace());
  useEffect(() => {
    const scrolled = () => pace.scrolled(performance.now());
    document.addEventListener('scroll', scrolled, { capture: true, passive: true });
    return () => document.removeEventListener('scroll', scrolled, { capture: true });
  }, [pace]);
  const [options] = useState(() => ({
    // Read at each step.
    get threshold() {
      return { x: lineNow() === 'y' ? 0 : 0.12, y: lineNow() === 'x' ? 0 : 0.1 };
    },
    interval,
    get acceleration() {
      return pace.accelerationAt(performance.now());
    },
  }));
  return options;
}
