import { fromBinary } from '@bufbuild/protobuf';
import { makeFailure, makeSuccess } from '~/base/result.ts';
import { ErrorCode, NuvexErrorSchema } from '~proto/envelope_pb.ts';
import { type SubscribeObject, SubscribeObjectSchema } from '~proto/notification_pb.ts';
import { openPort } from './connection.ts';
import { type CoreResult, makeNuvexError } from './dispatch.ts';
import { logError } from './log.ts';
import { rememberSource } from './log_refusal.ts';
import { type NotificationKind, type NotificationOf, notificationKinds } from './protocol/notifications.ts';

/** For each kind of change that the caller wants to hear of, what to do with it. */
type NotificationHandlers = {
  readonly [Kind in NotificationKind]?: (result: CoreResult<NotificationOf<Kind>>, objectId: string) => void;
};

type Listener = (notification: SubscribeObject) => void;

const listeners = new Map<string, Set<Listener>>();
const listenersToAll = new Set<Listener>();
let streamPort: number | undefined;

/**
 * Hears of the changes of one object, in the order in which the core reports them, until the
 * function that it returns is called. Start listening before reading: what happens in between is
 * then not missed.
 */
export function listen(objectId: string, handlers: NotificationHandlers): () => void {
  const listener = listenerOf(handlers, ({ ty }) => ty);
  const ofObject = listeners.get(objectId) ?? new Set();
  listeners.set(objectId, ofObject.add(listener));
  return () => {
    ofObject.delete(listener);
    if (ofObject.size === 0 && listeners.get(objectId) === ofObject) listeners.delete(objectId);
  };
}

/** Hears of the named changes in every object: for what mirrors thousands of them. */
export function listenToAll(handlers: NotificationHandlers): () => void {
  // Without the id of an object, only the source tells apart what shares a number.
  const listener = listenerOf(handlers, ({ source, ty }) => `${source} ${ty}`);
  listenersToAll.add(listener);
  return () => void listenersToAll.delete(listener);
}

type Handler = (result: CoreResult<never>, objectId: string) => void;

/** `keyOf` says what must agree for a notification to be of a kind. */
function listenerOf<Key>(
  handlers: NotificationHandlers,
  keyOf: (kind: { source: string; ty: number }) => Key,
): Listener {
  const byKey = new Map<Key, [NotificationKind, Handler]>();
  for (const [name, handler] of Object.entries(handlers)) {
    const kind = name as NotificationKind;
    byKey.set(keyOf(notificationKinds[kind]), [kind, handler as Handler]);
  }
  return (notification) => {
    const found = byKey.get(keyOf(notification));
    if (found) found[1](resultOf(found[0], notification) as CoreResult<never>, notification.id);
  };
}

/** The port on which the core reports changes: one for as long as the app runs. */
export function notificationPort(): number {
  streamPort ??= openPort({ receive, end: () => {} });
  return streamPort;
}

function receive(bytes: Uint8Array): void {
  let notification: SubscribeObject;
  try {
    notification = fromBinary(SubscribeObjectSchema, bytes);
  } catch (error) {
    logError(`SubscribeObject deserialize error: ${error instanceof Error ? error.name : ''}`);
    return;
  }
  tell(listenersToAll, notification);
  tell(listeners.get(notification.id), notification);
}

function tell(listening: Set<Listener> | undefined, notification: SubscribeObject): void {
  for (const listener of [...(listening ?? [])]) {
    // One that an earlier one has stopped hears no more.
    if (!listening?.has(listener)) continue;
    try {
      listener(notification);
    } catch (error) {
      logError(error);
    }
  }
}

function resultOf(kind: NotificationKind, { payload, error }: SubscribeObject): CoreResult<unknown> {
  const schema = notificationKinds[kind].payload;
  try {
    if (error) {
      const failure = fromBinary(NuvexErrorSchema, error);
      rememberSource(failure, kind);
      return makeFailure(failure);
    }
    return makeSuccess(schema ? fromBinary(schema, payload ?? new Uint8Array()) : undefined);
  } catch {
    logError(`The payload of ${kind} is unreadable`);
    return makeFailure(
      makeNuvexError(ErrorCode.ProtobufSerde, "A change couldn't be read. Open the page again to see it."),
    );
  }
}
