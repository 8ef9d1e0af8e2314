import { type RefObject, useEffect } from 'react';

interface SheetDrag {
  /** The sheet's least and greatest height as parts of the screen; undefined when it fits its content. */
  readonly heights?: { readonly least: number; readonly greatest: number } | undefined;
  readonly onDismiss: () => void;
}

/** A press this long means something else, such as lifting a row. */
const longestPress = 250;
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
    let press: { id: number; x: number; y: number; time: number; target: Element } | undefined;
    let pull: { y: number; height: number; lastY: number; lastTime: number; speed: number } | undefined;

    const screenHeight = () => element.offsetParent?.clientHeight ?? window.innerHeight;
    const canGrow = () => greatest !== undefined && element.offsetHeight < greatest * screenHeight() - 1;

    const place = (down: number) => {
      if (!pull) return;
      if (least === undefined || greatest === undefined) {
        element.style.setProperty('--pulled', `${Math.max(0, down)}px`);
        return;
      }
      const height = Math.min(pull.height - down, greatest * screenHeight());
      const shortest = least * screenHeight();
      element.style.blockSize = `${Math.max(height, shortest)}px`;
      element.style.setProperty('--pulled', `${Math.max(0, shortest - height)}px`);
    };

    const onDown = (event: PointerEvent) => {
      const target = event.target as Element;
      // A mouse selects text and moves sliders inside; it pulls only at the handle and the header.
      const isPullable = event.pointerType !== 'mouse' || target.closest('[data-sheet-grip]') !== null;
      if (!event.isPrimary || !isPullable || target.closest('input[type="range"]')) return;
      press = { id: event.pointerId, x: event.clientX, y: event.clientY, time: event.timeStamp, target };
    };

    const onMove = (event: PointerEvent) => {
      if (!press || event.pointerId !== press.id) return;
      const down = event.clientY - press.y;
      if (!pull) {
        const across = event.clientX - press.x;
        if (Math.abs(down) < 4 && Math.abs(across) < 4) return;
        const isPull =
          Math.abs(down) > Math.abs(across) &&
          event.timeStamp - press.time < longestPress &&
          (down > 0 ? !isScrolled(press.target, element) : canGrow());
        if (!isPull) {
          press = undefined;
          return;
        }
        pull = {
          y: event.clientY,
          height: element.offsetHeight,
          lastY: event.clientY,
          lastTime: event.timeStamp,
          speed: 0,
        };
        element.setPointerCapture(event.pointerId);
        element.dataset.pulled = '';
      }
      const time = event.timeStamp - pull.lastTime;
      if (time > 0) pull.speed = (event.clientY - pull.lastY) / time;
      pull.lastY = event.clientY;
      pull.lastTime = event.timeStamp;
      place(event.clientY - pull.y);
    };

    const onEnd = (event: PointerEvent) => {
      if (!press || event.pointerId !== press.id) return;
      const ended = pull;
      press = undefined;
      pull = undefined;
      if (!ended) return;
      delete element.dataset.pulled;
      const pulled = Number.parseFloat(element.style.getPropertyValue('--pulled')) || 0;
      const rested = event.timeStamp - ended.lastTime > 100;
      const speed = rested ? 0 : ended.speed;
      const isFlung = speed > quick && pulled > 0;
      if (event.type === 'pointerup' && (isFlung || pulled > element.offsetHeight / 4)) onDismiss();
      else element.style.setProperty('--pulled', '0px');
    };

    // Kept from scrolling, the browser goes on telling where the finger is.
    const onTouchMove = (event: TouchEvent) => {
      if (pull && event.cancelable) event.preventDefault();
    };

    element.addEventListener('pointerdown', onDown);
    element.addEventListener('pointermove', onMove);
    element.addEventListener('pointerup', onEnd);
    element.addEventListener('pointercancel', onEnd);
    element.addEventListener('touchmove', onTouchMove, { passive: false });
    return () => {
      element.removeEventListener('pointerdown', onDown);
      element.removeEventListener('pointermove', onMove);
      element.removeEventListener('pointerup', onEnd);
      element.removeEventListener('pointercancel', onEnd);
      element.removeEventListener('touchmove', onTouchMove);
    };
  }, [sheet, least, greatest, onDismiss]);
}

function isScrolled(from: Element, to: Element): boolean {
  for (let element: Element | null = from; element && element !== to; element = element.parentElement) {
    if (element.scrollTop > 0) return true;
  }
  return false;
}
