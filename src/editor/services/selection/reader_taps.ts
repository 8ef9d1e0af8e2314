import { collapsedAt } from '~/editor/core/selection.ts';
import type { DrawnBlocks } from '../blocks/drawn_blocks.ts';
import { endOf } from '../geometry/block_edges.ts';
import { type Gestures, isOnText, listen } from './gestures.ts';

/** A click follows its pointer sooner than this. */
const longestGesture = 1000;

/**
 * Puts the caret behind the text of a block that a phone's screen reader taps. The reader keeps the fingers to itself,
 * and sends a click that no pointer came before.
 */
export function listenToReaders(
  element: HTMLElement,
  blocks: DrawnBlocks,
  { selection, focus }: Gestures,
): () => void {
  let lastPointer = Number.NEGATIVE_INFINITY;
  const pointed = ({ timeStamp }: Event) => {
    lastPointer = timeStamp;
  };
  for (const type of ['pointerdown', 'pointerup']) window.addEventListener(type, pointed, { capture: true });
  const stop = listen(element, {
    click(event) {
      if (event.timeStamp - lastPointer < longestGesture || !isOnText(event)) return;
      const node = blocks.nodeAt(event.target as Element);
      if (!node?.parent) return;
      selection.isTouched = false;
      focus();
      selection.updateSelection(collapsedAt(endOf(node)));
    },
  });
  return () => {
    stop();
    for (const type of ['pointerdown', 'pointerup']) {
      window.removeEventListener(type, pointed, { capture: true });
    }
  };
}
