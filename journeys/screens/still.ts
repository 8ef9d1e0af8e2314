import type { Page } from 'playwright-core';
import { pass } from '../settled.ts';

interface Place {
  readonly thing: Element;
  readonly left: number;
  readonly top: number;
}

declare global {
  interface Window {
    /** Lists what has moved away from under the finger that pressed it, since the last call. */
    tellWhatLeft: () => string[];
    /** To be called before the test presses a thing, and maybe scrolls to it. Undefined unless presses are watched. */
    aboutToPress?: (thing: Element) => Promise<void>;
    /** Called with true before the test scrolls, and with false after it. Undefined unless presses are watched. */
    moveByTest?: (isMoving: boolean) => void;
    /** Where each visible thing was when `watchStill` was called. */
    places: readonly Place[];
  }
}

/**
 * Watches whether what was pressed stays under the finger, as long as its page or sheet is open: the same tap again would
 * hit something else. Called before the app is opened.
 */
export const watchPresses = (page: Page): Promise<unknown> =>
  page.addInitScript(() => {
    let last: Place | undefined;
    /** Where in the window it was pressed. */
    let finger = { x: 0, y: 0 };
    let byTest: Place | undefined;
    let told: string[] = [];
    const placeOf = (thing: Element): Place => {
      const { left, top } = thing.getBoundingClientRect();
      return { thing, left, top };
    };
    const layerOf = (thing: Element | undefined) => thing?.closest('[data-layer]') ?? null;
    const look = (layer: Element | null) => {
      if (!last || layerOf(last.thing) !== layer) return;
      const { thing, left, top } = last;
      last = undefined;
      if (!thing.isConnected || !thing.checkVisibility()) return;
      const now = thing.getBoundingClientRect();
      const isUnderFinger =
        finger.x >= now.left && finger.x <= now.right && finger.y >= now.top && finger.y <= now.bottom;
      if (isUnderFinger) return;
      const by = [now.left - left, now.top - top].map(Math.round);
      told.push(`What was pressed has moved by ${by.join(', ')}: ${thing.outerHTML.slice(0, 200)}`);
    };
    const pressed = ({ target, clientX: x, clientY: y }: PointerEvent) => {
      const thing = (target as Element).closest('button, a, td, [role="treeitem"]');
      // A tap beside a sheet or menu closes it, and changes nothing.
      if (byTest || thing?.ariaHidden) return;
      look(layerOf(target as Element));
      // Buttons that fold something, and tabs, may move with what they change.
      last = thing && !thing.matches('[aria-expanded], [role="tab"]') ? placeOf(thing) : undefined;
      finger = { x, y };
    };
    // Typing may move things, too.
    const typed = ({ key }: Partial<KeyboardEvent>) => {
      if (key !== 'Escape') last = undefined;
    };
    window.addEventListener('pointerdown', pressed, { capture: true });
    for (const type of ['keydown', 'input'] as const) window.addEventListener(type, typed, { capture: true });
    window.aboutToPress = async (next) => {
      // What the last tap has set going comes to rest first.
      let seen = '';
      for (let frame = 0, still = 0; frame < 60 && still < 3; frame++) {
        await new Promise(requestAnimationFrame);
        const now = JSON.stringify([next, last?.thing].map((thing) => thing?.getBoundingClientRect()));
        still = now === seen ? still + 1 : 0;
        seen = now;
      }
      look(layerOf(next));
    };
    window.moveByTest = (isMoving) => {
      if (isMoving) byTest = placeOf(last?.thing ?? document.body);
      // Scrolling by the test doesn't count as movement. What lies beneath a sheet is left out: it is back in its place
      // when the sheet closes.
      else if (last && byTest && !last.thing.closest('[inert]')) {
        const now = placeOf(last.thing);
        finger = { x: finger.x + now.left - byTest.left, y: finger.y + now.top - byTest.top };
        last = {
          thing: last.thing,
          left: last.left + now.left - byTest.left,
          top: last.top + now.top - byTest.top,
        };
      }
      if (!isMoving) byTest = undefined;
    };
    window.tellWhatLeft = () => {
      look([...document.querySelectorAll('[data-layer]:not([inert])')].at(-1) ?? null);
      const all = told;
      told = [];
      return all;
    };
  });

/** Notes where everything lies. The answer tells what has moved half a second later, though nobody has touched anything. */
export async function watchStill(page: Page): Promise<() => Promise<string[]>> {
  const begun = Date.now();
  await page.evaluate(() => {
    // Messages come and go by themselves, and what shows that one has to wait turns.
    const leaves = document.querySelectorAll(
      'body :not(:has(*), [role="status"] *, [role="alert"] *, [role="progressbar"], [role="progressbar"] *, script, style)',
    );
    window.places = [...leaves].flatMap((thing) => {
      const { left, top, right, bottom } = thing.getBoundingClientRect();
      const isInSight = right > 0 && bottom > 0 && left < innerWidth && top < innerHeight;
      return isInSight && thing.checkVisibility() ? [{ thing, left, top }] : [];
    });
  });
  return async () => {
    await pass(page, Math.max(0, 500 - (Date.now() - begun)));
    return page.evaluate(async () => {
      const moved = new Set<string>();
      // Something that swings may be back in its place in one frame, so three are compared.
      for (let frame = 0; frame < 3; frame++) {
        await new Promise(requestAnimationFrame);
        for (const { thing, left, top } of window.places) {
          const now = thing.getBoundingClientRect();
          const by = Math.hypot(now.left - left, now.top - top);
          if (by > 1 && thing.isConnected) moved.add(`Moves by itself: ${thing.outerHTML.slice(0, 200)}`);
        }
      }
      return [...moved].slice(0, 3);
    });
  };
}
