/*
 * Tests how a core starts, restarts, changes its folder and treats stores that it can't open.
 * Cores that share a host see the same folders, so a second core shows whether the first has let
 * go. Stores are spoiled through their raw bytes, which are then given to a new start.
 */
import { describe, expect, it } from 'vitest';
import { CoreStart } from '~/bridge/protocol/native_core.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { MemoryPlace } from './store/memory_place.ts';
import { loadSqlite } from './store/sqlite.ts';
import { Device } from './testing/device.ts';
import { MemoryHost } from './testing/memory_host.ts';
import { TestCore } from './testing/test_core.ts';

const reminder = { id: 'r', title: 'Water the plants' };

describe('starting', () => {
  it('lets requests wait for the start, and keeps the data over a restart in the same worker', async () => {
    const core = new TestCore();
    // Sent before any `init`, so it stays queued until the first start is done.
    const early = core.send('SignUp', { email: 'a@b.c', name: 'Ann', password: 'x' });
    expect(await core.init('/a')).toBe(CoreStart.Ready);
    const user = await early;
    // Not awaited before the restart: the store may close only after this request has been served.
    const queued = core.send('CreateReminder', reminder);
    expect(await core.init('/a')).toBe(CoreStart.Ready);
    await queued;
    expect(await core.send('GetUserProfile')).toEqual(user);
    expect((await core.send('GetAllReminders')).items).toMatchObject([reminder]);
  });

  it('moves to another data folder, and lets go of the former one', async () => {
    const core = await TestCore.withGuest();
    expect(await core.init('/other')).toBe(CoreStart.Ready);
    // The new folder has a store of its own in which nobody has signed in.
    expect(await core.codeOf(core.send('GetUserProfile'))).toBe(ErrorCode.UserUnauthorized);

    const second = new TestCore(core.host);
    expect(await second.init('/other')).toBe(CoreStart.InUse);
    expect(await second.codeOf(second.send('GetUserProfile'))).toBe(ErrorCode.RocksdbIOError);
    // The first core gave this folder up when it moved, so the second one gets it, with the guest
    // still in it.
    expect(await second.init('/data')).toBe(CoreStart.Ready);
    expect(await second.send('GetUserProfile')).toMatchObject({ name: 'Me' });
  });

  it('waits for files that the browser still closes after the last owner was killed', async () => {
    const device = new Device();
    const first = new TestCore(device);
    await first.init('/data');
    await first.core.stop();
    let held = 3;
    device.onOpen = () => {
      // Refuses the first three openings, at 3, 2 and 1, and lets the fourth and later ones pass.
      if (held-- > 0) throw new DOMException('', 'NoModificationAllowedError');
    };
    expect(await new TestCore(device).init('/data')).toBe(CoreStart.Ready);
  });

  it('answers "failed" for a configuration that names no folder', async () => {
    expect(await new TestCore().core.initSdk('{}')).toBe(CoreStart.Failed);
  });

  it('leaves the store of a newer version alone', async () => {
    const core = await TestCore.withGuest();
    core.core.store!.script('PRAGMA user_version = 1000');
    // The bytes are taken while the store is open, as `stop` closes it.
    const bytes = core.core.store!.bytes();
    await core.core.stop();
    await expect(TestCore.start(bytes, core.host)).rejects.toThrow(`start: ${CoreStart.TooNew}`);
  });

  it('leaves a damaged store as it is until its contents are carried over', async () => {
    const damaged = crypto.getRandomValues(new Uint8Array(8192));
    const host = new MemoryHost();
    host.places.set('/data', new MemoryPlace(await loadSqlite(), damaged));
    const core = new TestCore(host);
    const folder = JSON.stringify({ custom_app_path: '/data' });
    const kept = async () => {
      const files = await core.core.damagedFiles(folder);
      return Promise.all(files.map(async (file) => new Uint8Array(await file.arrayBuffer())));
    };
    // The second round shows that a failed start neither changes the damaged file nor keeps the
    // folder locked.
    for (let times = 0; times < 2; times++) {
      expect(await core.init('/data')).toBe(CoreStart.Damaged);
      expect(await core.codeOf(core.send('GetAnonUser'))).toBe(ErrorCode.RocksdbIOError);
      expect(await kept()).toEqual([damaged]);
    }
    expect(await core.core.carryOver(folder)).toBe(CoreStart.Ready);
    // The store is open now, so the answer comes from a handler: random bytes held no user to
    // carry over.
    expect(await core.codeOf(core.send('GetAnonUser'))).toBe(ErrorCode.RecordNotFound);
    // The damaged file outlasts the rescue and goes only with `removeDamagedFiles`.
    expect(await kept()).toEqual([damaged]);
    await core.core.removeDamagedFiles(folder);
    expect(await kept()).toEqual([]);
  });

  it.each(['users', 'session', 'settings', 'workspaces', 'views'])(
    'counts a store as damaged whose %s are unreadable',
    async (table) => {
      const core = await TestCore.withGuest();
      const sql = `SELECT rootpage FROM sqlite_schema WHERE name = '${table}'`;
      const page = core.core.store!.value<number>(sql)!;
      const size = core.core.store!.value<number>('PRAGMA page_size')!;
      // SQLite counts pages from 1, so page p lies from (p - 1) * size up to p * size. With pages
      // of 4096 bytes, page 5 is 16384 to 20480, the end not included. Only the table's root page
      // is overwritten, and the rest of the file stays valid.
      const bytes = core.core.store!.bytes().fill(7, (page - 1) * size, page * size);
      await core.core.stop();
      await expect(TestCore.start(bytes, core.host)).rejects.toThrow(`start: ${CoreStart.Damaged}`);
    },
  );
});
