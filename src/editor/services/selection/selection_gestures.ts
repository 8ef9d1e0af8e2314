import type { Selection } from '~/editor/core/selection.ts';
import type { Point } from '../geometry/editor_geometry.ts';
import { followPointer } from './follow_pointer.ts';
import type { SelectionService } from './selection_service.ts';
import { TapCount } from './tap_count.ts';

const longPressTime = 500;
/** A finger is never quite still. */
const stillWithin = 10;

/** Where people type, or choose, on their own. */
const takesFocus = 'input, textarea, select, [contenteditable]';

/** What answers taps itself: controls, what stands above and below the text, and whatever says so. */
const takesOwnTaps = `${takesFocus}, button, a, [data-outside-text], [data-own-taps]`;

interface Gestures {
  readonly selection: SelectionService;
  readonly scrollAtEdge: (point: Point) => boolean;
  /** Asks for the keyboard. Called within the gesture: phones show it only then. */
  readonly focus: () => void;
  /** The device answers the finger. */
  readonly giveHaptic: () => void;
}

/** Selects text as taps, long presses and mice ask for it. Answers with the end of that. */
export function listenToGestures(
  element: HTMLElement,
  { selection, scrollAtEdge, focus, giveHaptic }: Gestures,
): () => void {
  const taps = new TapCount();
  let touch: (Point & { id: number }) | null = null;
  let longPress: ReturnType<typeof setTimeout> | undefined;
  let isPressed = false;

  const isOurs = ({ target }: Event) => !(target as Element).closest(takesOwnTaps);
  const tapped = (taps: 1 | 2 | 3, point: Point): Selection | null => {
    if (taps === 1) return selection.caretAt(point);
    return taps === 2 ? selection.wordAt(point) : selection.blockAt(point);
  };

  const pressDown = (event: PointerEvent) => {
    isPressed = false;
    touch = null;
    clearTimeout(longPress);
    if (!isOurs(event) || !event.isPrimary) return;
    const point = { x: event.clientX, y: event.clientY };
    const isMouse = event.pointerType === 'mouse';
    if (!isMouse) touch = { ...point, id: event.pointerId };
    if ((event.target as Element).closest('[data-handle]')) return;
    selection.isTouched = !isMouse;
    if (isMouse) {
      if (event.button === 0) pressMouse(event, point);
      return;
    }
    longPress = setTimeout(() => {
      isPressed = true;
      if (selection.isSelectedAt(point)) return selection.toolbarToggle.emit();
      giveHaptic();
      focus();
      selection.updateSelection(selection.wordAt(point));
    }, longPressTime);
  };

  const pressMouse = (event: PointerEvent, point: Point) => {
    focus();
    const anchor = event.shiftKey ? selection.current : tapped(taps.tap(event.timeStamp), point);
    if (!anchor) return selection.updateSelection(null);
    selection.updateSelection(event.shiftKey ? selection.reaching(anchor, point) : anchor);
    followPointer(event, element, {
      scrollAtEdge,
      moved: (to) => selection.updateSelection(selection.reaching(anchor, to)),
      ended: () => {},
    });
  };

  const move = (event: PointerEvent) => {
    if (touch?.id !== event.pointerId) return;
    if (Math.hypot(event.clientX - touch.x, event.clientY - touch.y) > stillWithin) clearTimeout(longPress);
  };
  const lift = () => {
    clearTimeout(longPress);
  };

  // A finger's tap counts once it is over: until then it may be the start of scrolling.
  const click = (event: MouseEvent) => {
    const isTouch = touch !== null;
    touch = null;
    if (!isTouch || isPressed || !isOurs(event)) return;
    const point = { x: event.clientX, y: event.clientY };
    const count = taps.tap(event.timeStamp);
    if (count < 3 && selection.isSelectedAt(point)) return selection.toolbarToggle.emit();
    focus();
    selection.updateSelection(tapped(count, point));
  };

  const listeners: { [event: string]: (event: never) => void } = {
    pointerdown: pressDown,
    pointermove: move,
    pointerup: lift,
    pointercancel: lift,
    click,
    // The focus stays in the text field, and the browser selects nothing of its own.
    mousedown: (event: MouseEvent) => {
      if (!(event.target as Element).closest(takesFocus)) event.preventDefault();
    },
    contextmenu: (event: MouseEvent) => touch && event.preventDefault(),
  };
  for (const [name, listener] of Object.entries(listeners)) {
    element.addEventListener(name, listener as EventListener);
  }
  return () => {
    clearTimeout(longPress);
    for (const [name, listener] of Object.entries(listeners)) {
      element.removeEventListener(name, listener as EventListener);
    }
  };
}
