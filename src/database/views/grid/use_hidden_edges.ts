import { type RefObject, useLayoutEffect } from 'react';
import { isReversed } from '~/ui_kit/elements/is_reversed.ts';

/** Who has scrolled so many pixels from an edge sees its whole shade. */
const softness = 24;

/**
 * Tells the style sheet how much is hidden at the edges of a scroller: `--above`, `--below`, `--left` and `--right` go from
 * 0 to 1.
 */
export function useHiddenEdges(scroller: RefObject<HTMLElement | null>, isAsked: boolean): void {
  useLayoutEffect(() => {
    if (!isAsked) return;
    const element = scroller.current!;
    const look = () => {
      const { scrollTop, scrollLeft, scrollHeight, scrollWidth, clientHeight, clientWidth } = element;
      const wide = scrollWidth - clientWidth;
      const left = isReversed() ? wide + scrollLeft : scrollLeft;
      const below = scrollHeight - clientHeight - scrollTop;
      for (const [edge, hidden] of Object.entries({ above: scrollTop, below, left, right: wide - left })) {
        // Parts of a pixel are nothing that anybody misses.
        const share = hidden <= 1 ? 0 : Math.min(1, hidden / softness);
        element.style.setProperty(`--${edge}`, `${share}`);
      }
    };
    look();
    const sizes = new ResizeObserver(look);
    for (const each of [element, element.firstElementChild!]) sizes.observe(each);
    element.addEventListener('scroll', look, { passive: true });
    return () => {
      sizes.disconnect();
      element.removeEventListener('scroll', look);
    };
  }, [scroller, isAsked]);
}
