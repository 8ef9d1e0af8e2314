import type { Browser, CDPSession, Page } from 'playwright-core';
import { median } from './measurement.ts';

interface Point {
  readonly x: number;
  readonly y: number;
}

/** A page whose main thread is watched. Its own time counts, not what other programs take from it. */
export class WatchedPage {
  private constructor(
    readonly page: Page,
    private readonly devtools: CDPSession,
  ) {}

  static async open(
    browser: Browser,
    address: string,
    viewport = { width: 390, height: 844 },
  ): Promise<WatchedPage> {
    const page = await browser.newPage({ viewport });
    const devtools = await page.context().newCDPSession(page);
    await devtools.send('Performance.enable', { timeDomain: 'threadTicks' });
    await page.goto(address);
    await page.waitForSelector('[data-opened]');
    // What a page does on the side is over by then.
    await page.waitForTimeout(1000);
    return new WatchedPage(page, devtools);
  }

  /** From the core's answer, or the start where there is no core, until the first rows were on the screen. */
  async opening(): Promise<number> {
    return Number(await this.page.getAttribute('body', 'data-opened'));
  }

  /** The work a frame while a hand scrolls at this speed, in pixels a second. */
  async scroll(axis: 'x' | 'y', speed: number): Promise<number> {
    const rounds: number[] = [];
    for (let round = 0; round < 5; round++) {
      const distance = axis === 'y' ? -speed : round % 2 ? 1400 : -1400;
      const gesture = { x: 195, y: 400, speed, gestureSourceType: 'mouse', preventFling: true } as const;
      const frames = await this.#frames();
      const before = await this.#busyTime();
      await this.devtools.send('Input.synthesizeScrollGesture', {
        ...gesture,
        [`${axis}Distance`]: distance,
      });
      const after = await this.#busyTime();
      rounds.push((after - before) / ((await this.#frames()) - frames));
    }
    return median(rounds);
  }

  /** The work for a letter, from the key to the frame that shows it. */
  async type(): Promise<number> {
    await this.page.bringToFront();
    await this.page.keyboard.type('warm up');
    await this.page.waitForTimeout(500);
    const letters = 40;
    const before = await this.#busyTime();
    for (let letter = 0; letter < letters; letter++) {
      await this.page.keyboard.press('e');
      await this.page.waitForTimeout(25);
    }
    return ((await this.#busyTime()) - before) / letters;
  }

  /** The work a frame while a mouse holds a thing and carries it along these places. */
  async carry(from: Point, places: readonly Point[]): Promise<number> {
    const { mouse } = this.page;
    await mouse.move(from.x, from.y);
    await mouse.down();
    await mouse.move(from.x + 10, from.y + 10, { steps: 5 });
    const frames = await this.#frames();
    const before = await this.#busyTime();
    for (const { x, y } of places) {
      await mouse.move(x, y);
      await this.page.evaluate(() => new Promise(requestAnimationFrame));
    }
    const work = ((await this.#busyTime()) - before) / ((await this.#frames()) - frames);
    await mouse.up();
    return work;
  }

  /** All the work that something makes. */
  async workOf(action: () => Promise<unknown>): Promise<number> {
    const before = await this.#busyTime();
    await action();
    return (await this.#busyTime()) - before;
  }

  async #busyTime(): Promise<number> {
    const { metrics } = await this.devtools.send('Performance.getMetrics');
    return metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000;
  }

  /** How many there have been since this was first asked. */
  #frames(): Promise<number> {
    return this.page.evaluate(() => {
      const count = () => {
        window.drawnFrames = (window.drawnFrames ?? 0) + 1;
        requestAnimationFrame(count);
      };
      if (window.drawnFrames === undefined) count();
      return window.drawnFrames;
    });
  }
}

/**
 * The work for a letter in each of these pages. They take turns: a machine is faster at one moment than at the next, and
 * a page the longer it runs.
 */
export async function typeInTurns(...pages: readonly WatchedPage[]): Promise<number[]> {
  const times = pages.map((): number[] => []);
  for (let round = 0; round < 5; round++) {
    for (const [index, page] of pages.entries()) times[index]!.push(await page.type());
  }
  return times.map(median);
}

declare global {
  interface Window {
    drawnFrames: number;
  }
}
