/*
 * Drives a whole core on a simulated device and checks how its store fares when time passes, when
 * a journal move is cut short, and when the files vanish or their process ends. Timers and
 * `performance` move only when a test advances them, so the upkeep's waits happen on demand. The
 * tests share `device` and `core`, made afresh for each. A test that reopens the core puts the new
 * one in `core`, so that the teardown stops that one.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { CoreStart } from '~/bridge/protocol/native_core.ts';
import { Device } from '../testing/device.ts';
import { TestCore } from '../testing/test_core.ts';

const ids = Array.from({ length: 20 }, (_, n) => `${n}`);
let device: Device;
let core: TestCore;

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'performance'] });
  device = new Device();
  core = await TestCore.start(undefined, device);
  await core.send('SignUp', { email: 'guest@nuvex.io', name: 'Me', password: 'secret' });
});
afterEach(async () => {
  await core.core.stop();
  vi.useRealTimers();
});

const write = async (from: readonly string[]) => {
  for (const id of from) await core.send('CreateReminder', { id, title: id.repeat(2000) });
};

/** Whether the journal holds anything. */
const isJournalInUse = (): boolean =>
  [...device.files.values()].some(
    (bytes) =>
      new TextDecoder().decode(bytes.subarray(0, 100)).includes('-wal') &&
      bytes.subarray(4096).some((byte) => byte !== 0),
  );

it('empties the journal when nobody writes, and soon also while somebody does', async () => {
  expect(isJournalInUse()).toBe(true);
  await vi.advanceTimersByTimeAsync(2000);
  expect(isJournalInUse()).toBe(false);
  let wasEmptied = false;
  // Pauses of 900 ms never reach the rest of 1000 ms, so only the limit of 10,000 ms can end the
  // wait. Twenty rounds take 18,000 ms and so pass it.
  for (const id of ids) {
    await write([id]);
    await vi.advanceTimersByTimeAsync(900);
    wasEmptied ||= !isJournalInUse();
  }
  expect(wasEmptied).toBe(true);
});

it('loses nothing when the core ends while it empties the journal', async () => {
  core.core.store!.wipeJournal();
  await write(ids);
  const states: Map<string, Uint8Array>[] = [];
  // Runs before the device changes a byte, so each state is what would be left if the process
  // ended at that point. The bytes are copied because the device overwrites them in place.
  device.onWrite = () =>
    states.push(new Map([...device.files].map(([name, bytes]) => [name, bytes.slice()])));
  core.core.store!.wipeJournal();
  device.onWrite = () => {};
  // Without this the loop below could pass having checked nothing.
  expect(states.length).toBeGreaterThan(10);
  for (const files of states) {
    const ended = new Device();
    for (const [name, bytes] of files) ended.files.set(name, bytes);
    const next = await TestCore.start(undefined, ended);
    expect((await next.send('GetAllReminders')).items.map(({ id }) => id)).toEqual(ids);
    expect(next.core.store!.column('PRAGMA integrity_check')).toEqual(['ok']);
    await next.core.stop();
  }
});

it('notices that the browser has removed the store, and can carry all of it over', async () => {
  await write(ids.slice(0, 10));
  // The core's open handles go on working on the removed files, so the writes that follow succeed
  // without a sign of it.
  device.clear();
  await write(ids.slice(10));
  await vi.advanceTimersByTimeAsync(2000);
  expect(await core.core.whenDamaged()).toBe('removed');

  const folder = JSON.stringify({ custom_app_path: '/data' });
  expect(await core.core.carryOver(folder)).toBe(CoreStart.Ready);
  expect(await core.core.damagedFiles(folder)).toEqual([]);
  core = await core.reopen();
  expect((await core.send('GetAllReminders')).items.map(({ id }) => id)).toEqual(ids);

  // Whoever doesn't want that isn't locked out.
  device.clear();
  core = await core.reopen();
  expect(core.core.store!.column('SELECT id FROM users')).toEqual([]);
});

it('tells files that are lost to this core from a fault of the disk, and another core has them all', async () => {
  device.onWrite = () => {
    throw new Error('Worn out');
  };
  await expect(write(ids)).rejects.toThrow();
  expect(await core.core.hasLostStore()).toBe(false);
  device.onWrite = () => {};

  await write(ids);
  device.endProcess();
  expect(await core.core.hasLostStore()).toBe(true);
  await expect(write(['late'])).rejects.toThrow();
  expect(await core.core.whenDamaged()).toBe('lost');
  await core.core.stop();
  // A handle belongs to the process in which it was made; a new core gets handles of the current
  // one, over the same bytes.
  core = await TestCore.start(undefined, device);
  expect((await core.send('GetAllReminders')).items.map(({ id }) => id)).toEqual(ids);
});
