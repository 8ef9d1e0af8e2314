import { afterEach, expect, it } from 'vitest';
import { CoreStart } from '~/bridge/protocol/native_core.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { readLogFiles } from './hosts/log_files.ts';
import { whenStoreIsFree } from './store/store_lock.ts';
import { WorkerCore } from './testing/worker_core.ts';

const ann = { email: 'ann@nuvex.io', name: 'Ann', password: 'secret' };
const cores: WorkerCore[] = [];
const newCore = () => {
  const core = new WorkerCore();
  cores.push(core);
  return core;
};
let lastPath = 0;
const newPath = () => `/test-${Date.now()}/${++lastPath}`;

afterEach(async () => {
  for (const core of cores.splice(0)) core.kill();
});

it('keeps data in the browser, secrets included, when the worker is killed', async () => {
  const path = newPath();
  let core = newCore();
  expect(await core.init(path)).toBe(CoreStart.Ready);
  const { id } = await core.send('SignUp', ann);
  await core.send('UpdateUserProfile', { id, openaiKey: 'sk-very-secret' });
  expect(await core.init(path)).toBe(CoreStart.Ready);
  expect(await core.send('GetUserProfile')).toMatchObject({ name: 'Ann', openaiKey: 'sk-very-secret' });

  core.kill();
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
  expect(await second.init(path)).toBe(CoreStart.InUse);
  let isFree = false;
  const free = whenStoreIsFree(path).then(() => (isFree = true));
  await first.send('CreateReminder', { id: 'late' });
  expect(isFree).toBe(false);

  first.kill();
  await free;
  expect(await second.init(path)).toBe(CoreStart.Ready);
  expect((await second.send('GetAllReminders')).items).toHaveLength(1);

  // Moving to another folder frees this one.
  expect(await second.init(newPath())).toBe(CoreStart.Ready);
  expect(await newCore().init(path)).toBe(CoreStart.Ready);
});

it('keeps a damaged file aside, and starts with a new store', async () => {
  const path = newPath();
  let core = newCore();
  await core.init(path);
  await core.send('SignUp', ann);
  core.kill();
  await whenStoreIsFree(path);

  const root = await navigator.storage.getDirectory();
  const folder = await root.getDirectoryHandle(`store-${encodeURIComponent(path)}`);
  const pool = await folder.getDirectoryHandle('.opaque');
  for await (const file of pool.values()) {
    const stream = await (file as FileSystemFileHandle).createWritable({ keepExistingData: true });
    await stream.write({ type: 'write', position: 4096, data: new Uint8Array(8192).fill(7) });
    await stream.close();
  }

  core = newCore();
  expect(await core.init(path)).toBe(CoreStart.Ready);
  expect(await core.codeOf(core.send('GetAnonUser'))).toBe(ErrorCode.RecordNotFound);
  const names: string[] = [];
  for await (const name of folder.keys()) names.push(name);
  const keptAside = names.filter((name) => name.startsWith('damaged-')).sort();
  expect(keptAside).toEqual([expect.stringMatching(/\.sqlite$/), expect.stringMatching(/\.sqlite-wal$/)]);
});

it('writes log lines to files that can be read meanwhile, also before the start', async () => {
  const core = newCore();
  const line = `The app says ${crypto.randomUUID()}`;
  core.core.backendLog(1, line);
  await expect
    .poll(async () => Promise.all((await readLogFiles()).map((file) => file.text())))
    .toContainEqual(expect.stringMatching(new RegExp(`^\\S+ 1 ${line}\n`)));
});
