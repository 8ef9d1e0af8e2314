import { useLayoutEffect, useRef } from 'react';
import { ProgressRing } from './progress_ring.tsx';
import css from './waiting.module.css';

/** When the wait began that has ended in this turn. */
let handedOver: number | undefined;

/**
 * Fills the place of what is on its way: for 300 ms with nothing, then with a ring. Where one wait follows
 * another, as for a page's program and then for its text, the ring goes on as if they were one.
 */
export function Waiting() {
  const place = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const began = handedOver ?? Number(document.timeline.currentTime);
    for (const animation of place.current!.getAnimations({ subtree: true })) animation.startTime = began;
    return () => {
      handedOver = began;
      setTimeout(() => {
        handedOver = undefined;
      });
    };
  }, []);
  return (
    <div ref={place} className={css.waiting} data-waiting>
      <ProgressRing />
    </div>
  );
}
