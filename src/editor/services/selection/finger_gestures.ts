import { isCollapsed } from '~/editor/core/selection.ts';
import type { Point } from '../geometry/editor_geometry.ts';
import { type Gestures, isOnText, listen, tappedSelection } from './gestures.ts';
import { TapCount } from './tap_count.ts';

const longPressTime = 500;
/** A finger is never quite still. */
const stillWithin = 10;
/** Nor does it come down on the very same spot twice. */
const sameSpot = 40;

/** Selects with taps and long presses. All other moves of a finger scroll the text. */
export function listenToFingers(
  element: HTMLElement,
  { selection, focus, giveHaptic }: Gestures,
): () => void {
  const taps = new TapCount(sameSpot);
  let touch: Point | null = null;
  /** The finger has done something already, and its end does nothing more. */
  let isAnswered = false;
  let isOnBall = false;
  /** The button in the text that a handle covers there. */
  let covered: HTMLElement | null = null;
  /** It has rested beside a handle's ball. */
  let isHeldAside = false;
  let hasFocused = false;
  let longPress: ReturnType<typeof setTimeout> | undefined;

  const forget = () => {
    clearTimeout(longPress);
    touch = null;
  };

  const pressLong = (point: Point) => {
    isAnswered = true;
    if (selection.isSelectedAt(point)) return selection.toolbarToggle.emit();
    giveHaptic();
    focus();
    hasFocused = true;
    const held = selection.heldAt(point);
    selection.updateSelection(held);
    if (held && isCollapsed(held)) selection.caretHeld.emit();
  };

  const tap = (point: Point, time: number) => {
    const count = taps.tap(time, point);
    if (count === 1 && isOnBall) return selection.toolbarToggle.emit();
    const isForToolbar = count < 3 && selection.isToolbarAside && selection.isSelectedAt(point);
    if (isForToolbar) return selection.toolbarToggle.emit();
    focus();
    selection.updateSelection(tappedSelection(selection, count, point));
  };

  const stop = listen(element, {
    pointerdown(event) {
      forget();
      hasFocused = false;
      if (event.pointerType === 'mouse' || !event.isPrimary || !isOnText(event)) return;
      const point = { x: event.clientX, y: event.clientY };
      touch = point;
      isAnswered = false;
      isHeldAside = false;
      selection.isTouched = true;
      const target = event.target as Element;
      isOnBall = target.matches('[data-ball]');
      const isOnHandle = target.closest('[data-handle]') !== null;
      covered = isOnHandle && !isOnBall ? buttonBeneath(point) : null;
      // A finger that rests on a handle may still drag it. If it doesn't, the text beside the ball was meant.
      longPress = setTimeout(() => {
        if (isOnHandle) isHeldAside = !isOnBall;
        else pressLong(point);
      }, longPressTime);
    },
    pointermove({ clientX, clientY }) {
      if (selection.dragMode !== 'none') isAnswered = true;
      if (touch && Math.hypot(clientX - touch.x, clientY - touch.y) > stillWithin) forget();
    },
    pointercancel: forget,
    // The browser tells of clicks as well, but leaves them out right after a quick drag.
    touchend(event) {
      // An iPhone only shows its keyboard for a focus that is given at the end of a touch.
      if (hasFocused) focus();
      if (!touch) return;
      event.preventDefault();
      if (!isAnswered) {
        if (isHeldAside) pressLong(touch);
        else if (covered) covered.click();
        else tap(touch, event.timeStamp);
      }
      forget();
    },
    contextmenu: (event) => touch && event.preventDefault(),
  });
  return () => {
    forget();
    stop();
  };
}

function buttonBeneath({ x, y }: Point): HTMLElement | null {
  const beneath = document.elementsFromPoint(x, y).find((element) => !element.closest('[data-handle]'));
  return beneath?.closest<HTMLElement>('button, a') ?? null;
}
