import { type RefObject, useCallback, useEffect, useRef, useState } from 'react';
import { followPull } from '../pull/follow_pull.ts';

/** A row that moves this many pixels a millisecond opens or closes, however little it has moved. */
const quick = 0.4;

/** Closes the row whose actions are out. There is one at most. */
let closeOther: (() => void) | undefined;

interface Swipe {
  /** Whether any part of the actions is in sight. */
  readonly isOut: boolean;
  readonly close: () => void;
}

/**
 * Lets a finger pull a row's actions in from its end. They come in to `share` of the row's width, and
 * leave when the person scrolls or touches anything else.
 */
export function useSwipe(row: RefObject<HTMLElement | null>, share: number): Swipe {
  const [isOut, setIsOut] = useState(false);
  /** Where the actions rest: all the way in, or gone. */
  const rest = useRef(0);

  const settle = useCallback(
    async (width: number) => {
      const element = row.current;
      if (!element) return;
      rest.current = width;
      delete element.dataset.pulled;
      element.style.setProperty('--swiped', `${width}px`);
      element.toggleAttribute('data-swiped', width > 0);
      if (width > 0) return;
      await Promise.allSettled(element.getAnimations().map((animation) => animation.finished));
      if (rest.current === 0 && element.dataset.pulled === undefined) setIsOut(false);
    },
    [row],
  );
  const close = useCallback(() => void settle(0), [settle]);

  useEffect(() => {
    const element = row.current!;
    /** Turns a movement to the right into one towards the row's end. */
    const side = () => (getComputedStyle(element).direction === 'rtl' ? 1 : -1);
    const greatest = () => element.offsetWidth * share;

    const stop = followPull(element, {
      canBegin: ({ pointerType }) => pointerType !== 'mouse',
      isPull: ({ x, y }) => Math.abs(x) > Math.abs(y) && (x * side() > 0 || rest.current > 0),
      onBegin: () => {
        if (closeOther !== close) closeOther?.();
        closeOther = close;
        setIsOut(true);
      },
      onPull: ({ x }) => {
        const width = Math.min(Math.max(rest.current + x * side(), 0), greatest());
        element.style.setProperty('--swiped', `${width}px`);
      },
      onEnd: ({ x }) => {
        const speed = x * side();
        const width = Number.parseFloat(element.style.getPropertyValue('--swiped')) || 0;
        const isOpening = Math.abs(speed) > quick ? speed > 0 : width > greatest() / 2;
        void settle(isOpening ? greatest() : 0);
      },
    });
    return () => {
      stop();
      if (closeOther === close) closeOther = undefined;
    };
  }, [row, share, settle, close]);

  useEffect(() => {
    if (!isOut) return;
    const element = row.current!;
    // A touch elsewhere only puts the actions away: it opens nothing by accident.
    const onDown = (event: PointerEvent) => {
      const target = event.target as Element;
      const isLeaving = rest.current === 0;
      if (isLeaving || target.closest('[data-swipe-actions]')) return;
      spendTap(close);
      if (!element.contains(target)) close();
    };
    window.addEventListener('pointerdown', onDown, true);
    window.addEventListener('scroll', close, true);
    return () => {
      window.removeEventListener('pointerdown', onDown, true);
      window.removeEventListener('scroll', close, true);
    };
  }, [row, isOut, close]);

  return { isOut, close };
}

/** Keeps the tap that begins now from reaching anything. */
function spendTap(instead: () => void): void {
  const onClick = (event: MouseEvent) => {
    event.stopPropagation();
    event.preventDefault();
    instead();
  };
  window.addEventListener('click', onClick, { capture: true, once: true });
  const forget = () => window.removeEventListener('click', onClick, true);
  window.addEventListener('pointerdown', forget, { capture: true, once: true });
}
