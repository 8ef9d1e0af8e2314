/*
 * Puts a table of answer functions behind the worker's side of the bridge. A request is unpacked,
 * its event picks the function, and the result goes back in an envelope to the port that asked.
 * The other calls of the core get fixed replies.
 */
import { create, type DescMessage, fromBinary, type MessageInitShape, toBinary } from '@bufbuild/protobuf';
import { serveCore } from '~/bridge/protocol/core_channel.ts';
import type { PostObject } from '~/bridge/protocol/native_core.ts';
import { FFIRequestSchema, FFIResponseSchema } from '~proto/envelope_pb.ts';
import { SubscribeObjectSchema } from '~proto/notification_pb.ts';

export const encode = <Schema extends DescMessage>(schema: Schema, message: MessageInitShape<Schema>) =>
  toBinary(schema, create(schema, message));

/** Lets a worker answer as the core does, without a store. Gives the function that posts a notification. */
export function serveAnswers(answers: Record<string, (payload: Uint8Array) => Uint8Array>) {
  // The bridge sets both variables later, so they are read at each call and not copied.
  let post: PostObject = () => {};
  let streamPort = 0;
  serveCore(self, {
    initSdk: async () => 0,
    waitForStore: async () => true,
    stop: async () => {},
    whenDamaged: async () => undefined,
    hasLostStore: async () => false,
    carryOver: async () => 0,
    damagedFiles: async () => [],
    removeDamagedFiles: async () => {},
    readLogFiles: async () => [],
    storePostObject: (given) => {
      post = given;
    },
    setStreamPort: (port) => {
      streamPort = port;
    },
    asyncEvent: (port, request) => {
      const { event, payload = new Uint8Array() } = fromBinary(FFIRequestSchema, request);
      // An event without an answer function gets an empty payload, not an error.
      post(port, encode(FFIResponseSchema, { payload: answers[event]?.(payload) ?? new Uint8Array() }));
    },
    backendLog: () => {},
  });
  // Must be called only after the bridge has given its function and its port; until then the
  // notification is dropped.
  return (notification: MessageInitShape<typeof SubscribeObjectSchema>) =>
    post(streamPort, encode(SubscribeObjectSchema, notification));
}
