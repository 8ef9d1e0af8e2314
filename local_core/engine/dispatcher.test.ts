/*
 * Runs the dispatcher over a store in memory, with two small handlers and an outlet that notes
 * what comes out. Requests are written as short strings such as "CloseView a" and encoded before
 * they are served. The tests then compare the order of answers and notifications, the words left
 * in the store, and the log. The second word picks the outcome, such as a refusal, a fault or a
 * full store. Each test sets up a store of its own, so none sees the words of another.
 */
import { create, fromBinary, toBinary } from '@bufbuild/protobuf';
import { describe, expect, it, vi } from 'vitest';
import {
  ErrorCode,
  FFIRequestSchema,
  FFIResponseSchema,
  FFIStatusCode,
  NuvexErrorSchema,
} from '~proto/envelope_pb.ts';
import { ViewIdPBSchema } from '~proto/folder_pb.ts';
import { SubscribeObjectSchema } from '~proto/notification_pb.ts';
import { MemoryPlace } from '../store/memory_place.ts';
import { openStore } from '../store/open_store.ts';
import { loadSqlite } from '../store/sqlite.ts';
import type { Store } from '../store/store.ts';
import { Dispatcher } from './dispatcher.ts';
import type { Handlers } from './handlers.ts';
import { refuse } from './refusal.ts';

/** `CloseView` stores and announces the word it is given, then does what the word says. */
const handlers: Handlers = {
  CloseView(context, { value }) {
    context.store.run('INSERT INTO words VALUES (?)', value);
    context.post('DidUpdateCell', value);
    if (value === 'refuse') refuse(ErrorCode.InvalidParams, 'Not this word.');
    // Set anew in each run, since the dispatcher clears it before a call runs a second time.
    context.leavesNoTrace = value === 'forget';
    if (value === 'break') throw new TypeError('secret words');
    // Ten million bytes can't fit where a test allows 100 pages, as a page of SQLite has 65,536
    // bytes at most.
    if (value.startsWith('fill')) context.store.run('INSERT INTO words VALUES (zeroblob(10000000))');
  },
  SetLatestView: {
    async prepare(context, { value }) {
      // Counted before the wait, so the number in the stored word tells which earlier requests
      // were committed by then.
      const before = context.store.column('SELECT word FROM words').length;
      await new Promise((resolve) => setTimeout(resolve, 5));
      if (value === 'refuse') refuse(ErrorCode.InvalidParams, 'Not this word.');
      return () => {
        context.store.run('INSERT INTO words VALUES (?)', `${value} after ${before}`);
      };
    },
  },
};

interface Setting {
  store: Store;
  /** What was posted, in short. */
  posted: string[];
  log: string[];
  serve(...requests: (string | Uint8Array)[]): Promise<void>;
}

async function setUp(present = handlers, loadMore?: () => Promise<Handlers>): Promise<Setting> {
  const sqlite = await loadSqlite();
  const schema = { steps: [{ name: 'words', sql: 'CREATE TABLE words (word)' }], essential: [], memory: '' };
  const store = (await openStore(sqlite, new MemoryPlace(sqlite), schema)) as Store;
  const posted: string[] = [];
  const log: string[] = [];
  // The outlet's type isn't exported, so it is taken from the constructor's fourth parameter.
  const outlet: ConstructorParameters<typeof Dispatcher>[3] = {
    answer(port, bytes) {
      const { code, payload } = fromBinary(FFIResponseSchema, bytes);
      // Only an Err answer carries an encoded error; the payload of an Internal one is plain text.
      const error = code === FFIStatusCode.Err ? ErrorCode[fromBinary(NuvexErrorSchema, payload).code] : '';
      posted.push(`${port} ${FFIStatusCode[code]} ${error}`.trim());
    },
    notify: (bytes) => posted.push(`! ${fromBinary(SubscribeObjectSchema, bytes).id}`),
    logError: (text) => log.push(text),
    logWarning: (text) => log.push(text),
    failed: () => {},
    // Frees nothing, so the second try on a full store fails as well and its error becomes the
    // answer.
    makeRoom: async () => {},
  };
  const dispatcher = new Dispatcher(store, present, () => true, outlet, loadMore);
  const encode = (request: string) => {
    const [event, value] = request.split(' ');
    const payload = toBinary(ViewIdPBSchema, create(ViewIdPBSchema, { value }));
    return toBinary(FFIRequestSchema, create(FFIRequestSchema, { event, payload }));
  };
  // The port is the request's position, so "1 Err InvalidParams" answers the second one.
  const serve: Setting['serve'] = (...requests) =>
    dispatcher.serve(
      requests.map((request, port) => ({
        port,
        bytes: typeof request === 'string' ? encode(request) : request,
      })),
    );
  return { store, posted, log, serve };
}

const words = (store: Store) => store.column('SELECT word FROM words WHERE length(word) < 100');

describe('the dispatcher', () => {
  it('answers in order, and takes back only what failed', async () => {
    const { store, posted, log, serve } = await setUp();
    // The last request has to wait, so the four before it are committed first. It then counts a
    // and b, as the refused and the broken word were rolled back, and stores "c after 2".
    await serve('CloseView a', 'CloseView refuse', 'CloseView b', 'CloseView break', 'SetLatestView c');
    expect(words(store)).toEqual(['a', 'b', 'c after 2']);
    const answers = ['! a', '0 Ok', '1 Err InvalidParams', '! b', '2 Ok', '3 Internal', '4 Ok'];
    expect(posted).toEqual(answers);
    expect(log).toHaveLength(1);
    expect(log[0]).toMatch(/^CloseView failed: TypeError/);
    // An error's message may quote what the user has written, so it must not get into the line.
    expect(log[0]).not.toContain('secret words');
  });

  it('waits for handlers that come later, once, and tries again when they could not be loaded', async () => {
    const { SetLatestView, CloseView } = handlers;
    const load = vi.fn(async () => ({ CloseView }) as Handlers);
    load.mockRejectedValueOnce(new TypeError('no network'));
    const { store, posted, serve } = await setUp({ SetLatestView } as Handlers, load);
    // The first "CloseView" calls the loader, which fails, and that error becomes its answer.
    // "SetLatestView c" therefore counts one word. "CloseView d" loads again and succeeds, after
    // which the loader is dropped: "refuse" finds its handler at once, and "GetView" is refused
    // without a third call.
    await serve(
      'SetLatestView a',
      'CloseView b',
      'SetLatestView c',
      'CloseView d',
      'CloseView refuse',
      'GetView x',
    );
    expect(words(store)).toEqual(['a after 0', 'c after 1', 'd']);
    expect(posted).toEqual([
      '0 Ok',
      '1 Internal',
      '2 Ok',
      '! d',
      '3 Ok',
      '4 Err InvalidParams',
      '5 Err NotSupportYet',
    ]);
    expect(load).toHaveBeenCalledTimes(2);
  });

  it('refuses what it cannot read', async () => {
    const { posted, serve } = await setUp();
    // The envelope itself can be read here; only the payload inside it is cut off in the middle of
    // a number.
    const brokenPayload = toBinary(
      FFIRequestSchema,
      create(FFIRequestSchema, { event: 'CloseView', payload: new Uint8Array([0xff]) }),
    );
    // "toString" is a member that every plain object inherits, so a lookup that didn't ask for own
    // members would take it for an event.
    await serve(new Uint8Array([0xff]), brokenPayload, 'toString x', 'GetView x', 'SetLatestView refuse');
    const codes = ['ProtobufSerde', 'ProtobufSerde', 'NotSupportYet', 'NotSupportYet', 'InvalidParams'];
    expect(posted).toEqual(codes.map((code, port) => `${port} Err ${code}`));
  });

  it('reports a full store, and serves what still has room', async () => {
    const { store, posted, serve } = await setUp();
    store.script('PRAGMA max_page_count = 100');
    // The full store spoils the shared commit, so a is served alone. Then "fill" fails alone, room
    // is made, and it fails again, which gives its answer. The next request is still tried.
    await serve('CloseView a', 'CloseView fill', 'CloseView b');
    expect(posted).toEqual(['! a', '0 Ok', '1 Err ExcessStorageLimited', '! b', '2 Ok']);
    expect(words(store)).toEqual(['a', 'b']);
  });

  it('wipes the journal for each request that leaves no trace, whoever shares its commit, and answers it in any case', async () => {
    const { store, posted, log, serve } = await setUp();
    const wipe = vi.spyOn(store, 'wipeJournal');
    await serve('CloseView a', 'CloseView forget', 'CloseView b');
    await serve('CloseView c');
    // One call for the three requests that were served together, and none for c, which doesn't ask
    // for it.
    expect(wipe).toHaveBeenCalledTimes(1);
    wipe.mockImplementation(() => {
      throw new Error('disk I/O error');
    });
    // Emptied in place, because the outlet keeps adding to this same array.
    posted.length = 0;
    await serve('CloseView forget');
    expect(posted).toEqual(['! forget', '0 Ok']);
    expect(log).toHaveLength(1);
  });

  it('stores nothing and announces nothing of a request whose commit fails', async () => {
    const { store, posted, serve } = await setUp();
    // Bound before the spy replaces it, or the mock would call itself without end.
    const run = store.run.bind(store);
    let failures = 2;
    vi.spyOn(store, 'run').mockImplementation((sql, ...values) => {
      // The shared commit, then that of the first request alone.
      if (sql === 'COMMIT' && failures-- > 0)
        throw Object.assign(new Error('disk I/O error'), { resultCode: 10 });
      return run(sql, ...values);
    });
    // Both commits that hold a fail, so a gets the error and its notification is never sent. The
    // third commit, with b alone, goes through.
    await serve('CloseView a', 'CloseView b');
    expect(posted).toEqual(['0 Err RocksdbIOError', '! b', '1 Ok']);
    expect(words(store)).toEqual(['b']);
  });
});
