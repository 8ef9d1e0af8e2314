import { expect, test, vi } from 'vitest';
import type { DeviceCore } from '~/bridge/protocol/native_core.ts';
import { type Elsewhere, StoreTurn } from './store_turn.ts';

const lock = `test ${crypto.randomUUID()}`;

/** A tab of the app, reduced to its turns at the store. */
class Tab {
  /** What it shows while another one has the store. */
  shown: Elsewhere | undefined;
  hasStore = false;
  #release = () => {};
  readonly #turn = new StoreTurn(lock, () => void this.start());
  readonly #core = {
    waitForStore: () =>
      new Promise<boolean>((resolve) => {
        navigator.locks.request(lock, () => {
          resolve(true);
          return new Promise<void>((release) => (this.#release = release));
        });
      }),
    stop: async () => {
      this.hasStore = false;
      this.#release();
    },
  } as unknown as DeviceCore;

  async start(): Promise<void> {
    await this.#turn.keepPromise(this.#core);
    await this.#turn.wait(this.#core, '', (elsewhere) => {
      this.shown = elsewhere;
    });
    this.shown = undefined;
    this.hasStore = true;
    this.#turn.begin();
  }
}

test('whoever asks gets the store, also when others have waited longer; nobody is pushed aside', async () => {
  const [first, second, third] = [new Tab(), new Tab(), new Tab()];
  const owners = () => [first, second, third].map((tab) => tab.hasStore);
  void first.start();
  await expect.poll(owners).toEqual([true, false, false]);
  void second.start();
  await expect.poll(() => second.shown).toMatchObject({ isAsked: false, openHere: expect.any(Function) });
  void third.start();
  await expect.poll(() => third.shown?.openHere).toBeDefined();
  expect(owners()).toEqual([true, false, false]);

  third.shown!.openHere!();
  expect(third.shown).toMatchObject({ isAsked: true });
  await expect.poll(owners).toEqual([false, false, true]);
  await expect.poll(() => [first.shown?.openHere, second.shown?.openHere].every(Boolean)).toBe(true);
});

test('a tab that gets no answer says after a while that the pages are elsewhere, and can’t ask for them', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  try {
    const turn = new StoreTurn('mute', () => {});
    const shown: Elsewhere[] = [];
    void turn.wait({ waitForStore: () => new Promise(() => {}) } as never, '', (one) => shown.push(one));
    await vi.advanceTimersByTimeAsync(2999);
    expect(shown).toEqual([]);
    await vi.advanceTimersByTimeAsync(1);
    expect(shown).toEqual([{ isAsked: false }]);
  } finally {
    vi.useRealTimers();
  }
});
