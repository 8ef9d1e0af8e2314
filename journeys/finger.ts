import type { Locator, Page } from 'playwright-core';
import { pass } from './settled.ts';

interface Point {
  readonly x: number;
  readonly y: number;
}

/** Sends a touch event to the browser. `touchEnd` has no place. */
export type Touch = (
  type: 'touchStart' | 'touchMove' | 'touchEnd',
  at: Point | undefined,
  time: number,
) => Promise<unknown>;

/**
 * A real finger: it can rest on a thing, which taps can't. It has its own time, in which a step takes as long
 * as a frame, however slow the machine is.
 */
export class Finger {
  readonly #page: Page;
  readonly #tell: Touch;
  #time = 0;

  constructor(page: Page, tell: Touch) {
    this.#page = page;
    this.#tell = tell;
  }

  static async on(page: Page): Promise<Finger> {
    const session = await page.context().newCDPSession(page);
    return new Finger(page, (type, at, time) =>
      session.send('Input.dispatchTouchEvent', { type, touchPoints: at ? [at] : [], timestamp: time / 1000 }),
    );
  }

  /** Lifts a thing by a long press and lets go of it when the middle of it is `offset` below that of the other. */
  async drag(thing: Locator, target: Locator, offset = 0): Promise<void> {
    const { x, y } = await middleOf(target);
    const from = await this.lift(thing);
    await this.carry(from, { x, y: y + offset });
    await this.letGo();
  }

  /** Gives the place where the thing was lifted. */
  async lift(thing: Locator): Promise<Point> {
    const at = await middleOf(thing);
    await this.#touch('touchStart', at);
    await pass(this.#page, 650);
    return at;
  }

  async carry(from: Point, to: Point): Promise<void> {
    await this.#moveTo(from, to);
  }

  async letGo(): Promise<void> {
    // The place shows itself before a person lets go.
    await pass(this.#page, 100);
    await this.#touch('touchEnd');
    // A click in the next 50 ms counts as the drop's own. Nobody taps that soon, but tests do.
    await pass(this.#page, 100);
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
    const mean = (isDoubleTap: boolean) =>
      this.#page.evaluate((isDoubleTap) => {
        window.isDoubleTap = isDoubleTap;
      }, isDoubleTap);
    await mean(true);
    for (const time of [start, start + 100]) {
      await Promise.all([this.#touch('touchStart', at, time), this.#touch('touchEnd')]);
    }
    await mean(false);
  }

  async swipe(thing: Locator, along: number): Promise<void> {
    const from = await middleOf(thing);
    await this.draw(from, { x: from.x + along, y: from.y });
  }

  /** Goes from one place to another without a rest. */
  async draw(from: Point, to: Point): Promise<void> {
    await this.#touch('touchStart', from);
    await this.#moveTo(from, to);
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
    type: Parameters<Touch>[0],
    at?: Point,
    time = type === 'touchStart' ? Date.now() : this.#time + 16,
  ): Promise<unknown> {
    this.#time = time;
    return this.#tell(type, at, time);
  }
}

async function middleOf(thing: Locator): Promise<Point> {
  const { x, y, width, height } = (await thing.boundingBox())!;
  return { x: x + width / 2, y: y + height / 2 };
}
