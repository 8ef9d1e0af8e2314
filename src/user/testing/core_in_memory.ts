/*
 * Lets tests run the app's bridge against a LocalCore in memory, while watching and steering what
 * it answers. start connects an instance through initNativeSdk. From then on asyncEvent notes each
 * request and answers it from the script if there is one, else passes it to the LocalCore.
 * Scripted answers, reported changes and the core's own messages all leave through the same #post,
 * so they share one order.
 */
import { create, type DescMessage, fromBinary, type MessageInitShape, toBinary } from '@bufbuild/protobuf';
import { initNativeSdk } from '~/bridge/core_initialisation.ts';
import { type AnswerOf, type CoreEvent, coreEvents, type RequestOf } from '~/bridge/protocol/events.ts';
import type { NativeCore, PostObject } from '~/bridge/protocol/native_core.ts';
import { type NotificationKind, notificationKinds } from '~/bridge/protocol/notifications.ts';
import {
  type ErrorCode,
  FFIRequestSchema,
  type FFIResponse,
  FFIResponseSchema,
  FFIStatusCode,
  NuvexErrorSchema,
} from '~proto/envelope_pb.ts';
import { SubscribeObjectSchema } from '~proto/notification_pb.ts';
import { nextTurn } from '../../../local_core/engine/next_turn.ts';
import { LocalCore } from '../../../local_core/local_core.ts';
import { MemoryHost } from '../../../local_core/testing/memory_host.ts';

/** The local core in memory with the app connected to it. A test can script the answers to some events. */
export class CoreInMemory implements NativeCore {
  readonly #core = new LocalCore(new MemoryHost());
  /**
   * Holds one response per event name. It serves every later request of that event until it is
   * replaced or allow removes it.
   */
  readonly #scripted = new Map<string, FFIResponse>();
  /**
   * Does nothing until storePostObject is called, so a message posted earlier would be lost.
   */
  #post: PostObject = () => {};
  #streamPort = 0;
  readonly requests: { event: string; payload: Uint8Array | undefined }[] = [];
  readonly log: string[] = [];

  static async start(): Promise<CoreInMemory> {
    const core = new CoreInMemory();
    await initNativeSdk(core, {
      root: '/',
      app_version: '1.0.0',
      custom_app_path: '/data',
      origin_app_path: '/data',
      device_id: '',
      authenticator_type: 0,
      supabase_config: { url: '', anon_key: '' },
      velquist_cloud_config: { base_url: '', ws_base_url: '', gotrue_url: '' },
      envs: {},
    });
    return core;
  }

  refuse(event: CoreEvent, code: ErrorCode): void {
    // The message can be foretold: refusing UpdateUserProfile gives 'No UpdateUserProfile.', which
    // a test can look for on the screen.
    const error = create(NuvexErrorSchema, { code, msg: `No ${event}.` });
    this.#script(event, FFIStatusCode.Err, toBinary(NuvexErrorSchema, error));
  }

  /** Answers in the core's place. */
  answer<Event extends CoreEvent>(event: Event, answer?: Partial<AnswerOf<Event>>): void {
    // The schema is null for an event that has no answer; the response then carries no bytes.
    // Fields left out of a given answer take their protobuf defaults.
    const schema = coreEvents[event].answer as DescMessage | null;
    const message = schema && create(schema, answer as Record<string, unknown>);
    this.#script(event, FFIStatusCode.Ok, message ? toBinary(schema, message) : new Uint8Array());
  }

  /** Leaves the event to the core again. */
  allow(event: CoreEvent): void {
    this.#scripted.delete(event);
  }

  /** Tells of a change in the core's place, as another core might. */
  report<Kind extends NotificationKind>(
    kind: Kind,
    id: string,
    change: MessageInitShape<NonNullable<(typeof notificationKinds)[Kind]['payload']>>,
  ): void {
    const {
      source,
      ty,
      payload: schema,
    } = notificationKinds[kind] as { source: string; ty: number; payload: DescMessage };
    // The change is encoded twice: first by its own schema, then as the payload of a
    // SubscribeObject whose source and ty say which kind it is.
    const payload = toBinary(schema, create(schema, change));
    this.#post(
      this.#streamPort,
      toBinary(SubscribeObjectSchema, create(SubscribeObjectSchema, { source, ty, id, payload })),
    );
  }

  #script(event: CoreEvent, code: FFIStatusCode, payload: Uint8Array): void {
    this.#scripted.set(event, create(FFIResponseSchema, { code, payload }));
  }

  /** What was asked with this event, oldest first. */
  requestsOf<Event extends CoreEvent>(event: Event): RequestOf<Event>[] {
    const schema = coreEvents[event].payload;
    // Refused and scripted requests are in here too, because asyncEvent notes a request before it
    // looks for a response. An event without a payload yields undefined for each time it was sent.
    return this.requests
      .filter((request) => request.event === event)
      .map(
        ({ payload }) => (schema && payload ? fromBinary(schema, payload) : undefined) as RequestOf<Event>,
      );
  }

  /**
   * These members are arrow functions, so they keep their `this` even when called apart from the
   * object.
   */
  initSdk = (configuration: string) => this.#core.initSdk(configuration);
  setStreamPort = (port: number) => {
    // Kept here as well as in the core, since report posts to this port itself.
    this.#streamPort = port;
    this.#core.setStreamPort(port);
  };
  backendLog = (_level: number, text: string) => void this.log.push(text);
  /** Each message comes in a turn of its own, as from a worker: what was posted first is dealt with first. */
  storePostObject = (post: PostObject) => {
    this.#post = (port, bytes) => void nextTurn().then(() => post(port, bytes));
    // The core gets the delayed function and not the bare one; otherwise its messages could
    // overtake scripted ones.
    this.#core.storePostObject(this.#post);
  };
  asyncEvent = (port: number, request: Uint8Array) => {
    const { event, payload } = fromBinary(FFIRequestSchema, request);
    this.requests.push({ event, payload });
    const response = this.#scripted.get(event);
    // A scripted event never reaches the LocalCore, so nothing is stored or changed there.
    if (response) this.#post(port, toBinary(FFIResponseSchema, response));
    else this.#core.asyncEvent(port, request);
  };
}
