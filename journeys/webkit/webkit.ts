import { type ChildProcess, type SpawnOptions, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, writeFileSync } from 'node:fs';
import { rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout } from 'node:timers/promises';
import { longestStep } from '../phone.ts';

/** Below the ports that the system gives to other programs. */
const firstPort = 14_000;

/** Starts the system's WebKit in a window of a phone's size, on a display that nobody sees. It has never seen the app. */
export async function openWebKit(): Promise<WebKit> {
  const profile = mkdtempSync(join(tmpdir(), 'nuvex-webkit-'));
  const display = startHere('Xvfb', ['-displayfd', '1'], { stdio: ['ignore', 'pipe', 'ignore'] });
  const [written] = await once(display.stdout!, 'data');
  const number = Number(written);
  // No two displays have the same number, and no two drivers the same port.
  const port = firstPort + number;
  const env = { ...process.env, DISPLAY: `:${number}` };
  const driver = startHere('WebKitWebDriver', [`--port=${port}`], { env, stdio: 'ignore' });
  const close = async () => {
    await end(driver);
    // The browser ends with its display, and may write something down to the last.
    await end(display);
    await soon(() => rm(profile, { recursive: true, force: true }));
  };
  const browser = { binary: join(import.meta.dirname, 'window.py'), args: [profile] };
  const capabilities = { alwaysMatch: { 'webkitgtk:browserOptions': browser } };
  try {
    const sessions = `http://127.0.0.1:${port}/session`;
    const { sessionId } = await soon(() => send<{ sessionId: string }>('POST', sessions, { capabilities }));
    const webkit = new WebKit(`${sessions}/${sessionId}`, close);
    await webkit.ask('POST', 'timeouts', { script: longestStep, pageLoad: longestStep });
    return webkit;
  } catch (error) {
    await close();
    throw error;
  }
}

/** Whatever ends this process ends the program, too: a driver that was left over would answer the next test. */
const startHere = (program: string, args: readonly string[], options: SpawnOptions): ChildProcess =>
  spawn('setpriv', ['--pdeathsig', 'TERM', program, ...args], options);

/** What people do there, and what they see. Things have the names that a screen reader reads. */
export class WebKit {
  readonly #session: string;
  readonly close: () => Promise<void>;

  constructor(session: string, close: () => Promise<void>) {
    this.#session = session;
    this.close = close;
  }

  open(url: string): Promise<void> {
    return this.ask('POST', 'url', { url });
  }

  reload(): Promise<void> {
    return this.ask('POST', 'refresh', {});
  }

  goBack(): Promise<void> {
    return this.ask('POST', 'back', {});
  }

  /** Puts the browser into the background. */
  hide(): Promise<void> {
    return this.ask('POST', 'window/minimize', {});
  }

  /** Brings the browser back to the front. */
  show(): Promise<void> {
    return this.ask('POST', 'window/rect', { width: 390, height: 844 });
  }

  /** Opens another tab and goes on there. What it gives leads back to this one. */
  async openTab(): Promise<() => Promise<void>> {
    const here = await this.ask<string>('GET', 'window');
    const { handle } = await this.ask<{ handle: string }>('POST', 'window/new', { type: 'tab' });
    await this.ask('POST', 'window', { handle });
    return () => this.ask('POST', 'window', { handle: here });
  }

  /** Waits for a button, a field or the like with exactly this name. */
  async find(name: string): Promise<void> {
    await soon(() => this.evaluate(restingThing, name));
  }

  /** By a mouse: this WebKit has no fingers. */
  tap(name: string): Promise<void> {
    return soon(async () => {
      const [id] = Object.values(await this.evaluate(restingThing, name));
      // Refused while something else lies above it.
      await this.ask('POST', `element/${id}/click`, {});
    });
  }

  /** Chooses a file for a button that asks for one. The system's own dialog can't be reached from here. */
  async chooseFile(button: string, path: string): Promise<void> {
    await this.evaluate(() => {
      HTMLInputElement.prototype.click = function () {
        document.body.append(this);
      };
    });
    await this.tap(button);
    const field = { using: 'css selector', value: 'body > input[type=file]' };
    const [id] = Object.values(await soon(() => this.ask<object>('POST', 'element', field)));
    await this.ask('POST', `element/${id}/value`, { text: path });
  }

  type(text: string): Promise<void> {
    return this.#strike([...text].flatMap((key) => [down(key), up(key)]));
  }

  /** Holds them all down, then lets go: `press(keys.control, 'a')`. */
  press(...pressed: string[]): Promise<void> {
    return this.#strike([...pressed.map(down), ...pressed.map(up)]);
  }

  #strike(actions: readonly object[]): Promise<void> {
    return this.ask('POST', 'actions', { actions: [{ type: 'key', id: 'keys', actions }] });
  }

  /** Calls the function in the page. */
  evaluate<Values extends unknown[], Result>(
    task: (...values: Values) => Result,
    ...values: Values
  ): Promise<Awaited<Result>> {
    const script = `return (${task})(...arguments)`;
    return this.ask('POST', 'execute/sync', { script, args: values });
  }

  async takePicture(file: string): Promise<void> {
    writeFileSync(file, await this.ask<string>('GET', 'screenshot'), 'base64');
  }

  /** Any command that a WebDriver knows: `ask('POST', 'window/rect', { width: 1200, height: 800 })`. */
  ask<Answer = void>(method: string, command: string, parameters?: object): Promise<Answer> {
    return send(method, `${this.#session}/${command}`, parameters);
  }
}

export const keys = {
  backspace: '\uE003',
  tab: '\uE004',
  enter: '\uE007',
  control: '\uE009',
  escape: '\uE00C',
  end: '\uE010',
};
const down = (value: string) => ({ type: 'keyDown', value });
const up = (value: string) => ({ type: 'keyUp', value });

/** Runs in the page. Finds a thing by its name, and fails while it moves: a click would go to where it was. */
async function restingThing(name: string): Promise<Element> {
  const isCalled = (thing: HTMLElement) => (thing.ariaLabel ?? thing.textContent.trim()) === name;
  const thing = [...document.querySelectorAll<HTMLElement>('button, a, input, textarea, [role]')].find(
    (thing) => isCalled(thing) && thing.checkVisibility() && !thing.closest('[inert]'),
  );
  if (!thing) throw new Error(`Nothing is called "${name}".`);
  const place = () => JSON.stringify(thing.getBoundingClientRect());
  const before = place();
  await new Promise(requestAnimationFrame);
  let isSliding = place() !== before;
  for (let around: Element | null = thing; around; around = around.parentElement) {
    isSliding ||= around.getAnimations().some(({ playState }) => playState === 'running');
  }
  if (isSliding) throw new Error(`"${name}" doesn’t come to rest.`);
  return thing;
}

/** Tries until it works: what a page draws comes a moment later. */
export async function soon<Result>(attempt: () => Promise<Result>): Promise<Result> {
  for (const end = Date.now() + longestStep; ; ) {
    try {
      return await attempt();
    } catch (error) {
      if (Date.now() > end) throw error;
      await setTimeout(50);
    }
  }
}

async function send<Answer>(method: string, address: string, body?: object): Promise<Answer> {
  const answer = await fetch(address, { method, body: body && JSON.stringify(body) });
  const { value } = (await answer.json()) as { value: Answer & { error: string; message: string } };
  if (!answer.ok) throw new Error(`${value.error} ${value.message} ${JSON.stringify(body)}`);
  return value;
}

async function end(program: ChildProcess): Promise<void> {
  if (program.exitCode !== null || program.signalCode !== null) return;
  const ended = once(program, 'exit');
  program.kill();
  await ended;
}
