import { useEffect } from 'react';
import { scrollersAround } from '../elements/scrollers_around.ts';
import { usePlace } from '../stack/use_page.ts';

/**
 * Scrolls what a sheet is about into the room above the sheet, no further than needed. By default that is the upper
 * third of the screen, which is free even above a sheet on a keyboard; `free` gives another height. The scroller needs
 * as much room below its end. Returns a function that scrolls back, unless somebody has scrolled meanwhile.
 */
export function showAboveSheet(thing: HTMLElement, free = window.innerHeight / 3): () => void {
  const moved = scrollersAround(thing).map((scroller) => {
    const { top, bottom } = thing.getBoundingClientRect();
    const lengths = [getComputedStyle(scroller).scrollPaddingTop, getComputedStyle(thing).scrollMarginTop];
    const [covered = 0, margin = 0] = lengths.map((length) => Number.parseFloat(length) || 0);
    const room = top - scroller.getBoundingClientRect().top - covered - margin;
    const before = scroller.scrollTop;
    if (bottom > free && room > 0) scroller.scrollTop += Math.min(bottom - free, room);
    return { scroller, before, now: scroller.scrollTop };
  });
  return () => {
    for (const { scroller, before, now } of moved) {
      if (Math.abs(scroller.scrollTop - now) < 1) scroller.scrollTop = before;
    }
  };
}

/** For a sheet's content: `show` scrolls to what the sheet is about, and returns what scrolls back at the end. */
export function useShownAboveSheet(
  show: (() => (() => void) | undefined) | undefined,
  place?: unknown,
): void {
  const isClosing = usePlace().phase === 'closing';
  // biome-ignore lint/correctness/useExhaustiveDependencies: it is to be shown anew wherever it stands
  useEffect(() => (isClosing ? undefined : show?.()), [isClosing, show, place]);
}
