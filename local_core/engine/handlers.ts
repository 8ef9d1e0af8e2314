import type { DescMessage, MessageInitShape } from '@bufbuild/protobuf';
import type { CoreEvent, coreEvents, PayloadOf } from '~/bridge/protocol/events.ts';
import type { Context } from './context.ts';
import type { Encoded } from './encoded.ts';

/** What a handler returns: the answer's members that aren't default, or nothing for an event without one. */
type AnswerInit<Event extends CoreEvent> = (typeof coreEvents)[Event]['answer'] extends infer Schema
  ? Schema extends DescMessage
    ? MessageInitShape<Schema> | Encoded
    : undefined
  : never;

/**
 * Serves one event, in a transaction: when it throws, nothing is stored and nothing posted. `refuse` is
 * the way to fail. It can't wait, and what it needs to remember belongs in the store (see `memory` there).
 */
export type Handler<Event extends CoreEvent> = (
  context: Context,
  payload: PayloadOf<Event>,
) => AnswerInit<Event>;

/**
 * For an event that must wait for something, such as encryption. That comes first, and may read the store;
 * what it returns is then run as the handler.
 */
interface PreparedHandler<Event extends CoreEvent> {
  prepare(context: Context, payload: PayloadOf<Event>): Promise<() => AnswerInit<Event>>;
}

/** The events that a feature serves. */
export type Handlers = { [Event in CoreEvent]?: Handler<Event> | PreparedHandler<Event> };
