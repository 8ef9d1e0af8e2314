/** A movement in pixels, or in pixels a millisecond. */
interface Movement {
  readonly x: number;
  readonly y: number;
}

interface Puller {
  /** Whether a pull may begin with this press. */
  readonly canBegin: (event: PointerEvent) => boolean;
  /** Whether the first pixels of the movement are a pull of this element, and not a scrolling or another's. */
  readonly isPull: (moved: Movement, pressed: Element) => boolean;
  readonly onBegin: () => void;
  /** `moved` counts from where the pull began. */
  readonly onPull: (moved: Movement) => void;
  /** `speed` is zero when the finger has rested; `isLetGo` is false when the browser has taken over. */
  readonly onEnd: (speed: Movement, isLetGo: boolean) => void;
}

/** A press this long means something else, such as lifting a row. */
const longestPress = 250;
/** A finger that rests this long before it leaves no longer throws. */
const longestRest = 100;
const smallestMove = 5;
const still: Movement = { x: 0, y: 0 };

/** Follows a finger or a mouse that pulls the element, until the function that it returns is called. */
export function followPull(element: HTMLElement, puller: Puller): () => void {
  let press: { id: number; x: number; y: number; time: number; target: Element } | undefined;
  let pull: { from: Movement; last: Movement; time: number; speed: Movement } | undefined;

  const onDown = (event: PointerEvent) => {
    if (!event.isPrimary || !puller.canBegin(event)) return;
    const target = event.target as Element;
    press = { id: event.pointerId, x: event.clientX, y: event.clientY, time: event.timeStamp, target };
  };

  const onMove = (event: PointerEvent) => {
    if (event.pointerId !== press?.id) return;
    const now = { x: event.clientX, y: event.clientY };
    if (!pull) {
      const moved = { x: now.x - press.x, y: now.y - press.y };
      if (Math.max(Math.abs(moved.x), Math.abs(moved.y)) < smallestMove) return;
      if (event.timeStamp - press.time > longestPress || !puller.isPull(moved, press.target)) {
        press = undefined;
        return;
      }
      pull = { from: now, last: now, time: event.timeStamp, speed: still };
      element.setPointerCapture(event.pointerId);
      element.dataset.pulled = '';
      puller.onBegin();
    }
    const time = event.timeStamp - pull.time;
    if (time > 0) pull.speed = { x: (now.x - pull.last.x) / time, y: (now.y - pull.last.y) / time };
    pull.last = now;
    pull.time = event.timeStamp;
    puller.onPull({ x: now.x - pull.from.x, y: now.y - pull.from.y });
  };

  const onEnd = (event: PointerEvent) => {
    if (event.pointerId !== press?.id) return;
    const ended = pull;
    press = undefined;
    pull = undefined;
    if (!ended) return;
    delete element.dataset.pulled;
    const hasRested = event.timeStamp - ended.time > longestRest;
    puller.onEnd(hasRested ? still : ended.speed, event.type === 'pointerup');
  };

  // Kept from scrolling, the browser goes on telling where the finger is. One that has the movement as well
  // takes a tap soon after a quick pull for the end of it.
  const onTouchMove = (event: TouchEvent) => {
    if (pull && event.cancelable) event.preventDefault();
  };

  const end = new AbortController();
  const { signal } = end;
  element.addEventListener('pointerdown', onDown, { signal });
  element.addEventListener('pointermove', onMove, { signal });
  element.addEventListener('pointerup', onEnd, { signal });
  element.addEventListener('pointercancel', onEnd, { signal });
  element.addEventListener('touchmove', onTouchMove, { passive: false, signal });
  return () => end.abort();
}
