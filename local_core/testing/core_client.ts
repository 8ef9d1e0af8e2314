/*
 * Wraps each request in an envelope, hands its bytes to the core under a port number of its own,
 * and settles the caller's promise when bytes come back on that port. The core's posts all arrive
 * through one callback: one fixed port carries notifications, which are decoded and queued, and
 * the others carry answers. `send` adds the typed messages around `sendBytes`, which leaves the
 * payload as bytes and turns a failed status into an error.
 */
import { create, type DescMessage, fromBinary, type MessageShape, toBinary } from '@bufbuild/protobuf';
import { type AnswerOf, type CoreEvent, coreEvents, type RequestOf } from '~/bridge/protocol/events.ts';
import type { NativeCore } from '~/bridge/protocol/native_core.ts';
import {
  type NotificationKind,
  type NotificationOf,
  notificationKinds,
} from '~/bridge/protocol/notifications.ts';
import {
  ErrorCode,
  FFIRequestSchema,
  FFIResponseSchema,
  FFIStatusCode,
  NuvexErrorSchema,
} from '~proto/envelope_pb.ts';
import { SubscribeObjectSchema } from '~proto/notification_pb.ts';

/**
 * Answers get the ports above it, from 2 on, so the two never mix.
 */
const notificationPort = 1;

/** A request that the core has refused. */
export class CoreFailure extends Error {
  readonly code: ErrorCode;
  readonly payload: Uint8Array;

  constructor(code: ErrorCode, message: string, payload: Uint8Array) {
    super(`${ErrorCode[code]}: ${message}`);
    this.code = code;
    this.payload = payload;
  }
}

export interface Notification<Kind extends NotificationKind = NotificationKind> {
  kind: Kind;
  id: string;
  payload: NotificationOf<Kind>;
}

/** Speaks to a core in bytes, as the app does, and remembers what it posts. */
export class CoreClient {
  readonly core: NativeCore;
  /** All that was posted since `takeNotifications`, in order. */
  notifications: Notification[] = [];
  /**
   * The requests under way, by port. An entry goes when its answer comes.
   */
  readonly #answers = new Map<number, (response: Uint8Array) => void>();
  #lastPort = notificationPort;

  constructor(core: NativeCore) {
    this.core = core;
    // The callback is in place before the core learns where to post, so that no notification comes
    // too early.
    core.storePostObject((port, bytes) => this.#receive(port, bytes));
    core.setStreamPort(notificationPort);
  }

  /** Opens the data folder `path`, and gives one of `CoreStart`. */
  init(path: string): Promise<number> {
    return this.core.initSdk(JSON.stringify({ custom_app_path: path }));
  }

  /** The answer; a refusal is thrown as a `CoreFailure`. */
  async send<Event extends CoreEvent>(
    event: Event,
    ...[request]: RequestOf<Event> extends undefined ? [] : [RequestOf<Event>]
  ): Promise<AnswerOf<Event>> {
    const { payload, answer } = coreEvents[event] as {
      payload: DescMessage | null;
      answer: DescMessage | null;
    };
    // An event without a payload schema sends no payload at all; one with a schema sends an
    // encoded message, which may be zero bytes long.
    const bytes = payload
      ? toBinary(payload, create(payload, request as Record<string, unknown> | undefined))
      : undefined;
    const answerBytes = await this.sendBytes(event, bytes);
    return (answer ? fromBinary(answer, answerBytes) : undefined) as AnswerOf<Event>;
  }

  /** The code with which the core refuses the request. */
  async codeOf(answer: Promise<unknown>): Promise<ErrorCode> {
    try {
      await answer;
    } catch (failure) {
      // Any other error passes through unchanged, so an internal failure isn't taken for a
      // refusal.
      if (failure instanceof CoreFailure) return failure.code;
      throw failure;
    }
    throw new Error('The request succeeded.');
  }

  async sendBytes(event: string, payload?: Uint8Array): Promise<Uint8Array> {
    const request = toBinary(FFIRequestSchema, create(FFIRequestSchema, { event, payload }));
    const response = fromBinary(FFIResponseSchema, await this.#ask(request));
    // An internal failure carries plain text as its payload and becomes an ordinary `Error`; a
    // refusal carries an encoded message with a code and details of its own.
    if (response.code === FFIStatusCode.Internal) {
      throw new Error(`${new TextDecoder().decode(response.payload)}`);
    }
    if (response.code === FFIStatusCode.Ok) return response.payload;
    const { code, msg, payload: details } = fromBinary(NuvexErrorSchema, response.payload);
    throw new CoreFailure(code, msg, details);
  }

  /** The notifications since the last call, and forgets them. */
  takeNotifications(): Notification[] {
    const taken = this.notifications;
    this.notifications = [];
    return taken;
  }

  /** As `takeNotifications`, in short: "DidUpdateView @id". */
  takeNotificationNames(): string[] {
    return this.takeNotifications().map(({ kind, id }) => `${kind} @${id}`);
  }

  #ask(request: Uint8Array): Promise<Uint8Array> {
    const port = ++this.#lastPort;
    return new Promise((resolve) => {
      // Registered before the request leaves, as the answer could come before `asyncEvent`
      // returns.
      this.#answers.set(port, resolve);
      this.core.asyncEvent(port, request);
    });
  }

  #receive(port: number, bytes: Uint8Array): void {
    if (port === notificationPort) this.notifications.push(readNotification(bytes));
    else {
      this.#answers.get(port)!(bytes);
      this.#answers.delete(port);
    }
  }
}

/**
 * Finds the kind whose source and type both match, and decodes the payload with its schema; a kind
 * without a schema gets an undefined payload. An error in the notification or an unknown pair
 * throws, so nothing unexpected is quietly dropped.
 */
function readNotification(bytes: Uint8Array): Notification {
  const { source, ty, id, payload, error } = fromBinary(SubscribeObjectSchema, bytes);
  if (error) throw new Error(`A notification of ${source} ${ty} @${id} has an error.`);
  for (const [name, kind] of Object.entries(notificationKinds)) {
    if (kind.source !== source || kind.ty !== ty) continue;
    const schema = kind.payload as DescMessage | null;
    const message = schema ? fromBinary(schema, payload!) : undefined;
    return {
      kind: name as NotificationKind,
      id,
      payload: message as MessageShape<DescMessage>,
    } as Notification;
  }
  throw new Error(`Nobody knows the notification ${source} ${ty}.`);
}
