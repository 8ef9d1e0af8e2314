import { type RefObject, useEffect, useLayoutEffect, useState } from 'react';
import { softKeyboard, watchSoftKeyboard } from '~/platform/soft_keyboard.ts';
import { useKeyboardInset } from './keyboard_inset.ts';

/** How much the keyboard covered when it was last called. Undefined until it was. */
let lastCovered: number | undefined;

/** By then it is up, or it isn't coming: somebody writes on real keys. */
const longestWay = 500;

interface KeyboardPlace {
  /** The room to leave for the keyboard. */
  readonly inset: number;
  /** It is on its way for the first time, and nobody knows how high it will be. */
  readonly isUnknown: boolean;
}

/**
 * The room for a keyboard that a text field in the element has called. It is kept from the first moment, so
 * that both come up together: browsers tell of the keyboard only when it is there.
 */
export function useKeyboardPlace(element: RefObject<HTMLElement | null>): KeyboardPlace {
  const covered = useKeyboardInset();
  const [isCalled, setCalled] = useState(false);

  useLayoutEffect(() => {
    const around = element.current!;
    const look = () => {
      const { activeElement } = document;
      const isText = activeElement?.matches('input, textarea') && around.contains(activeElement);
      if (isText && softKeyboard().height === 0 && matchMedia('(pointer: coarse)').matches) setCalled(true);
    };
    look();
    around.addEventListener('focusin', look);
    return () => around.removeEventListener('focusin', look);
  }, [element]);

  useEffect(() => {
    if (!isCalled) return;
    const arrive = () => {
      lastCovered = softKeyboard().covered;
      setCalled(false);
    };
    const timer = setTimeout(arrive, longestWay);
    const stop = watchSoftKeyboard(({ height }) => height > 0 && arrive());
    return () => {
      clearTimeout(timer);
      stop();
    };
  }, [isCalled]);

  return {
    inset: isCalled ? (lastCovered ?? 0) : covered,
    isUnknown: isCalled && lastCovered === undefined,
  };
}
