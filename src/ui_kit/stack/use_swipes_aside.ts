import { useEffect } from 'react';
import { useIsOnTop } from './use_page.ts';

/** So many elements on top are scrolled sideways. */
let count = 0;

const change = (by: 1 | -1) => {
  count += by;
  document.documentElement.toggleAttribute('data-swipes-aside', count > 0);
};

/**
 * For what a finger scrolls sideways, over most of the page. Where that is at its start, browsers on computers with a
 * touch screen would take a swipe for "back" and leave the page. Elsewhere people go back that way.
 */
export function useSwipesAside(): void {
  const isOnTop = useIsOnTop();
  useEffect(() => {
    if (!isOnTop) return;
    change(1);
    return () => change(-1);
  }, [isOnTop]);
}
