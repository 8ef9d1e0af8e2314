import { type TouchEvent, useRef } from 'react';
import { giveHaptic } from '~/platform/haptics.ts';

/** So long a finger rests on what it holds, in milliseconds: shorter than the browser's own long press. */
export const longPress = 400;
/** So far it may tremble. */
const tremble = 8;

interface Touch {
  readonly x: number;
  readonly y: number;
  readonly timer: ReturnType<typeof setTimeout>;
  isHeld: boolean;
}

/**
 * For a `TapArea` that does one thing when it is tapped and another when it is held: hears of a finger that has
 * rested on it and lets go, as a phone shows no keyboard before, and of the second mouse button.
 */
export function useHold(onHeld: () => void) {
  const touch = useRef<Touch>(undefined);
  const end = () => {
    clearTimeout(touch.current?.timer);
    touch.current = undefined;
  };
  return {
    onTouchStart: ({ touches }: TouchEvent) => {
      end();
      if (touches.length > 1) return;
      const rest = () => {
        began.isHeld = true;
        giveHaptic('impact');
      };
      const { clientX: x, clientY: y } = touches[0]!;
      const began: Touch = { x, y, timer: setTimeout(rest, longPress), isHeld: false };
      touch.current = began;
    },
    onTouchMove: ({ touches }: TouchEvent) => {
      const { x = 0, y = 0 } = touch.current ?? {};
      if (Math.hypot(touches[0]!.clientX - x, touches[0]!.clientY - y) > tremble) end();
    },
    onTouchCancel: end,
    onTouchEnd: (event: TouchEvent) => {
      const isHeld = touch.current?.isHeld;
      end();
      if (!isHeld) return;
      // It isn't a tap any more.
      event.preventDefault();
      onHeld();
    },
    onSecondaryTap: () => {
      // Some phones tell of a finger that rests by this, too.
      if (!touch.current) onHeld();
    },
  };
}
