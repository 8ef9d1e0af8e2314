import { type RefObject, useEffect } from 'react';
import { followPull } from '../pull/follow_pull.ts';

interface SheetDrag {
  /** The sheet's least and greatest height as parts of the screen; undefined when it fits its content. */
  readonly heights?: { readonly least: number; readonly greatest: number } | undefined;
  readonly onDismiss: () => void;
}

/** A sheet that moves this many pixels a millisecond is thrown away. */
const quick = 0.5;

/**
 * Lets a finger or a mouse pull the sheet down to close it, by any part that isn't scrolled. A sheet
 * with a range of heights grows and shrinks first.
 */
export function useSheetDrag(sheet: RefObject<HTMLElement | null>, drag: SheetDrag): void {
  const { heights, onDismiss } = drag;
  const least = heights?.least;
  const greatest = heights?.greatest;
  useEffect(() => {
    const element = sheet.current;
    if (!element) return;
    let height = 0;

    const screenHeight = () => element.offsetParent?.clientHeight ?? window.innerHeight;
    /** The style sheet leaves something free above, more below a notch. */
    const highest = () =>
      Math.min(
        (greatest ?? 0) * screenHeight(),
        screenHeight() - Number.parseFloat(getComputedStyle(element).marginTop),
      );
    const canGrow = () => element.offsetHeight < highest() - 1;
    const pulled = () => Number.parseFloat(element.style.getPropertyValue('--pulled')) || 0;
    const setPulled = (down: number) => element.style.setProperty('--pulled', `${Math.max(0, down)}px`);

    return followPull(element, {
      canBegin: ({ target, pointerType }) => {
        const pressed = target as Element;
        // A mouse selects text and moves sliders inside; it pulls only at the handle and the header.
        const isPullable = pointerType !== 'mouse' || pressed.closest('[data-sheet-grip]') !== null;
        return isPullable && !pressed.closest('input[type="range"]');
      },
      isPull: ({ x, y }, pressed) =>
        Math.abs(y) > Math.abs(x) && (y > 0 ? !isScrolled(pressed, element) : canGrow()),
      onBegin: () => {
        height = element.offsetHeight;
      },
      onPull: ({ y: down }) => {
        if (least === undefined || greatest === undefined) return setPulled(down);
        const wanted = Math.min(height - down, highest());
        const shortest = least * screenHeight();
        element.style.blockSize = `${Math.max(wanted, shortest)}px`;
        setPulled(shortest - wanted);
      },
      onEnd: (speed, isLetGo) => {
        const isThrown = speed.y > quick && pulled() > 0;
        if (isLetGo && (isThrown || pulled() > element.offsetHeight / 4)) onDismiss();
        else setPulled(0);
      },
    });
  }, [sheet, least, greatest, onDismiss]);
}

function isScrolled(from: Element, to: Element): boolean {
  for (let element: Element | null = from; element && element !== to; element = element.parentElement) {
    if (element.scrollTop > 0) return true;
  }
  return false;
}
