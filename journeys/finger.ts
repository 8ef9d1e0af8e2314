import type { CDPSession, Locator, Page } from 'playwright-core';
import { pass } from './settled.ts';

interface Point {
  readonly x: number;
  readonly y: number;
}

/**
 * A real finger: it can rest on a thing, which taps can't. It has its own time, in which a step takes as long
 * as a frame, however slow the machine is.
 */
export class Finger {
  readonly #page: Page;
  readonly #session: CDPSession;
  #time = 0;

  private constructor(page: Page, session: CDPSession) {
    this.#page = page;
    this.#session = session;
  }

  static async on(page: Page): Promise<Finger> {
    return new Finger(page, await page.context().newCDPSession(page));
  }

  /** Lifts a thing by a long press and lets go of it when the middle of it is `offset` below that of the other. */
  async drag(thing: Locator, target: Locator, offset = 0): Promise<void> {
    const [from, to] = [await middleOf(thing), await middleOf(target)];
    await this.#touch('touchStart', from);
    await pass(this.#page, 650);
    await this.#moveTo(from, { x: to.x, y: to.y + offset });
    // The place shows itself before a person lets go.
    await pass(this.#page, 100);
    await this.#touch('touchEnd');
  }

  /** Rests on a thing and lets go of it there. */
  async hold(thing: Locator): Promise<void> {
    // Its page may still be on its way in.
    await thing.tap({ trial: true });
    const start = Date.now();
    await this.#touch('touchStart', await middleOf(thing), start);
    await pass(this.#page, 650);
    await this.#touch('touchEnd', undefined, start + 650);
  }

  /** Two taps that make one gesture, and none with what the finger did before. */
  async doubleTap(thing: Locator): Promise<void> {
    const at = await middleOf(thing);
    const start = Math.max(Date.now(), this.#time + 1000);
    for (const time of [start, start + 100]) {
      await Promise.all([this.#touch('touchStart', at, time), this.#touch('touchEnd')]);
    }
  }

  async swipe(thing: Locator, along: number): Promise<void> {
    const from = await middleOf(thing);
    await this.#touch('touchStart', from);
    await this.#moveTo(from, { x: from.x + along, y: from.y });
    await this.#touch('touchEnd');
  }

  async #moveTo(from: Point, to: Point): Promise<void> {
    for (let step = 1; step <= 10; step++) {
      const at = (start: number, end: number) => start + ((end - start) * step) / 10;
      await this.#touch('touchMove', { x: at(from.x, to.x), y: at(from.y, to.y) });
      await this.#page.evaluate(() => new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn))));
    }
  }

  #touch(
    type: 'touchStart' | 'touchMove' | 'touchEnd',
    at?: Point,
    time = type === 'touchStart' ? Date.now() : this.#time + 16,
  ): Promise<unknown> {
    this.#time = time;
    return this.#session.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: at ? [at] : [],
      timestamp: this.#time / 1000,
    });
  }
}

async function middleOf(thing: Locator): Promise<Point> {
  const { x, y, width, height } = (await thing.boundingBox())!;
  return { x: x + width / 2, y: y + height / 2 };
}
