/*
 * Plays a core that posts empty messages on a fake clock, and checks that waiting for a promise
 * that never settles ends only through silence.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { connectTo, disconnect } from './connection.ts';
import type { NativeCore, PostObject } from './protocol/native_core.ts';
import { whileCoreAnswers } from './while_core_answers.ts';

afterEach(() => {
  disconnect();
  vi.useRealTimers();
});

test('what needs the core is waited for as long as it says something, and no longer', async () => {
  vi.useFakeTimers();
  let say: PostObject = () => {};
  connectTo({ storePostObject: (post: PostObject) => void (say = post) } as NativeCore);
  let isOver = false;
  void whileCoreAnswers(new Promise(() => {})).then(() => void (isOver = true));
  for (let second = 0; second < 60; second += 9) {
    say(0, new Uint8Array());
    await vi.advanceTimersByTimeAsync(9000);
    expect(isOver).toBe(false);
  }
  // The last message came at 54 seconds, so the ten-second round that begins at 60 hears nothing
  // and ends the wait at 70.
  await vi.advanceTimersByTimeAsync(20_000);
  expect(isOver).toBe(true);
});
