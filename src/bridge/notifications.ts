import { fromBinary } from '@bufbuild/protobuf';
import { makeFailure, makeSuccess } from '~/base/result.ts';
import { ErrorCode, NuvexErrorSchema } from '~proto/envelope_pb.ts';
import { type SubscribeObject, SubscribeObjectSchema } from '~proto/notification_pb.ts';
import { openPort } from './connection.ts';
import { type CoreResult, makeNuvexError } from './dispatch.ts';
import { logError } from './log.ts';
import { type NotificationKind, type NotificationOf, notificationKinds } from './protocol/notifications.ts';

/** For each kind of change that the caller wants to hear of, what to do with it. */
export type NotificationHandlers = {
  readonly [Kind in NotificationKind]?: (result: CoreResult<NotificationOf<Kind>>) => void;
};

type Listener = (notification: SubscribeObject) => void;

const listeners = new Map<string, Set<Listener>>();
let streamPort: number | undefined;

/**
 * Hears of the changes of one object, in the order in which the core reports them, until the
 * function that it returns is called. Start listening before reading: what happens in between is
 * then not missed.
 */
export function listen(objectId: string, handlers: NotificationHandlers): () => void {
  const byNumber = new Map<number, [NotificationKind, (result: CoreResult<never>) => void]>();
  for (const [name, handler] of Object.entries(handlers)) {
    const kind = name as NotificationKind;
    byNumber.set(notificationKinds[kind].ty, [kind, handler as (result: CoreResult<never>) => void]);
  }
  const listener: Listener = (notification) => {
    const found = byNumber.get(notification.ty);
    if (found) found[1](resultOf(found[0], notification) as CoreResult<never>);
  };
  const ofObject = listeners.get(objectId) ?? new Set();
  listeners.set(objectId, ofObject.add(listener));
  return () => {
    ofObject.delete(listener);
    if (ofObject.size === 0 && listeners.get(objectId) === ofObject) listeners.delete(objectId);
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
  const ofObject = listeners.get(notification.id);
  if (!ofObject) return;
  for (const listener of [...ofObject]) {
    // One that an earlier one has stopped hears no more.
    if (!ofObject.has(listener)) continue;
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
    if (error) return makeFailure(fromBinary(NuvexErrorSchema, error));
    return makeSuccess(schema ? fromBinary(schema, payload ?? new Uint8Array()) : undefined);
  } catch {
    logError(`The payload of ${kind} is unreadable`);
    return makeFailure(
      makeNuvexError(ErrorCode.ProtobufSerde, "A change couldn't be read. Open the page again to see it."),
    );
  }
}
