import { type TouchEvent, useRef } from 'react';

/** So long a finger rests, in milliseconds, and so far it may tremble. */
const longPress = 400;
const tremble = 8;

/**
 * For a `TapArea` that does one thing when it is tapped and another when it is held: hears of a finger that has
 * rested on it and lets go, as a phone shows no keyboard before, and of the second mouse button.
 */
export function useHold(onHeld: () => void) {
  const start = useRef<{ time: number; x: number; y: number }>(undefined);
  return {
    onTouchStart: ({ touches, timeStamp }: TouchEvent) => {
      const touch = touches[0]!;
      start.current =
        touches.length === 1 ? { time: timeStamp, x: touch.clientX, y: touch.clientY } : undefined;
    },
    onTouchMove: ({ touches }: TouchEvent) => {
      const { x = 0, y = 0 } = start.current ?? {};
      if (Math.hypot(touches[0]!.clientX - x, touches[0]!.clientY - y) > tremble) start.current = undefined;
    },
    onTouchEnd: (event: TouchEvent) => {
      const isHeld = start.current && event.timeStamp - start.current.time >= longPress;
      start.current = undefined;
      if (!isHeld) return;
      // It isn't a tap any more.
      event.preventDefault();
      onHeld();
    },
    onSecondaryTap: () => {
      // Some phones tell of a finger that rests by this, too.
      if (!start.current) onHeld();
    },
  };
}
