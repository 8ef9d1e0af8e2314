/*
 * Tests a core whose device runs out of room or whose start is cut short. `Writer` keeps its own
 * record of the text of each page, and `check` compares that with what the core gives back. The
 * tests set the room or a hook on the test device, write until a refusal, and then free room or
 * start again to see what is left.
 */
import { describe, expect, it, vi } from 'vitest';
import { BlockActionTypePB } from '~proto/document_pb.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { Device } from './testing/device.ts';
import { TestCore } from './testing/test_core.ts';

/** A core on a device, with pages that have a long text each. */
class Writer {
  readonly device = new Device();
  core!: TestCore;
  /** What was answered to be stored, by the pages' ids. */
  readonly stored = new Map<string, string>();

  static async start(): Promise<Writer> {
    const writer = new Writer();
    writer.core = await TestCore.start(undefined, writer.device);
    await writer.core.send('SignUp', { email: 'guest@nuvex.io', name: 'Me', password: 'secret' });
    return writer;
  }

  /** Makes a page of 200,000 letters; its code when it is refused. */
  async write(word: string): Promise<ErrorCode | undefined> {
    const { core } = this;
    const { id: parentViewId } = await core.send('ReadCurrentWorkspace');
    try {
      const { id: documentId } = await core.send('CreateView', { parentViewId, name: 'Page' });
      // Noted before the text is written: when a later step is refused, the page exists without a
      // text, and `check` expects just that.
      this.stored.set(documentId, '');
      const { pageId: parentId } = await core.send('OpenDocument', { documentId });
      // The word and its space are repeated to fill the size: "Milk " has 5 letters, so 40,000
      // times. "Bread " has 6, and `repeat` cuts 33,333.3 down to 33,333, which makes 199,998.
      const data = JSON.stringify({ delta: [{ insert: `${word} `.repeat(2e5 / (word.length + 1)) }] });
      const payload = { block: { id: 'text', ty: 'paragraph', data, childrenId: 'c' }, parentId };
      await core.send('ApplyAction', {
        documentId,
        actions: [{ action: BlockActionTypePB.Insert, payload }],
      });
      this.stored.set(documentId, data);
      return undefined;
    } catch (failure) {
      return core.codeOf(Promise.reject(failure));
    }
  }

  async writeUntilFull(): Promise<void> {
    // Ends at the first refusal, whatever its code. The device's room must be limited before, or
    // this never ends.
    while ((await this.write('Milk')) === undefined);
  }

  /** Fails when something is missing that was answered to be stored. */
  async check(): Promise<void> {
    for (const [documentId, data] of this.stored) {
      const { blocks } = await this.core.send('OpenDocument', { documentId });
      // A page without the block counts as an empty text, which matches the '' that `write` notes
      // first.
      expect(blocks.text?.data ?? '').toBe(data);
    }
    expect(this.core.core.store!.column('PRAGMA integrity_check')).toEqual(['ok']);
  }

  async deleteForGood(id: string): Promise<void> {
    await this.core.send('DeleteView', { items: [id] });
    await this.core.send('PermanentlyDeleteTrashItem', { items: [{ id }] });
    this.stored.delete(id);
  }
}

describe('on a full device', () => {
  it.each([true, false])(
    'opens, deletes and then has room again (the browser throws: %s)',
    async (throws) => {
      const writer = await Writer.start();
      const { device } = writer;
      device.throwsWhenFull = throws;
      await writer.write('Milk');
      device.room = device.used + 500_000;
      await writer.writeUntilFull();
      // Others take the rest.
      device.room = device.used;
      // Each round restarts the full core, sees a write refused, deletes one full page and writes
      // another, so the device is full again for the next round.
      for (let times = 0; times < 10; times++) {
        writer.core = await writer.core.reopen();
        await writer.check();
        expect(await writer.write('Bread')).toBe(ErrorCode.ExcessStorageLimited);
        // A Map keeps the order of insertion, so the first key is the page that was stored longest
        // ago.
        const [oldest] = writer.stored.keys();
        await writer.core.send('UpdateView', { viewId: oldest!, name: `Takes no more room ${times}` });
        // Removes the pages that a refused write left without a text. Deleting the entry at hand
        // while looping over a Map skips none of the others.
        for (const [id, text] of writer.stored) if (!text) await writer.deleteForGood(id);
        await writer.deleteForGood(oldest!);
        expect(await writer.write('Bread')).toBeUndefined();
      }
      await writer.check();
    },
  );

  it('takes what comes once there is room', async () => {
    const writer = await Writer.start();
    writer.device.room = writer.device.used;
    await writer.writeUntilFull();
    writer.device.room = Number.POSITIVE_INFINITY;
    expect(await writer.write('Bread')).toBeUndefined();
    await writer.check();
  });

  it('refuses each of many changes without trying all others again', async () => {
    const writer = await Writer.start();
    writer.device.room = writer.device.used;
    await writer.writeUntilFull();
    const { core } = writer;
    const [documentId] = writer.stored.keys();
    const { pageId: parentId } = await core.send('OpenDocument', { documentId: documentId! });
    const data = JSON.stringify({ delta: [{ insert: 'Bread '.repeat(4e4) }] });
    // The spy counts the calls and still runs the real `step`.
    const step = vi.spyOn(core.core.store!, 'step');
    const insert = (_: unknown, index: number) => {
      const payload = { block: { id: `${index}`, ty: 'paragraph', data, childrenId: `c${index}` }, parentId };
      const actions = [{ action: BlockActionTypePB.Insert, payload }];
      return core.codeOf(core.send('ApplyAction', { documentId: documentId!, actions }));
    };
    const codes = await Promise.all(Array.from({ length: 100 }, insert));
    expect(new Set(codes)).toEqual(new Set([ErrorCode.ExcessStorageLimited]));
    // With 100 requests this allows fewer than 2.5 steps for each on average. Trying all the
    // others again for each refusal would take thousands.
    expect(step.mock.calls.length).toBeLessThan(250);
  });
});

it('leaves nothing to read of a page that was deleted for good', async () => {
  const writer = await Writer.start();
  await writer.write('Secret');
  const [id] = writer.stored.keys();
  await writer.core.send('UpdateView', { viewId: id!, name: 'Hidden' });
  const readable = () => ['Secret', 'Hidden'].filter((word) => writer.device.contents.includes(word));
  // Shows that the search finds both words while the page exists. Without this, the last check
  // would also pass if it could never find anything.
  expect(readable()).toEqual(['Secret', 'Hidden']);
  await writer.deleteForGood(id!);
  expect(readable()).toEqual([]);
});

it('starts after a first start that ended at any of its files', async () => {
  const device = new Device();
  let left = 0;
  device.onNewFile = () => {
    // Lets `left` files be made and throws at the next one. After that the counter is negative, so
    // it doesn't throw again.
    if (left-- === 0) throw new Error('The core ended.');
  };
  let cutShort = 0;
  // Each round begins without files and ends one file later than the round before, until a start
  // gets through. If a start makes 3 files, rounds 0, 1 and 2 are cut short and round 3 leaves the
  // loop.
  for (; ; cutShort++) {
    device.files.clear();
    left = cutShort;
    if (
      await TestCore.start(undefined, device).then(
        () => true,
        () => false,
      )
    )
      break;
    // Infinity minus one stays Infinity, so the second start, on the files that the first one
    // left, isn't cut short.
    left = Number.POSITIVE_INFINITY;
    await (await TestCore.start(undefined, device)).core.stop();
  }
  // At least two different places must have been tried, or the loop would have proved little.
  expect(cutShort).toBeGreaterThan(1);
});
