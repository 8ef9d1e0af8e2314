import { create, fromBinary, toBinary } from '@bufbuild/protobuf';
import { describeError } from '~/base/describe_error.ts';
import { makeFailure, makeSuccess, type Result } from '~/base/result.ts';
import {
  ErrorCode,
  FFIRequestSchema,
  FFIResponseSchema,
  FFIStatusCode,
  type NuvexError,
  NuvexErrorSchema,
} from '~proto/envelope_pb.ts';
import { closePort, connectedCore, openPort } from './connection.ts';
import { logError } from './log.ts';
import { rememberSource } from './log_refusal.ts';
import { type AnswerOf, type CoreEvent, coreEvents, type RequestOf } from './protocol/events.ts';

export type CoreResult<Answer> = Result<Answer, NuvexError>;

/** What `send` takes behind the event's name: the payload, or nothing for events without one. */
type Payload<Event extends CoreEvent> = RequestOf<Event> extends undefined ? [] : [payload: RequestOf<Event>];

/** Where the core has nothing to say, or nothing that people should read. */
type Mishap = 'coreLost' | 'notSent' | 'unreadable' | 'failed';

let describe = (mishap: Mishap): string => mishap;

/** Says how people are told of it in their language; the launch does. */
export const describeMishapsBy = (describer: typeof describe): void => {
  describe = describer;
};

/**
 * Sends a request to the core and waits, however long it takes, for its answer. Whatever goes wrong
 * on the way is a failure, never an exception.
 */
export function send<Event extends CoreEvent>(
  event: Event,
  ...payload: Payload<Event>
): Promise<CoreResult<AnswerOf<Event>>> {
  const schema = coreEvents[event].answer;
  return sendAndRead(
    (answer) => (schema ? fromBinary(schema, answer) : undefined) as AnswerOf<Event>,
    event,
    ...payload,
  );
}

/** As `send`, with a reader of one's own for an answer that would take long to unpack whole. */
export async function sendAndRead<Event extends CoreEvent, Answer>(
  read: (answer: Uint8Array) => Answer,
  event: Event,
  ...payload: Payload<Event>
): Promise<CoreResult<Answer>> {
  const result = await request(read, event, ...payload);
  if (result.kind === 'failure') rememberSource(result.failure, event);
  return result;
}

async function request<Event extends CoreEvent, Answer>(
  read: (answer: Uint8Array) => Answer,
  event: Event,
  ...[payload]: Payload<Event>
): Promise<CoreResult<Answer>> {
  const { payload: payloadSchema } = coreEvents[event];
  let bytes: Uint8Array;
  try {
    const message = create(FFIRequestSchema, { event });
    if (payloadSchema)
      message.payload = toBinary(payloadSchema, create(payloadSchema, (payload ?? {}) as object));
    bytes = toBinary(FFIRequestSchema, message);
  } catch (error) {
    logError(`Serial request failed. ${event}: ${describeError(error)}`);
    return failure(ErrorCode.ProtobufSerde, describe('notSent'));
  }
  const answer = await exchange(bytes);
  if (!answer) return failure(ErrorCode.Internal, describe('coreLost'));
  try {
    const response = fromBinary(FFIResponseSchema, answer);
    switch (response.code) {
      case FFIStatusCode.Ok:
        return makeSuccess(read(response.payload));
      case FFIStatusCode.Err:
        return makeFailure(fromBinary(NuvexErrorSchema, response.payload));
      case FFIStatusCode.Internal:
        logError(`Dispatch internal error: ${new TextDecoder().decode(response.payload)}`);
        return failure(ErrorCode.Internal, describe('failed'));
      default:
        logError(`Unknown status ${response.code} of the answer to ${event}`);
        return failure(ErrorCode.Internal, describe('unreadable'));
    }
  } catch (error) {
    logError(`Deserialize response failed. ${event}: ${describeError(error)}`);
    return failure(ErrorCode.ProtobufSerde, describe('unreadable'));
  }
}

/** The one message that comes back for a request; undefined when the core can't be reached. */
function exchange(request: Uint8Array): Promise<Uint8Array | undefined> {
  return new Promise((finish) => {
    const core = connectedCore();
    if (!core) return finish(undefined);
    const port = openPort({
      receive: (bytes) => {
        closePort(port);
        finish(bytes);
      },
      end: () => {
        closePort(port);
        finish(undefined);
      },
    });
    core.asyncEvent(port, request);
  });
}

export const makeNuvexError = (code: ErrorCode, msg: string): NuvexError =>
  create(NuvexErrorSchema, { code, msg });

const failure = (code: ErrorCode, msg: string) => makeFailure(makeNuvexError(code, msg));
