import { type RefObject, useEffect, useLayoutEffect, useState } from 'react';
import { isKeyboardCalled } from '~/platform/call_keyboard.ts';
import { lastCoveredBySoftKeyboard, softKeyboard, watchSoftKeyboard } from '~/platform/soft_keyboard.ts';
import { useKeyboardInset } from './keyboard_inset.ts';

/** By then the keyboard is up, or it isn't coming. */
const longestWay = 500;
/** None came when it was last called: somebody writes on real keys. */
let hasRealKeys = false;

interface KeyboardPlace {
  /** The room to leave for the keyboard. */
  readonly inset: number;
  /** It is on its way for the first time, and nobody knows how high it will be. */
  readonly isUnknown: boolean;
}

/**
 * The room for a keyboard that a text field in the element has called. It is kept from the first moment, so
 * that both come up together: browsers tell of the keyboard only when it is there. One that was up for a text beneath is
 * on its way down, and gets none.
 */
export function useKeyboardPlace(element: RefObject<HTMLElement | null>): KeyboardPlace {
  const covered = useKeyboardInset();
  const [isCalled, setCalled] = useState(false);
  const [isLeaving, setLeaving] = useState(() => softKeyboard().height > 0 && !isKeyboardCalled());

  useLayoutEffect(() => {
    const around = element.current!;
    const look = () => {
      const { activeElement } = document;
      const isText = activeElement?.matches('input, textarea') && around.contains(activeElement);
      if (!isText) return;
      setLeaving(false);
      const isHidden = softKeyboard().height === 0 && matchMedia('(pointer: coarse)').matches;
      if (isHidden && !hasRealKeys) setCalled(true);
    };
    look();
    around.addEventListener('focusin', look);
    return () => around.removeEventListener('focusin', look);
  }, [element]);

  useEffect(() => {
    if (!isCalled) return;
    const end = () => {
      hasRealKeys = softKeyboard().height === 0;
      setCalled(false);
    };
    const timer = setTimeout(end, longestWay);
    const stop = watchSoftKeyboard(({ height }) => height > 0 && end());
    return () => {
      clearTimeout(timer);
      stop();
    };
  }, [isCalled]);

  useEffect(() => {
    if (!isLeaving) return;
    const end = () => setLeaving(false);
    const timer = setTimeout(end, longestWay);
    const stop = watchSoftKeyboard(end);
    return () => {
      clearTimeout(timer);
      stop();
    };
  }, [isLeaving]);

  useEffect(() => {
    if (covered > 0) hasRealKeys = false;
  }, [covered]);

  const expected = lastCoveredBySoftKeyboard();
  const now = isLeaving ? 0 : covered;
  return {
    inset: isCalled ? (expected ?? 0) : now,
    isUnknown: isCalled && expected === undefined,
  };
}
