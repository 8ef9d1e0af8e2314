import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react';

/**
 * Keeps the focus inside an element when what had it there is gone, such as a button that has done its only work.
 * Otherwise whoever walks with keys or a screen reader begins anew at the top of the page.
 */
export function useKeptFocus(element: RefObject<HTMLElement | null>): void {
  const isHere = useRef(false);
  useEffect(() => {
    const { current } = element;
    const entered = () => {
      isHere.current = true;
    };
    // Some browsers tell of a focus that goes with its element, others don't.
    const left = ({ target }: FocusEvent) =>
      queueMicrotask(() => {
        if ((target as Element).isConnected) isHere.current = current!.contains(document.activeElement);
      });
    current!.addEventListener('focusin', entered);
    current!.addEventListener('focusout', left);
    return () => {
      current!.removeEventListener('focusin', entered);
      current!.removeEventListener('focusout', left);
    };
  }, [element]);
  useLayoutEffect(() => {
    if (!isHere.current || document.activeElement !== document.body) return;
    element.current!.querySelector<HTMLElement>('button:not(:disabled)')?.focus({ preventScroll: true });
  });
}
