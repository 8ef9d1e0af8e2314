/*
 * Measures what typing and scrolling cost the main thread in texts of different size and content,
 * and in CodeMirror for comparison. Each text stays open in a page of its own, and the rounds go
 * through all of them in turn. Costs are differences of a running counter, read over the devtools
 * before and after the input. Most limits are multiples of the short text's figure, so they hold
 * on slow and fast machines alike.
 */
import { type Browser, type CDPSession, chromium, type Page } from 'playwright-core';
import { serveBuiltPages } from './built_pages.ts';
import { type Measurement, median } from './measurement.ts';

/** Where lines 4 and 17 stand: in a page of all kinds of blocks, a paragraph and code. */
const height = { ofText: 130, ofCode: 420 };

/** A page with a text in it and the caret in one of its lines. */
class TypedPage {
  readonly opening: number;
  readonly #page: Page;
  readonly #devtools: CDPSession;

  /**
   * Private, because a page is usable only after the waits and the click in open.
   */
  private constructor(page: Page, devtools: CDPSession, opening: number) {
    this.#page = page;
    this.#devtools = devtools;
    this.opening = opening;
  }

  static async open(browser: Browser, address: string, caretAt = height.ofText): Promise<TypedPage> {
    const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
    const devtools = await page.context().newCDPSession(page);
    // The thread's own time: what else the machine does at the moment isn't in it.
    await devtools.send('Performance.enable', { timeDomain: 'threadTicks' });
    await page.goto(address);
    // The page sets this attribute itself once it has opened, and its value is the time it took.
    await page.waitForSelector('[data-opened]');
    const opening = Number(await page.getAttribute('body', 'data-opened'));
    // What a page does on the side is over by then.
    await page.waitForTimeout(3000);
    await page.mouse.click(150, caretAt);
    return new TypedPage(page, devtools, opening);
  }

  /** Main-thread milliseconds for each of some letters, typed as fast as people do. */
  async type(letters = 40): Promise<number> {
    // A page in the background gets no frames or fewer of them, and several pages are open here.
    await this.#page.bringToFront();
    // The first keys may cost more than later ones, so they are typed before the counter is read.
    await this.#page.keyboard.type('warm up');
    await this.#page.waitForTimeout(500);
    const before = await this.#busyTime();
    for (let letter = 0; letter < letters; letter++) {
      // Every sixth key is a space, which gives words of five letters.
      await this.#page.keyboard.press(letter % 6 === 5 ? ' ' : 'e');
      await this.#page.waitForTimeout(30);
    }
    // The pauses between the keys are idle and don't count: 120 ms of work over 40 letters make 3
    // ms for each.
    return ((await this.#busyTime()) - before) / letters;
  }

  /** Main-thread milliseconds for each turn of a wheel, over what hasn't been in sight before. */
  async scroll(turns = 60): Promise<number> {
    await this.#page.bringToFront();
    const before = await this.#busyTime();
    for (let turn = 0; turn < turns; turn++) {
      // 60 turns of 120 px cover 7200 px. A second call would go on from where this one ended.
      await this.#page.mouse.wheel(0, 120);
      await this.#page.waitForTimeout(30);
    }
    return ((await this.#busyTime()) - before) / turns;
  }

  /**
   * Stays in force for this page until another rate is set; 1 is full speed.
   */
  slowDown(times: number): Promise<unknown> {
    return this.#devtools.send('Emulation.setCPUThrottlingRate', { rate: times });
  }

  async #busyTime(): Promise<number> {
    const { metrics } = await this.#devtools.send('Performance.getMetrics');
    // TaskDuration is a running total in seconds, so only the difference of two readings tells
    // something.
    return metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000;
  }
}

export default async function measureTyping(): Promise<Measurement[]> {
  const pages = await serveBuiltPages('typing');
  const browser = await chromium.launch({ executablePath: process.env.CHROMIUM });
  try {
    const open = (asked: string, caretAt?: number) =>
      TypedPage.open(browser, `${pages.address}/${asked}`, caretAt);
    const ofAllKinds = 'editor.html?blocks=4&code=300&kinds=200';
    const short = await open('editor.html?blocks=100');
    const mixed = await open(ofAllKinds);
    // The same page as mixed, but with the caret in the code.
    const code = await open(ofAllKinds, height.ofCode);
    const album = await open('editor.html?blocks=100&pictures=100');
    const long = await open('editor.html?blocks=10000');
    const other = await open('codemirror.html?blocks=10000');
    const times = {
      short: [] as number[],
      mixed: [] as number[],
      code: [] as number[],
      album: [] as number[],
      long: [] as number[],
      other: [] as number[],
    };
    // Taking turns spreads a slow moment of the machine over all the texts, where it would
    // otherwise spoil one of them.
    for (let round = 0; round < 5; round++) {
      times.short.push(await short.type());
      times.mixed.push(await mixed.type());
      times.code.push(await code.type());
      times.album.push(await album.type());
      times.long.push(await long.type());
      times.other.push(await other.type());
    }
    // Object.values keeps the order in which the keys were written above, so these names must
    // stand in the same order.
    const [few, inMixed, inCode, inAlbum, many, rival] = Object.values(times).map(median);
    const scrolling = { text: await long.scroll(), pictures: await album.scroll() };
    // Comes last for this page, since all its other figures are for the full speed.
    await long.slowDown(4);
    const slowed = await long.type();
    // With 4 ms for the short text, the mixed one may take 5 and the code 6. The long text must
    // also keep up with CodeMirror: if that takes 5 ms, the limit is 5 and not 6.
    return [
      { name: 'a key in 100 blocks', value: few!, unit: 'ms' },
      {
        name: 'a key in 200 blocks of all kinds and 300 lines of code',
        value: inMixed!,
        unit: 'ms',
        limit: 1.25 * few!,
      },
      { name: 'a key in that code', value: inCode!, unit: 'ms', limit: 1.5 * few! },
      { name: 'a key between 100 pictures', value: inAlbum!, unit: 'ms', limit: 1.5 * few! },
      { name: 'a turn of the wheel in 10,000 blocks', value: scrolling.text, unit: 'ms' },
      { name: 'a turn of the wheel between 100 pictures', value: scrolling.pictures, unit: 'ms', limit: 16 },
      { name: 'a key in 10,000 blocks', value: many!, unit: 'ms', limit: Math.min(1.5 * few!, rival!) },
      { name: 'a key in CodeMirror with the same 10,000 lines', value: rival!, unit: 'ms' },
      { name: 'a key in 10,000 blocks, processor four times slower', value: slowed, unit: 'ms', limit: 50 },
      { name: 'opening 10,000 blocks, until the first screen', value: long.opening, unit: 'ms', limit: 500 },
      { name: 'opening the same in CodeMirror', value: other.opening, unit: 'ms' },
    ];
  } finally {
    await browser.close();
    await pages.close();
  }
}
