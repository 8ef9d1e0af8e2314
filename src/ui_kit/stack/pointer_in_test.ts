import { cdp } from 'vitest/browser';

interface Point {
  readonly x: number;
  readonly y: number;
}

/**
 * For tests in the browser: a real finger or mouse, at places of the test's own window. It has its own time,
 * in which a step takes as long as a frame, however slow the machine is.
 */
export function pointerInTest(kind: 'touch' | 'mouse') {
  const session = cdp() as unknown as { send: (method: string, parameters: object) => Promise<void> };
  let last: Point = { x: 0, y: 0 };
  let time = 0;
  let pressed = 0;
  const send = (stage: 'down' | 'move' | 'up', at: Point, begun = Date.now()) => {
    last = at;
    if (stage === 'down') pressed = begun;
    time = stage === 'down' ? begun : time + 16;
    const timestamp = time / 1000;
    // The test's window is a frame, shrunk to fit into the browser's.
    const frame = window.frameElement?.getBoundingClientRect();
    const scale = frame ? frame.width / window.innerWidth : 1;
    const point = { x: (frame?.left ?? 0) + at.x * scale, y: (frame?.top ?? 0) + at.y * scale };
    if (kind === 'touch') {
      const type = { down: 'touchStart', move: 'touchMove', up: 'touchEnd' }[stage];
      return session.send('Input.dispatchTouchEvent', {
        type,
        timestamp,
        touchPoints: stage === 'up' ? [] : [point],
      });
    }
    const type = { down: 'mousePressed', move: 'mouseMoved', up: 'mouseReleased' }[stage];
    const buttons = { button: 'left', buttons: stage === 'up' ? 0 : 1, clickCount: 1 };
    return session.send('Input.dispatchMouseEvent', { type, timestamp, ...point, ...buttons });
  };
  return {
    down: (at: Point) => send('down', at),
    /** Goes there in several steps, as a hand does. */
    async moveTo(to: Point, steps = 8) {
      const from = last;
      for (let step = 1; step <= steps; step++) {
        const part = step / steps;
        await send('move', { x: from.x + (to.x - from.x) * part, y: from.y + (to.y - from.y) * part });
        await drawn();
      }
      await caughtUp();
    },
    up: () => send('up', last),
    /** Without a pause, which a busy machine would make a long press. With `pause`, so long after the last one began. */
    async tap(at: Point, pause?: number) {
      // While the session is being opened, the second message can overtake the first.
      await session.send('Input.setIgnoreInputEvents', { ignore: false });
      const begun = pause === undefined ? Date.now() : pressed + pause;
      await Promise.all([send('down', at, begun), send('up', at)]);
    },
  };
}

/** Tests that stop the page's clock still see what is drawn. */
const { setTimeout } = globalThis;

const drawn = () => new Promise<void>((resolve) => requestAnimationFrame(() => setTimeout(resolve)));

/** Resolves when the page has nothing left to do. Whoever lets go sooner does so where the app last saw the finger. */
const caughtUp = () => new Promise((resolve) => requestIdleCallback(resolve, { timeout: 1000 }));

/** Resolves when nothing in the element moves any more. */
export async function atRest(element: Element): Promise<void> {
  await drawn();
  const moving = element.getAnimations({ subtree: true });
  await Promise.allSettled(moving.map((animation) => animation.finished));
}

export function centreOf(element: Element): Point {
  const { left, top, width, height } = element.getBoundingClientRect();
  return { x: left + width / 2, y: top + height / 2 };
}
