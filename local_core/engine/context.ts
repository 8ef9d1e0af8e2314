import type { DescMessage, MessageInitShape } from '@bufbuild/protobuf';
import { type NotificationKind, notificationKinds } from '~/bridge/protocol/notifications.ts';
import { SubscribeObjectSchema } from '~proto/notification_pb.ts';
import type { Store } from '../store/store.ts';
import { type Encoded, encode } from './encoded.ts';

type PostedPayload<Kind extends NotificationKind> =
  (typeof notificationKinds)[Kind]['payload'] extends infer Schema
    ? Schema extends DescMessage
      ? [payload: MessageInitShape<Schema> | Encoded]
      : []
    : never;

/** What a handler works with while it serves one request. */
export class Context {
  readonly store: Store;
  /** The time of the request, in whole seconds since 1970. */
  readonly now = Math.floor(Date.now() / 1000);
  /** The encoded notifications, in order. They leave once the request's changes are safely stored. */
  readonly notifications: Uint8Array[] = [];
  /** Lines for the log, which leave with the notifications. */
  readonly warnings: string[] = [];

  /** Set by a request that makes room: it succeeds on a full device, too. */
  makesRoom = false;
  /** Set by a request that deletes for good: nothing that it deletes can be read in the store's files then. */
  leavesNoTrace = false;

  constructor(store: Store) {
    this.store = store;
  }

  /** Tells the screens of a change of the object `id`. Calls belong in the order that the screens rely on. */
  post<Kind extends NotificationKind>(kind: Kind, id: string, ...payloads: PostedPayload<Kind>): void {
    const { source, ty, payload: schema } = notificationKinds[kind];
    const [payload] = payloads as [] | [Encoded];
    this.notifications.push(
      encode(SubscribeObjectSchema, {
        source,
        ty,
        id,
        payload: schema && payload ? encode<DescMessage>(schema, payload) : undefined,
      }),
    );
  }

  /** Notes something odd that the request came through. The text holds nothing that the user has written. */
  warn(text: string): void {
    this.warnings.push(text);
  }

  /** Forgets what was to be told, as the request has changed nothing. */
  takeBack(): void {
    this.notifications.length = 0;
    this.warnings.length = 0;
    this.makesRoom = false;
    this.leavesNoTrace = false;
  }
}
