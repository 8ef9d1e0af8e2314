import { cpSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { BrowserContext, BrowserContextOptions, LaunchOptions, Page } from 'playwright-core';
import { findChromium, findWindowless } from '../scripts/chromium.mjs';
import { chromium } from './chromium.ts';
import { openInPeace } from './open_in_peace.ts';
import { countRequests } from './settled.ts';
import { tapByTap } from './tap_by_tap.ts';

/** How long a single step may take, in milliseconds: on a busy machine Playwright would give up too early. */
export const longestStep = 120_000;

/** What makes a computer of the phone: a wide window and a mouse. Things are clicked there, not tapped. */
export const wideWindow = {
  viewport: { width: 1280, height: 800 },
  deviceScaleFactor: 1,
  isMobile: false,
  hasTouch: false,
} satisfies BrowserContextOptions;

export type PhoneOptions = BrowserContextOptions & Pick<LaunchOptions, 'executablePath'>;

/** For what needs all of a browser: without any window it shows no notifications and copies no pictures. */
export const wholeBrowser = { executablePath: findChromium() } satisfies PhoneOptions;

/**
 * A phone for journeys: a touch screen of a phone's size, and a browser whose profile lasts until the
 * phone is thrown away. A new one has never seen the app; `phoneAtHome` gives one that has.
 */
export class Phone {
  /** The folder with all that the browser has stored. */
  readonly profile = mkdtempSync(join(tmpdir(), 'nuvex-phone-'));
  readonly #options: PhoneOptions;
  /** What the browser refused because the page doesn't allow it. Nothing of the app may be among it. */
  readonly refused: string[] = [];
  #context!: BrowserContext;
  #page!: Page;

  private constructor(options: PhoneOptions) {
    this.#options = options;
  }

  /** With the profile of a phone that is off, the new one begins with a copy of it. */
  static async unpack(options: PhoneOptions = {}, profile?: string): Promise<Phone> {
    const phone = new Phone(options);
    if (profile) cpSync(profile, phone.profile, { recursive: true });
    await phone.#switchOn();
    return phone;
  }

  /** The browser's first tab. */
  get page(): Page {
    return this.#page;
  }

  get context(): BrowserContext {
    return this.#context;
  }

  /** Ends the browser and starts it again; what it has stored stays. */
  async restart(): Promise<void> {
    await this.#context.close();
    await this.#switchOn();
  }

  /** The battery is empty from one moment to the next. The phone is then switched on again. */
  async losePower(): Promise<void> {
    const closed = new Promise((resolve) => this.#context.once('close', resolve));
    const browser = await this.#context.browser()!.newBrowserCDPSession();
    const { processInfo } = await browser.send('SystemInfo.getProcessInfo');
    process.kill(processInfo.find(({ type }) => type === 'browser')!.id, 'SIGKILL');
    await closed;
    await this.#switchOn();
  }

  async throwAway(): Promise<void> {
    await this.#context.close();
    rmSync(this.profile, { recursive: true, force: true, maxRetries: 5 });
    if (this.refused.length > 0) throw new Error(this.refused.join('\n'));
  }

  async #switchOn(): Promise<void> {
    this.#context = await chromium.launchPersistentContext(this.profile, {
      executablePath: findWindowless(),
      timeout: longestStep,
      // Without power it can't clear up its temporary files. Here they go with the profile.
      env: { ...process.env, TMPDIR: this.profile },
      viewport: { width: 390, height: 844 },
      deviceScaleFactor: 2,
      isMobile: true,
      hasTouch: true,
      locale: 'en-US',
      ...this.#options,
    });
    this.#context.setDefaultTimeout(longestStep);
    this.#context.on('console', (message) => {
      if (message.text().includes('Content Security Policy')) this.refused.push(message.text());
    });
    await countRequests(this.#context);
    await tapByTap(this.#context);
    openInPeace(this.#context);
    this.#page = this.#context.pages()[0] ?? (await this.#context.newPage());
  }
}
