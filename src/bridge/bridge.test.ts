/*
 * Runs the calls and notifications of the bridge against a core in memory, with real protobuf
 * bytes in both directions. `send` leaves a port and an encoded request in `HeldCore`, and the
 * test later posts an encoded response to that port, which settles the promise. Notifications come
 * in through the same `post`, but to `notificationPort()`. Each test gets a fresh connected core,
 * and the connection is dropped after it. Two tests connect something else instead: a worker that
 * fails, and a core behind a message channel.
 */
import { create, fromBinary, toBinary } from '@bufbuild/protobuf';
import { afterEach, beforeEach, describe, expect, test } from 'vitest';
import {
  ErrorCode,
  FFIRequestSchema,
  FFIResponseSchema,
  FFIStatusCode,
  NuvexErrorSchema,
} from '~proto/envelope_pb.ts';
import { ViewPBSchema } from '~proto/folder_pb.ts';
import { SubscribeObjectSchema } from '~proto/notification_pb.ts';
import { connectTo, disconnect } from './connection.ts';
import { makeNuvexError, send } from './dispatch.ts';
import { logRefusal } from './log_refusal.ts';
import { listen, listenToAll, notificationPort } from './notifications.ts';
import { connectCore, serveCore } from './protocol/core_channel.ts';
import type { DeviceCore, PostObject } from './protocol/native_core.ts';
import { notificationKinds } from './protocol/notifications.ts';

/** A core that keeps its requests until the test answers them, in whatever order and form. */
class HeldCore implements DeviceCore {
  /**
   * Does nothing until `storePostObject` replaces it, so an answer given before that would be
   * lost.
   */
  post: PostObject = () => {};
  readonly requests: { port: number; event: string; payload: Uint8Array | undefined }[] = [];
  readonly lines: string[] = [];
  initSdk = async () => 0;
  waitForStore = async () => true;
  /**
   * Rejects so that the channel test can see an error arrive on the other side with its message.
   */
  stop = async () => {
    throw new Error('It goes on.');
  };
  whenDamaged = async () => undefined;
  hasLostStore = async () => false;
  carryOver = async () => 0;
  damagedFiles = async () => [];
  removeDamagedFiles = async () => {};
  readLogFiles = async () => [];
  storePostObject = (post: PostObject) => {
    this.post = post;
  };
  setStreamPort = () => {};
  asyncEvent = (port: number, request: Uint8Array) => {
    const { event, payload } = fromBinary(FFIRequestSchema, request);
    this.requests.push({ port, event, payload });
  };
  backendLog = (_level: number, text: string) => void this.lines.push(text);

  /**
   * `index` counts the requests in the order they were sent. `code` is a plain number, so that a
   * test can also answer with a status that the enum lacks.
   */
  answer(index: number, code: number, payload: Uint8Array): void {
    const port = this.requests[index]?.port ?? 0;
    this.post(port, toBinary(FFIResponseSchema, create(FFIResponseSchema, { code, payload })));
  }
}

const view = (id: string) => toBinary(ViewPBSchema, create(ViewPBSchema, { id }));
let core: HeldCore;
beforeEach(() => {
  core = new HeldCore();
  connectTo(core);
});
afterEach(disconnect);

describe('send', () => {
  // Both requests wait at the same time. If answers were matched by order instead of by port, the
  // first caller would get "b".
  test('answers in reverse order reach their callers', async () => {
    const first = send('GetView', { value: 'a' });
    const second = send('GetView', { value: 'b' });
    core.answer(1, FFIStatusCode.Ok, view('b'));
    core.answer(0, FFIStatusCode.Ok, view('a'));
    expect(await first).toMatchObject({ kind: 'success', value: { id: 'a' } });
    expect(await second).toMatchObject({ kind: 'success', value: { id: 'b' } });
  });

  // An empty string is a default that protobuf leaves out, so this payload has zero bytes. It must
  // still differ from no payload at all.
  test('an event without payload sends an absent one', () => {
    void send('GetUserProfile');
    void send('GetView', { value: '' });
    expect(core.requests.map(({ payload }) => payload?.length)).toEqual([undefined, 0]);
  });

  // The status picks how the payload is read. An error that can be decoded brings its own code, an
  // empty one counts as `Internal`, and bytes that can't be decoded give `ProtobufSerde`, even
  // where the status was `Ok`.
  test.each([
    ['an error', FFIStatusCode.Err, new Uint8Array([8, 3, 18, 2, 104, 105]), ErrorCode.RecordNotFound],
    ['an error without content', FFIStatusCode.Err, new Uint8Array(), ErrorCode.Internal],
    [
      'a bug, in text that is no UTF-8',
      FFIStatusCode.Internal,
      new Uint8Array([0xff, 65]),
      ErrorCode.Internal,
    ],
    ['an unreadable message', FFIStatusCode.Ok, new Uint8Array([0xff, 0xff]), ErrorCode.ProtobufSerde],
    ['an unreadable error', FFIStatusCode.Err, new Uint8Array([0xff, 0xff]), ErrorCode.ProtobufSerde],
    ['an unknown status', 9, new Uint8Array(), ErrorCode.Internal],
  ])('%s is a failure', async (_name, status, payload, code) => {
    // Not awaited here, since the promise settles only after the answer below.
    const result = send('GetView', { value: 'a' });
    core.answer(0, status, payload);
    expect(await result).toMatchObject({ kind: 'failure', failure: { code } });
  });

  test('garbage in place of an answer is a failure', async () => {
    const result = send('GetView', { value: 'a' });
    // Posted directly, because `answer` would wrap the bytes in a well-formed response. Here the
    // response itself is unreadable.
    core.post(core.requests[0]?.port ?? 0, new Uint8Array([0xff, 0xff, 0xff]));
    expect(await result).toMatchObject({ kind: 'failure' });
  });

  test('a payload that has no bytes is never sent, and its contents stay out of the log', async () => {
    // The cast lets a string through where the message needs another type, so encoding fails. The
    // result can be awaited at once, as no core has to answer.
    const result = await send('CreateReminder', { title: 'diary', scheduledAt: 'diary' as never });
    expect(result).toMatchObject({ kind: 'failure', failure: { code: ErrorCode.ProtobufSerde } });
    expect(core.requests).toEqual([]);
    expect(core.lines.join()).toContain('Serial request failed. ');
    expect(core.lines.join()).not.toContain('diary');
  });

  test('the log has of a refusal what was refused and why, none of its words', async () => {
    const result = send('GetView', { value: 'a' });
    core.answer(
      0,
      FFIStatusCode.Err,
      toBinary(NuvexErrorSchema, makeNuvexError(ErrorCode.RecordNotFound, 'My diary')),
    );
    const answer = await result;
    if (answer.kind === 'failure') logRefusal(answer.failure);
    // Comparing the whole list proves that the message "My diary" was left out, and that nothing
    // else was logged.
    expect(core.lines).toEqual(['GetView was refused: RecordNotFound']);
  });

  test('a dead worker ends what waits, and what comes after', async () => {
    const worker = new FakeWorker();
    let reason = '';
    // Takes the place of the `HeldCore` from `beforeEach`. The callback disconnects, so the second
    // `send` below finds no core and has to fail instead of waiting forever.
    connectTo(
      connectCore(worker, (why) => {
        reason = why;
        disconnect();
      }),
    );
    const waiting = send('GetView', { value: 'a' });
    const place = { filename: 'core.js', lineno: 1, colno: 23 };
    worker.dispatch('error', { message: 'RangeError: my diary', ...place, preventDefault() {} });
    expect(await waiting).toMatchObject({ kind: 'failure', failure: { code: ErrorCode.Internal } });
    expect(await send('GetView', { value: 'b' })).toMatchObject({ kind: 'failure' });
    // Only the name of the error and its place are kept: the text behind "RangeError:" could hold
    // what a person wrote.
    expect(reason).toBe('RangeError core.js:1:23');
    expect(worker.terminated).toBe(true);
  });
});

class FakeWorker {
  terminated = false;
  readonly sent: unknown[] = [];
  readonly #listeners = new Map<string, ((event: never) => void)[]>();
  postMessage = (message: unknown) => void this.sent.push(message);
  terminate = () => {
    this.terminated = true;
  };
  addEventListener = (type: string, listener: (event: never) => void) => {
    // Makes a new array, so a listener added during `dispatch` isn't called in that same round.
    this.#listeners.set(type, [...(this.#listeners.get(type) ?? []), listener]);
  };
  dispatch(type: string, event: unknown) {
    for (const listener of this.#listeners.get(type) ?? []) listener(event as never);
  }
}

test('over the channel a core behaves as it does in place', async () => {
  const { port1, port2 } = new MessageChannel();
  // A `MessagePort` holds its messages back until it is started, unless `onmessage` is set.
  // Listeners added with `addEventListener` don't start it.
  port1.start();
  port2.start();
  serveCore(port2 as never, core);
  // A port has no `terminate`, which a worker has, so an empty one is added.
  const remote = connectCore(Object.assign(port1, { terminate() {} }) as never, () => {});
  connectTo(remote);
  expect(await remote.initSdk('{}')).toBe(0);
  await expect(remote.stop()).rejects.toThrow('It goes on.');
  const result = send('GetView', { value: 'a' });
  // Messages cross the channel asynchronously. Answering right after `send` would find no request
  // yet and post to port 0.
  await expect.poll(() => core.requests.length).toBe(1);
  core.answer(0, FFIStatusCode.Ok, view('a'));
  expect(await result).toMatchObject({ kind: 'success', value: { id: 'a' } });
  // An open port can keep Node running. Closing one end closes both.
  port1.close();
});

describe('listen', () => {
  const notify = (notification: {
    source?: string;
    ty: number;
    id: string;
    payload?: Uint8Array;
    error?: Uint8Array;
  }) =>
    core.post(
      notificationPort(),
      toBinary(SubscribeObjectSchema, create(SubscribeObjectSchema, notification)),
    );
  const { ty } = notificationKinds.DidUpdateView;

  test('hears only of its object, only the kinds that it names, and nothing once stopped', () => {
    const heard: unknown[] = [];
    const stop = listen('v', {
      DidUpdateView: (result) => heard.push(result.kind === 'success' && result.value.id),
    });
    // On the first notification this stops the listener before it and the one behind it. `later`
    // must then stay silent although that delivery is still going on. On "4" it calls both stop
    // functions again, which has to be harmless.
    const other = listen('v', {
      DidUpdateView: () => {
        stop();
        later();
      },
    });
    const later = listen('v', { DidUpdateView: () => heard.push('stopped, and told all the same') });
    notify({ ty, id: 'v', payload: view('1') });
    notify({ ty, id: 'w', payload: view('2') });
    notify({ ty: 999, id: 'v', payload: view('3') });
    notify({ ty, id: 'v', payload: view('4') });
    other();
    expect(heard).toEqual(['1']);
  });

  test('a listener to all hears of every object, but not of other things with the same number', () => {
    const heard: unknown[] = [];
    const stop = listenToAll({ DidUpdateView: (_result, objectId) => heard.push(objectId) });
    notify({ source: 'Folder', ty, id: 'v', payload: view('v') });
    // Has the same number and object as the line above, and only its source tells it apart.
    notify({ source: 'Database', ty, id: 'v' });
    notify({ source: 'Folder', ty, id: 'w', payload: view('w') });
    stop();
    notify({ source: 'Folder', ty, id: 'v', payload: view('v') });
    expect(heard).toEqual(['v', 'w']);
  });

  // An error wins over a readable payload, and an empty one still counts as an error because the
  // field is present.
  test.each([
    [
      'an error beside a payload',
      { payload: view('1'), error: new Uint8Array([8, 3]) },
      ErrorCode.RecordNotFound,
    ],
    ['an empty error', { error: new Uint8Array() }, ErrorCode.Internal],
    ['an unreadable payload', { payload: new Uint8Array([0xff]) }, ErrorCode.ProtobufSerde],
  ])('%s is a failure', (_name, content, code) => {
    const heard: unknown[] = [];
    const stop = listen('v', { DidUpdateView: (result) => heard.push(result) });
    // These bytes are no notification. The single entry expected below shows that they reach no
    // listener and don't keep the next one from arriving.
    core.post(notificationPort(), new Uint8Array([0xff]));
    notify({ ty, id: 'v', ...content });
    stop();
    expect(heard).toMatchObject([{ kind: 'failure', failure: { code } }]);
  });
});
