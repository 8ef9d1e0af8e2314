import { collapsedAt, selectionEquals } from '~/editor/core/selection.ts';
import { followPointer } from './follow_pointer.ts';
import { type Gestures, isOnText, listen, takesFocus, tappedSelection } from './gestures.ts';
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
      if (event.pointerType !== 'mouse' || event.button !== 0 || !isOnText(event)) return;
      if ((event.target as Element).closest('[data-handle]')) return;
      selection.isTouched = false;
      focus();
      const point = { x: event.clientX, y: event.clientY };
      const { current } = selection;
      const isLonger = event.shiftKey && current;
      const anchor = isLonger
        ? collapsedAt(current.start)
        : tappedSelection(selection, clicks.tap(event.timeStamp, point), point);
      selection.updateSelection(isLonger ? selection.reaching(anchor!, point) : anchor);
      if (!anchor) return;
      followPointer(event, element, {
        scrollAtEdge,
        leavesClicks: true,
        moved: (to) => {
          const reached = selection.reaching(anchor, to);
          if (!selectionEquals(reached, selection.current)) selection.updateSelection(reached);
        },
        ended: () => {},
      });
    },
    // The focus stays in the text field, and the browser selects nothing of its own.
    mousedown(event) {
      if (!(event.target as Element).closest(takesFocus)) event.preventDefault();
    },
  });
}
