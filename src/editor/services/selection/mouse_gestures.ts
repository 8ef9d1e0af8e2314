import { collapsedAt, type Selection, selectionEquals } from '~/editor/core/selection.ts';
import { followPointer } from './follow_pointer.ts';
import {
  type Gestures,
  isOnButtonInText,
  isOnText,
  isSecondButton,
  listen,
  takesFocus,
  tappedSelection,
} from './gestures.ts';
import { TapCount } from './tap_count.ts';

/** So far a mouse moves between the two clicks of one gesture. */
const sameSpot = 5;

/** Selects with clicks, with Shift and by dragging. */
export function listenToMouse(
  element: HTMLElement,
  { selection, scrollAtEdge, focus }: Gestures,
): () => void {
  const clicks = new TapCount(sameSpot);
  return listen(element, {
    pointerdown(event) {
      if (event.pointerType !== 'mouse' || event.button !== 0 || isSecondButton(event)) return;
      const isOnButton = isOnButtonInText(event);
      if (!isOnButton && !isOnText(event)) return;
      if ((event.target as Element).closest('[data-handle]')) return;
      const isBeside = event.target === element;
      if (isBeside && isOnScrollBar(element, event.clientX)) return;
      const { current } = selection;
      const isLonger = event.shiftKey && current;
      const below = isBeside && !isLonger && belowTheText(element, event.clientY);
      if (below) return below.click();
      const point = { x: event.clientX, y: event.clientY };
      const count = isLonger || isOnButton ? 1 : clicks.tap(event.timeStamp, point);
      let anchor: Selection | null = null;
      const begin = () => {
        selection.isTouched = false;
        focus();
        anchor = isLonger ? collapsedAt(current.start) : tappedSelection(selection, count, point);
        selection.updateSelection(isLonger ? selection.reaching(anchor!, point) : anchor);
      };
      // On a button, only a drag selects: a click presses it.
      if (isLonger || !isOnButton) begin();
      followPointer(event, element, {
        scrollAtEdge: (at) => anchor !== null && scrollAtEdge(at),
        leavesClicks: (isOnButton && (event.target as Element).closest('button, a')) || true,
        moved: (to, isDragged) => {
          // The writing toolbar may come at a click and move the text beneath it.
          if (!isDragged) return;
          if (!anchor && isOnButton) begin();
          if (!anchor) return;
          const unit = count > 1 && tappedSelection(selection, count, to);
          // After a double click a drag selects word by word, and after a third click block by block.
          const reached = unit ? selection.joined(anchor, unit) : selection.reaching(anchor, to);
          if (!selectionEquals(reached, selection.current)) selection.updateSelection(reached);
        },
        ended: () => isOnButton && anchor && leaveOutClick(),
      });
    },
    // The focus stays in the text field, and the browser selects nothing of its own.
    mousedown(event) {
      if (!(event.target as Element).closest(takesFocus)) event.preventDefault();
    },
  });
}

/** Keeps a drag that began on a button from pressing it. The click comes right after the pointer is up, or never. */
function leaveOutClick(): void {
  const stop = (event: Event) => {
    event.stopPropagation();
    event.preventDefault();
  };
  window.addEventListener('click', stop, { capture: true });
  setTimeout(() => window.removeEventListener('click', stop, { capture: true }));
}

/** It stands where lines end; on the other side may be as much free room. */
function isOnScrollBar(element: HTMLElement, x: number): boolean {
  const inside = x - element.getBoundingClientRect().left - element.clientLeft;
  return getComputedStyle(element).direction === 'rtl' ? inside < 0 : inside >= element.clientWidth;
}

/** What stands below the text at this height, also for a click beside it. */
function belowTheText(element: HTMLElement, y: number): HTMLElement | null {
  const { left, width, bottom } = element.querySelector('article')!.getBoundingClientRect();
  return y > bottom ? (document.elementFromPoint(left + width / 2, y) as HTMLElement | null) : null;
}
