/*
 * Lets several tabs, played within one page, take turns at a store through StoreTurn. A web lock
 * stands for the store: a Tab has it as long as the promise of its lock is open. The tabs hear
 * each other on a BroadcastChannel named after the store, so a random name keeps tests apart. The
 * last two tests use a single StoreTurn whose core never gets the store, to look at its words and
 * its timing.
 */
import { expect, test, vi } from 'vitest';
import type { DeviceCore } from '~/bridge/protocol/native_core.ts';
import { type Elsewhere, StoreTurn } from './store_turn.ts';

/** A tab of the app, reduced to its turns at the store. */
class Tab {
  /** What it shows while another one has the store. */
  shown: Elsewhere | undefined;
  hasStore = false;
  /**
   * Does nothing until the lock is granted; from then on it ends the promise that holds the lock.
   */
  #release = () => {};
  readonly #store: string;
  readonly #turn: StoreTurn;
  readonly #core = {
    waitForStore: () =>
      new Promise<boolean>((resolve) => {
        // Requests for one lock are granted in the order in which they were made, so the tabs
        // stand in a line as the real ones do.
        navigator.locks.request(this.#store, () => {
          resolve(true);
          return new Promise<void>((release) => (this.#release = release));
        });
      }),
    stop: async () => {
      this.hasStore = false;
      this.#release();
    },
  } as unknown as DeviceCore;

  constructor(store: string) {
    this.#store = store;
    // A restart is just another start: keepPromise stops the core, which frees the lock, and wait
    // then puts the tab at the end of the line.
    this.#turn = new StoreTurn(store, () => void this.start());
  }

  /**
   * Tells the others nothing and doesn't start again; the lock simply passes to the next in line.
   */
  die(): void {
    this.#turn.end();
    void this.#core.stop();
  }

  async start(): Promise<void> {
    await this.#turn.keepPromise(this.#core);
    await this.#turn.wait(this.#core, '', (elsewhere) => {
      this.shown = elsewhere;
    });
    this.shown = undefined;
    this.hasStore = true;
    // Has to follow the wait: only a tab that has begun answers the others, and its word makes
    // those who have asked ask again.
    this.#turn.begin();
  }
}

test('whoever asks gets the store, also when others have waited longer; nobody is pushed aside', async () => {
  const store = crypto.randomUUID();
  const [first, second, third] = [new Tab(store), new Tab(store), new Tab(store)];
  const owners = () => [first, second, third].map((tab) => tab.hasStore);
  void first.start();
  await expect.poll(owners).toEqual([true, false, false]);
  void second.start();
  await expect.poll(() => second.shown).toMatchObject({ isAsked: false, openHere: expect.any(Function) });
  void third.start();
  await expect.poll(() => third.shown?.openHere).toBeDefined();
  expect(owners()).toEqual([true, false, false]);

  // The second tab is ahead in line and gets the store first. When it says so, the third, which
  // has asked, asks again; the second lets go in turn, and the store reaches the third.
  third.shown!.openHere!();
  expect(third.shown).toMatchObject({ isAsked: true });
  await expect.poll(owners).toEqual([false, false, true]);
  await expect.poll(() => [first.shown?.openHere, second.shown?.openHere].every(Boolean)).toBe(true);
});

test('whoever taps when the store has just come covers nothing with a wait', async () => {
  const store = crypto.randomUUID();
  const [first, second] = [new Tab(store), new Tab(store)];
  void first.start();
  await expect.poll(() => first.hasStore).toBe(true);
  void second.start();
  await expect.poll(() => second.shown?.openHere).toBeDefined();
  // Kept from the time of the wait, like a button that is still on the screen when the store
  // comes.
  const { openHere } = second.shown!;
  first.die();
  await expect.poll(() => second.hasStore).toBe(true);
  // The wait has ended, so this returns before it draws or sends anything.
  openHere!();
  expect(second.shown).toBeUndefined();
});

test('whoever asks and looks away before the store has come doesn’t keep the other tab from it', async () => {
  let isHidden = false;
  const hidden = vi.spyOn(document, 'hidden', 'get').mockImplementation(() => isHidden);
  const look = (away: boolean) => {
    isHidden = away;
    document.dispatchEvent(new Event('visibilitychange'));
  };
  // Plays the other tab by hand, on the line that StoreTurn opens for the name 'away'. A channel
  // doesn't hear its own words, so only those of the turn are collected.
  const line = new BroadcastChannel('store away');
  const heard: unknown[] = [];
  line.onmessage = ({ data }) => heard.push(data);
  let shown: Elsewhere | undefined;
  const core = { waitForStore: () => new Promise(() => {}), stop: async () => {} };
  void new StoreTurn('away', () => {}).wait(core as never, '', (one) => {
    shown = one;
  });
  line.postMessage('iHaveIt');
  await expect.poll(() => shown?.openHere).toBeDefined();
  shown!.openHere!();
  look(true);
  // Looking away withdraws the request, and the button is offered again.
  expect(shown).toMatchObject({ isAsked: false });
  // Each word is heard in the order in which the listeners came.
  const last = new BroadcastChannel('store away');
  const isHeard = new Promise((resolve) => (last.onmessage = resolve));
  // If the request were still standing, this word would make the turn send mayIHaveIt a second
  // time.
  line.postMessage('iHaveIt');
  await isHeard;
  last.close();
  expect(heard).toEqual(['whoHasIt', 'mayIHaveIt']);
  hidden.mockRestore();
  line.close();
});

test('a tab that gets no answer says after a while that the pages are elsewhere, and can’t ask for them', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  try {
    const turn = new StoreTurn('mute', () => {});
    const shown: Elsewhere[] = [];
    void turn.wait({ waitForStore: () => new Promise(() => {}) } as never, '', (one) => shown.push(one));
    // One millisecond short of the patience of 3000, nothing may be shown yet.
    await vi.advanceTimersByTimeAsync(2999);
    expect(shown).toEqual([]);
    await vi.advanceTimersByTimeAsync(1);
    // No tab has said iHaveIt, so there is nobody to ask and openHere is absent.
    expect(shown).toEqual([{ isAsked: false }]);
  } finally {
    vi.useRealTimers();
  }
});
