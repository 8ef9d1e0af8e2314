import { cdp } from 'vitest/browser';

interface Point {
  readonly x: number;
  readonly y: number;
}

/** For tests in the browser: a real finger or mouse, at places of the test's own window. */
export function pointerInTest(kind: 'touch' | 'mouse') {
  const session = cdp() as unknown as { send: (method: string, parameters: object) => Promise<void> };
  let last: Point = { x: 0, y: 0 };
  const send = (stage: 'down' | 'move' | 'up', at: Point) => {
    last = at;
    // The test's window is a frame, shrunk to fit into the browser's.
    const frame = window.frameElement?.getBoundingClientRect();
    const scale = frame ? frame.width / window.innerWidth : 1;
    const point = { x: (frame?.left ?? 0) + at.x * scale, y: (frame?.top ?? 0) + at.y * scale };
    if (kind === 'touch') {
      const type = { down: 'touchStart', move: 'touchMove', up: 'touchEnd' }[stage];
      return session.send('Input.dispatchTouchEvent', { type, touchPoints: stage === 'up' ? [] : [point] });
    }
    const type = { down: 'mousePressed', move: 'mouseMoved', up: 'mouseReleased' }[stage];
    const buttons = { button: 'left', buttons: stage === 'up' ? 0 : 1, clickCount: 1 };
    return session.send('Input.dispatchMouseEvent', { type, ...point, ...buttons });
  };
  return {
    down: (at: Point) => send('down', at),
    /** Goes there in several steps, as a hand does. */
    async moveTo(to: Point, steps = 8) {
      const from = last;
      for (let step = 1; step <= steps; step++) {
        const part = step / steps;
        await send('move', { x: from.x + (to.x - from.x) * part, y: from.y + (to.y - from.y) * part });
        await new Promise((resolve) => requestAnimationFrame(resolve));
      }
    },
    up: () => send('up', last),
  };
}

export const wait = (time: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, time));

export function centreOf(element: Element): Point {
  const { left, top, width, height } = element.getBoundingClientRect();
  return { x: left + width / 2, y: top + height / 2 };
}
