/*
 * Runs cores in workers of a real browser and checks what depends on that browser: the store's
 * files, the lock that gives a store one owner, recovery from damage, and the log files. Each test
 * takes paths of its own from newPath, so that no test meets the store of another. Cores come from
 * newCore, which notes them for afterEach to kill. After a kill, a test waits for the store's
 * lock, by whenStoreIsFree or waitForStore, before it opens the same path again.
 */
import { afterEach, expect, it } from 'vitest';
import { CoreStart } from '~/bridge/protocol/native_core.ts';
import { WorkerCore } from './testing/worker_core.ts';

const ann = { email: 'ann@nuvex.io', name: 'Ann', password: 'secret' };
const cores: WorkerCore[] = [];
const newCore = () => {
  const core = new WorkerCore();
  cores.push(core);
  return core;
};
/**
 * Requests the store's lock and gives it back at once, so the promise settles when the former
 * owner has let go.
 */
const whenStoreIsFree = (path: string) => navigator.locks.request(`nuvex-store:${path}`, () => {});
let lastPath = 0;
/**
 * The time keeps runs apart, and the counter keeps the tests within a run apart.
 */
const newPath = () => `/test-${Date.now()}/${++lastPath}`;

afterEach(async () => {
  // Taking all cores out of the list while looping leaves it empty for the next test.
  for (const core of cores.splice(0)) core.kill();
});

it('keeps data in the browser, secrets included, when the worker is killed', async () => {
  const path = newPath();
  let core = newCore();
  expect(await core.init(path)).toBe(CoreStart.Ready);
  const { id } = await core.send('SignUp', ann);
  await core.send('UpdateUserProfile', { id, openaiKey: 'sk-very-secret' });
  // The same core starts again on the path that it already has, and neither finds the store in use
  // nor loses the user.
  expect(await core.init(path)).toBe(CoreStart.Ready);
  expect(await core.send('GetUserProfile')).toMatchObject({ name: 'Ann', openaiKey: 'sk-very-secret' });

  core.kill();
  await whenStoreIsFree(path);
  core = newCore();
  expect(await core.init(path)).toBe(CoreStart.Ready);
  expect(await core.send('GetUserProfile')).toMatchObject({ name: 'Ann', openaiKey: 'sk-very-secret' });
});

it('gives a store one owner at a time', async () => {
  const path = newPath();
  const first = newCore();
  await first.init(path);
  await first.send('SignUp', ann);

  const second = newCore();
  const configuration = JSON.stringify({ custom_app_path: path });
  expect(await second.init(path)).toBe(CoreStart.InUse);
  // Stopping the core ends this wait with false. The second wait below is left pending until the
  // first owner is killed.
  const inVain = second.core.waitForStore(configuration);
  await second.core.stop();
  expect(await inVain).toBe(false);
  let isFree = false;
  const free = second.core.waitForStore(configuration).then((isOurs) => (isFree = isOurs));
  // The answer to this event takes a trip to the first worker and back, which gives a wait that
  // ended too early the time to show itself. The reminder also serves the count below.
  await first.send('CreateReminder', { id: 'late' });
  expect(isFree).toBe(false);

  first.kill();
  expect(await free).toBe(true);
  const third = newCore();
  // The second core has the store as soon as its wait gave true, even before its own init, so the
  // third finds it in use.
  expect(await third.init(path)).toBe(CoreStart.InUse);
  expect(await second.init(path)).toBe(CoreStart.Ready);
  expect((await second.send('GetAllReminders')).items).toHaveLength(1);

  // One that stops answers first what it was asked, and can be started again.
  const late = second.send('CreateReminder', { id: 'later' });
  await second.core.stop();
  await late;
  expect(await third.init(path)).toBe(CoreStart.Ready);
  // One reminder is from the first core, which was killed, and one from the second, which was
  // stopped right after it was asked.
  expect((await third.send('GetAllReminders')).items).toHaveLength(2);
  expect(await second.init(path)).toBe(CoreStart.InUse);
  await third.core.stop();
  expect(await second.init(path)).toBe(CoreStart.Ready);

  // Moving to another folder frees this one.
  expect(await second.init(newPath())).toBe(CoreStart.Ready);
  expect(await newCore().init(path)).toBe(CoreStart.Ready);
});

it('carries over what a damaged store still has, and keeps its file until it is removed', async () => {
  const path = newPath();
  const folder = JSON.stringify({ custom_app_path: path });
  let core = newCore();
  expect(await core.init(path)).toBe(CoreStart.Ready);
  await core.send('SignUp', ann);
  core.kill();
  await whenStoreIsFree(path);
  for (const file of await filesOf(path)) {
    const stream = await file.createWritable({ keepExistingData: true });
    // Overwrites 8192 bytes from position 4096 on and keeps the rest, so each file still begins
    // with its name. The repeated 7 makes the damage easy to recognise afterwards.
    await stream.write({ type: 'write', position: 4096, data: new Uint8Array(8192).fill(7) });
    await stream.close();
  }
  core = newCore();
  expect(await core.init(path)).toBe(CoreStart.Damaged);
  // The size is noted before the recovery, to show below that the damaged file was kept whole.
  const { size } = (await core.core.damagedFiles(folder))[0]!;
  expect(await core.core.carryOver(folder)).toBe(CoreStart.Ready);

  const [file] = await core.core.damagedFiles(folder);
  expect(file!.size).toBe(size);
  // A byte of 7 reads as the character U+0007, so this long run is the damage written above.
  expect(await file!.text()).toContain('\u0007'.repeat(8192));
  await core.core.removeDamagedFiles(folder);
  expect(await core.core.damagedFiles(folder)).toEqual([]);
  // The files to spare were spoilt, too.
  const texts = await Promise.all((await filesOf(path)).map(async (one) => (await one.getFile()).text()));
  // Only files that begin with a slash, and so carry a name, must be free of the damage.
  expect(texts.filter((text) => text.startsWith('/') && text.includes('\u0007'.repeat(8192)))).toEqual([]);
});

/** The files in which the engine keeps a store. Each begins with the name that the engine gives it. */
async function filesOf(path: string): Promise<FileSystemFileHandle[]> {
  const root = await navigator.storage.getDirectory();
  // The path becomes a single folder name, in which no slash may stand: /test-1/2 gives
  // store-%2Ftest-1%2F2.
  const folder = await root.getDirectoryHandle(`store-${encodeURIComponent(path)}`);
  const files: FileSystemFileHandle[] = [];
  for await (const file of (await folder.getDirectoryHandle('.opaque')).values()) {
    files.push(file as FileSystemFileHandle);
  }
  return files;
}

it('writes log lines to files that can be read meanwhile, also before the start', async () => {
  const core = newCore();
  // The random id tells this line from those of other cores and earlier runs.
  const line = `The app says ${crypto.randomUUID()}`;
  core.core.backendLog(1, line);
  // The call above isn't awaited, so the files are read repeatedly until the line is there. The
  // pattern wants it at the very start of a file, after one word without spaces and the level 1.
  await expect
    .poll(async () => Promise.all((await core.core.readLogFiles()).map((file) => file.text())))
    .toContainEqual(expect.stringMatching(new RegExp(`^\\S+ 1 ${line}\n`)));
});
