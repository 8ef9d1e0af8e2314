import { useEffect, useState } from 'react';

/** A scroll that comes later than this begins anew. */
const longestPause = 200;

/** How fast a list moves under something that is held at its edge: the longer, the faster. Times in milliseconds. */
export class EdgePace {
  #start = 0;
  #last = Number.NEGATIVE_INFINITY;

  scrolled(now: number): void {
    if (now - this.#last > longestPause) this.#start = now;
    this.#last = now;
  }

  accelerationAt(now: number): number {
    const held = now - this.#last > longestPause ? 0 : now - this.#start;
    return Math.min(60, Math.round(10 + held / 100));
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
    get acceleration() {
      return pace.accelerationAt(performance.now());
    },
  }));
  return options;
}
