import { useEffect } from 'react';
import { scrollersAround } from '../elements/scrollers_around.ts';
import { usePlace } from '../stack/use_page.ts';

/**
 * Brings what a sheet is about into the room above it: the upper third of the screen, which is left free also by one
 * that stands on a keyboard, or else as much as `free` says. Its scroller needs room for that below its end. All moves
 * no further than it must, and back when the answer is called, unless somebody has scrolled meanwhile.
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

/** In a sheet's content: `show` brings in sight what the sheet is about, and its answer is called when the sheet closes. */
export function useShownAboveSheet(
  show: (() => (() => void) | undefined) | undefined,
  place?: unknown,
): void {
  const isClosing = usePlace().phase === 'closing';
  // biome-ignore lint/correctness/useExhaustiveDependencies: it is to be shown anew wherever it stands
  useEffect(() => (isClosing ? undefined : show?.()), [isClosing, show, place]);
}
