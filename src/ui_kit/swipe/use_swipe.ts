import { type RefObject, useCallback, useEffect, useRef, useState } from 'react';

/** A press this long means something else, such as lifting the row. */
const longestPress = 250;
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
      if (width > 0) return;
      await Promise.allSettled(element.getAnimations().map((animation) => animation.finished));
      if (rest.current === 0 && element.dataset.pulled === undefined) setIsOut(false);
    },
    [row],
  );
  const close = useCallback(() => void settle(0), [settle]);

  useEffect(() => {
    const element = row.current!;
    let press: { id: number; x: number; y: number; time: number } | undefined;
    let pull: { lastX: number; lastTime: number; speed: number } | undefined;
    const side = () => (getComputedStyle(element).direction === 'rtl' ? -1 : 1);
    const greatest = () => element.offsetWidth * share;

    const onDown = (event: PointerEvent) => {
      if (!event.isPrimary || event.pointerType === 'mouse') return;
      press = { id: event.pointerId, x: event.clientX, y: event.clientY, time: event.timeStamp };
    };
    const onMove = (event: PointerEvent) => {
      if (event.pointerId !== press?.id) return;
      const along = (press.x - event.clientX) * side();
      if (!pull) {
        const across = Math.abs(event.clientY - press.y);
        if (Math.abs(along) < 6 && across < 6) return;
        const isSwipe = Math.abs(along) > across && event.timeStamp - press.time < longestPress;
        if (!isSwipe || (along < 0 && rest.current === 0)) {
          press = undefined;
          return;
        }
        if (closeOther !== close) closeOther?.();
        closeOther = close;
        pull = { lastX: event.clientX, lastTime: event.timeStamp, speed: 0 };
        element.dataset.pulled = '';
        element.setPointerCapture(event.pointerId);
        setIsOut(true);
      }
      const time = event.timeStamp - pull.lastTime;
      if (time > 0) pull.speed = ((pull.lastX - event.clientX) * side()) / time;
      pull.lastX = event.clientX;
      pull.lastTime = event.timeStamp;
      const width = Math.min(Math.max(rest.current + along, 0), greatest());
      element.style.setProperty('--swiped', `${width}px`);
    };
    const onEnd = (event: PointerEvent) => {
      if (event.pointerId !== press?.id) return;
      press = undefined;
      if (!pull) return;
      const { speed } = pull;
      pull = undefined;
      const width = Number.parseFloat(element.style.getPropertyValue('--swiped')) || 0;
      const isOpening = Math.abs(speed) > quick ? speed > 0 : width > greatest() / 2;
      void settle(isOpening ? greatest() : 0);
    };
    // A browser that has the movement as well takes a tap soon after a quick one for the end of it.
    const onTouchMove = (event: TouchEvent) => {
      if (pull && event.cancelable) event.preventDefault();
    };
    element.addEventListener('pointerdown', onDown);
    element.addEventListener('pointermove', onMove);
    element.addEventListener('pointerup', onEnd);
    element.addEventListener('pointercancel', onEnd);
    element.addEventListener('touchmove', onTouchMove, { passive: false });
    return () => {
      element.removeEventListener('pointerdown', onDown);
      element.removeEventListener('pointermove', onMove);
      element.removeEventListener('pointerup', onEnd);
      element.removeEventListener('pointercancel', onEnd);
      element.removeEventListener('touchmove', onTouchMove);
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
