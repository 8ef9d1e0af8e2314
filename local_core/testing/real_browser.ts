import { type ChildProcess, spawn } from 'node:child_process';
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { fileURLToPath } from 'node:url';
import { type Browser, chromium, type Page } from 'playwright-core';
import { build, preview } from 'vite';
import { findChromium } from '../../scripts/chromium.mjs';
import { alias } from '../../vite.shared.ts';

/** A page with the built core and nothing else. It sets `window.WorkerCore`. */
export interface CorePage {
  address: string;
  close(): Promise<void>;
}

export async function serveCorePage(): Promise<CorePage> {
  const outDir = mkdtempSync(join(tmpdir(), 'core-page-'));
  const common = {
    configFile: false as const,
    root: fileURLToPath(new URL('./page', import.meta.url)),
    logLevel: 'error' as const,
    build: { outDir, target: 'es2022', emptyOutDir: true },
  };
  await build({ ...common, resolve: { alias }, worker: { format: 'es' } });
  const server = await preview({ ...common, preview: { port: 0, host: '127.0.0.1' } });
  return {
    address: server.resolvedUrls!.local[0]!,
    async close() {
      await server.close();
      rmSync(outDir, { recursive: true });
    },
  };
}

/** A browser with a profile that stays, and which can be killed as a phone kills one: without warning. */
export class RealBrowser {
  readonly #address: string;
  readonly #process: ChildProcess;
  readonly #browser: Browser;
  #page!: Page;

  private constructor(address: string, process: ChildProcess, browser: Browser) {
    this.#address = address;
    this.#process = process;
    this.#browser = browser;
  }

  static async open(profile: string, address: string): Promise<RealBrowser> {
    const portFile = join(profile, 'DevToolsActivePort');
    rmSync(portFile, { force: true });
    // Its sandbox works neither for root nor in most containers, and it opens nothing but our own page.
    const options = ['--headless=new', '--no-sandbox', '--no-first-run', '--remote-debugging-port=0'];
    const started = spawn(findChromium()!, [...options, `--user-data-dir=${profile}`, 'about:blank'], {
      // In a group of its own, so that its helpers can be killed with it.
      detached: true,
      stdio: 'ignore',
      // A killed browser leaves its temporary files behind. Here they go with the profile.
      env: { ...process.env, TMPDIR: profile },
    });
    while (!existsSync(portFile) || !readFileSync(portFile, 'utf8').includes('\n')) await sleep(10);
    const port = readFileSync(portFile, 'utf8').split('\n')[0];
    const browser = new RealBrowser(
      address,
      started,
      await chromium.connectOverCDP(`http://127.0.0.1:${port}`),
    );
    await browser.#openPage();
    return browser;
  }

  get page(): Page {
    return this.#page;
  }

  /** Kills the page with its core, as a phone does that needs the memory, and opens it anew. */
  async killPage(): Promise<void> {
    const killed = this.#page.waitForEvent('crash');
    const session = await this.#page.context().newCDPSession(this.#page);
    // Nobody is left to answer.
    session.send('Page.crash').catch(() => {});
    await killed;
    await this.#openPage();
  }

  async kill(): Promise<void> {
    const ended = new Promise((resolve) => this.#process.once('exit', resolve));
    process.kill(-this.#process.pid!, 'SIGKILL');
    await ended;
  }

  async #openPage(): Promise<void> {
    this.#page = await this.#browser.contexts()[0]!.newPage();
    await this.#page.goto(this.#address);
    await this.#page.waitForFunction(() => 'WorkerCore' in window);
  }
}
