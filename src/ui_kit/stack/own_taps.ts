import type { PageStack } from './page_stack.ts';

/** Two presses within this time are one gesture, in milliseconds. Whoever isn't used to it takes that long. */
const doubleTap = 500;
/** Less than this many pixels apart they are meant for one place. For a finger it is half of what that covers. */
const samePlace = { mouse: 12, finger: 22 };
/** What a press can be meant for. In an article that is its text. */
const pressable = 'button, a, input, textarea, [contenteditable], article';

interface Press {
  readonly event: PointerEvent;
  /** What lay there once its page had come in, if that was still on its way. */
  readonly early: Element | null;
  readonly layer: Element | null;
  readonly leadsBack: boolean;
  /** It was on something with `data-goes-when-tapped`, so that something else lies there by now. */
  readonly isGone: boolean;
  /** What had been opened and closed by then. */
  readonly changes: number;
}

/**
 * Lets each tap reach only what it was meant for. Returns what ends it.
 *
 * A double tap belongs to what had its first half. Where that opens or closes something, or goes itself, the second half
 * would tap what has come up, or what lies beneath. Only a "Back" beneath a "Back" counts: people go back quickly.
 * Presses are compared by their own times, since a busy phone may come to the second one late.
 *
 * Where a finger opens something as it goes down, the end of that same touch would tap what has come up under it: taps
 * end in the layer in which they began. There, what was pressed gets the tap, also when it has moved on meanwhile, as a
 * sheet does with the keyboard. And a page that is pressed on its way in is there at once: people press a thing where it
 * comes to rest.
 */
export function followTaps(stack: PageStack): () => void {
  /** The last one that counted. */
  let last: Press | undefined;
  let isSecondHalf = false;
  const stop = (event: Event) => {
    event.stopPropagation();
    event.preventDefault();
  };
  const pressed = (event: PointerEvent) => {
    const target = event.target as Element;
    const leadsBack = target.closest('[data-leads-back]') !== null;
    isSecondHalf =
      last !== undefined &&
      (last.changes !== stack.changes || last.isGone) &&
      event.timeStamp - last.event.timeStamp < doubleTap &&
      isSamePlace(event, last.event) &&
      !(last.leadsBack && leadsBack);
    if (isSecondHalf) return stop(event);
    const layer = layerOf(target);
    // Before the press is noted, so that what this closes doesn't cost a double click its second half.
    if (layer?.getAttribute('data-layer') !== stack.top?.id) stack.top?.onPressBeneath?.();
    const isGone = target.closest('[data-goes-when-tapped]') !== null;
    last = { event, early: bringIn(layer, event), layer, leadsBack, isGone, changes: stack.changes };
  };
  // It would give the focus to what lies there.
  const mousePressed = (event: MouseEvent) => {
    if (isSecondHalf) stop(event);
  };
  const tapped = (event: MouseEvent) => {
    // Keys, and the app itself, click without a pointer.
    if (event.detail === 0) return;
    if (isSecondHalf) return stop(event);
    if (!last) return;
    const { pointerId, pointerType, target } = last.event;
    // A screen reader's tap has no press.
    if (((event as Partial<PointerEvent>).pointerId ?? pointerId) !== pointerId) return;
    const from = target as Element;
    const to = event.target as Element;
    if (layerOf(to) !== last.layer) return stop(event);
    if (last.early && isSamePlace(event, last.event)) {
      stop(event);
      last.early.closest<HTMLElement>('input, textarea')?.focus();
      last.early.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true }));
      return;
    }
    // A mouse that is let go elsewhere doesn't click.
    if (pointerType === 'mouse' || !from.isConnected) return;
    const button = from.closest('button');
    // Browsers take a finger beside a small button for one on it: only a tap beside the whole dialog is none.
    const isAstray = button ? button !== to.closest('button') : isInDialog(from) && !isInDialog(to);
    if (!isAstray) return;
    stop(event);
    button?.click();
  };
  // With a key between them, two taps are no double tap.
  const typed = () => {
    last = undefined;
  };
  const end = new AbortController();
  const early = { capture: true, signal: end.signal };
  window.addEventListener('pointerdown', pressed, early);
  window.addEventListener('mousedown', mousePressed, early);
  window.addEventListener('click', tapped, early);
  window.addEventListener('keyup', typed, early);
  return () => end.abort();
}

const isSamePlace = ({ clientX, clientY }: MouseEvent, press: PointerEvent) =>
  Math.hypot(clientX - press.clientX, clientY - press.clientY) <
  samePlace[press.pointerType === 'mouse' ? 'mouse' : 'finger'];

/**
 * Ends the motion of a page that is coming in. Answers with what is meant: whoever was quick enough to hit a moving button
 * has nothing where that was. Null when the press has met what lies there anyway.
 */
function bringIn(layer: Element | null, { clientX, clientY, target }: PointerEvent): Element | null {
  const page = layer?.querySelector(':scope > [data-phase="opening"]');
  if (!page) return null;
  const moving = (target as Element).closest('button');
  for (const motion of page.getAnimations()) motion.finish();
  const there = document.elementFromPoint(clientX, clientY);
  if (there === target) return null;
  return there?.closest(pressable) ? there : (moving ?? there);
}

const layerOf = (element: Element) => element.closest('[data-layer]');
const isInDialog = (element: Element) => element.closest('[role="dialog"]') !== null;
