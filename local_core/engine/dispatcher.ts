import { type DescMessage, fromBinary } from '@bufbuild/protobuf';
import { describeError } from '~/base/describe_error.ts';
import { type CoreEvent, coreEvents, type PayloadOf } from '~/bridge/protocol/events.ts';
import {
  ErrorCode,
  FFIRequestSchema,
  FFIResponseSchema,
  FFIStatusCode,
  NuvexErrorSchema,
} from '~proto/envelope_pb.ts';
import type { Store } from '../store/store.ts';
import { type StoreFailure, storeFailureOf } from '../store/store_failure.ts';
import { speaker } from '../texts/texts.ts';
import { Context } from './context.ts';
import { type Encoded, encode } from './encoded.ts';
import type { Handlers } from './handlers.ts';
import { Refusal, refuse } from './refusal.ts';

export interface Request {
  /** Where the answer goes. */
  port: number;
  /** An encoded `FFIRequest`. */
  bytes: Uint8Array;
}

/** Where answers, notifications and log lines go. */
interface Outlet {
  answer(port: number, response: Uint8Array): void;
  notify(notification: Uint8Array): void;
  logError(text: string, fault?: unknown): void;
  logWarning(text: string): void;
  /** A request has failed with an error that isn't a refusal. */
  failed(error: unknown): void;
  /** Makes room on a full device by deleting what nobody needs. The request that found it full is then tried again. */
  makeRoom(): Promise<void>;
}

/** Refuses what isn't allowed now. What it gives false for succeeds without any effect. */
type Admit = <Event extends CoreEvent>(event: Event, payload: PayloadOf<Event>, store: Store) => boolean;

/** A request on its way through: `run` gives the encoded answer, or throws. */
interface Call {
  port: number;
  event: string;
  context: Context;
  run: () => Uint8Array;
  /** Must be awaited first; it sets `run`. */
  prepare?: () => Promise<void>;
}

interface Served {
  call: Call;
  response: Uint8Array;
}

/** Requests share a commit, but none waits longer than this for the others. */
const longestBatch = 8;

/**
 * Serves requests strictly in order. Each one is checked, stored, announced and answered, and whatever goes
 * wrong becomes its answer: it then has changed nothing, and the next one is served.
 */
export class Dispatcher {
  readonly #store: Store;
  #handlers: Handlers;
  readonly #admit: Admit;
  readonly #outlet: Outlet;
  #loadMore: (() => Promise<Handlers>) | undefined;

  /** `loadMore` brings further handlers, and is called for the first event that has none. */
  constructor(
    store: Store,
    handlers: Handlers,
    admit: Admit,
    outlet: Outlet,
    loadMore?: () => Promise<Handlers>,
  ) {
    this.#store = store;
    this.#handlers = handlers;
    this.#admit = admit;
    this.#outlet = outlet;
    this.#loadMore = loadMore;
  }

  async serve(requests: readonly Request[]): Promise<void> {
    let waiting: Call[] = [];
    for (const request of requests) {
      const call = this.#read(request);
      if (call.prepare) {
        await this.#serveAll(waiting);
        waiting = [];
        await call.prepare();
      }
      waiting.push(call);
    }
    await this.#serveAll(waiting);
  }

  async #serveAll(calls: Call[]): Promise<void> {
    /** The device had no room for the last one. As many may follow as a sheet has cells, which should learn it quickly. */
    let isFull = false;
    for (let served = 0; served < calls.length; ) {
      const count = this.#serveTogether(calls.slice(served, isFull ? served + 1 : undefined));
      if (count === 0) {
        if (!isFull || calls[served]!.context.makesRoom) {
          await this.#outlet.makeRoom();
          this.#store.room.tidy();
        }
        this.#serveTogether(calls.slice(served, served + 1), true);
      }
      isFull = count === 0;
      served += count || 1;
    }
  }

  /** Serves the first of the calls with one durable commit, and returns how many; 0 when the device is full. */
  #serveTogether(calls: Call[], isSecondTry = false): number {
    const begin = performance.now();
    const served: Served[] = [];
    try {
      this.#store.transaction(() => {
        for (const call of calls) {
          served.push({ call, response: this.#run(call) });
          if (performance.now() - begin > longestBatch) break;
        }
        this.#store.room.take(served.every(({ call }) => call.context.makesRoom));
      });
    } catch (error) {
      // One may have spoilt it for all, so each gets its own commit.
      if (calls.length > 1) return this.#serveTogether(calls.slice(0, 1));
      if (storeFailureOf(error) === 'full' && !isSecondTry) return 0;
      const call = calls[0]!;
      call.context.takeBack();
      this.#answer({ call, response: this.#failure(call, error) });
      return 1;
    }
    if (served.some(({ call }) => call.context.leavesNoTrace)) this.#wipeJournal();
    for (const one of served) this.#answer(one);
    return served.length;
  }

  /** What was deleted is gone either way, so a failure isn't one of the request. */
  #wipeJournal(): void {
    try {
      this.#store.wipeJournal();
    } catch (error) {
      this.#outlet.logError(`The journal couldn't be wiped: ${describeError(error)}`);
    }
  }

  #answer({ call, response }: Served): void {
    for (const warning of call.context.warnings) this.#outlet.logWarning(warning);
    for (const notification of call.context.notifications) this.#outlet.notify(notification);
    this.#outlet.answer(call.port, response);
  }

  #run(call: Call): Uint8Array {
    // It may run a second time, alone.
    call.context.takeBack();
    try {
      const payload = this.#store.step(call.run);
      return encode(FFIResponseSchema, { code: FFIStatusCode.Ok, payload });
    } catch (error) {
      // The whole transaction is gone, with what earlier requests had stored in it; or the journal is full.
      if (!this.#store.isInTransaction || storeFailureOf(error) === 'full') throw error;
      call.context.takeBack();
      return this.#failure(call, error);
    }
  }

  /** Reads a request again when all handlers are there. */
  async #readLater(call: Call, request: Request, loadMore: () => Promise<Handlers>): Promise<void> {
    try {
      this.#handlers = { ...(await loadMore()), ...this.#handlers };
      this.#loadMore = undefined;
      const again = this.#read(request);
      await again.prepare?.();
      Object.assign(call, { context: again.context, run: again.run });
    } catch (error) {
      call.run = () => {
        throw error;
      };
    }
  }

  /** Finds the handler and decodes the payload. What fails here fails when the call's turn comes. */
  #read(request: Request): Call {
    const { port, bytes } = request;
    const context = new Context(this.#store);
    const call: Call = { port, event: '', context, run: () => new Uint8Array() };
    try {
      const message = decode(FFIRequestSchema, bytes);
      const event = message.event as CoreEvent;
      if (!Object.hasOwn(coreEvents, event)) refuseUnknown();
      call.event = event;
      const handler = this.#handlers[event] as AnyHandler | undefined;
      const loadMore = this.#loadMore;
      if (!handler && loadMore) {
        call.prepare = () => this.#readLater(call, request, loadMore);
        return call;
      }
      if (!handler) refuseUnknown();

      const { payload: payloadSchema, answer: answerSchema } = coreEvents[event] as EventSchemas;
      const payload = payloadSchema ? decode(payloadSchema, message.payload) : undefined;
      const isAdmitted = () => this.#admit(event, payload as PayloadOf<CoreEvent>, this.#store);
      const encodeAnswer = (answer: object | undefined) =>
        answerSchema ? encode(answerSchema, answer as Encoded) : new Uint8Array();

      if (typeof handler === 'function') {
        call.run = () => (isAdmitted() ? encodeAnswer(handler(context, payload)) : new Uint8Array());
      } else {
        call.prepare = async () => {
          try {
            if (!isAdmitted()) return;
            const finish = await handler.prepare(context, payload);
            call.run = () => encodeAnswer(finish());
          } catch (error) {
            call.run = () => {
              throw error;
            };
          }
        };
      }
    } catch (error) {
      call.run = () => {
        throw error;
      };
    }
    return call;
  }

  #failure(call: Call, error: unknown): Uint8Array {
    if (!(error instanceof Refusal)) this.#outlet.failed(error);
    const refusal = error instanceof Refusal ? error : this.#refusalOfStore(call, error);
    if (refusal) {
      const { code, message, payload } = refusal;
      const answer = encode(NuvexErrorSchema, { code, msg: this.#inTheirLanguage(message), payload });
      return encode(FFIResponseSchema, { code: FFIStatusCode.Err, payload: answer });
    }
    this.#outlet.logError(`${call.event} failed: ${describeError(error)}`, error);
    const payload = new TextEncoder().encode(`The core couldn't serve ${call.event}.`);
    return encode(FFIResponseSchema, { code: FFIStatusCode.Internal, payload });
  }

  #inTheirLanguage(text: string): string {
    try {
      return speaker(this.#store)(text);
    } catch {
      // The store that names the language may be what has failed.
      return text;
    }
  }

  #refusalOfStore(call: Call, error: unknown): Refusal | undefined {
    const failure = storeFailureOf(error);
    if (!failure) return undefined;
    this.#outlet.logError(`${call.event} met a store that is ${failure}: ${describeError(error)}`);
    return storeRefusals[failure];
  }
}

type AnyHandler =
  | ((context: Context, payload: unknown) => object | undefined)
  | { prepare(context: Context, payload: unknown): Promise<() => object | undefined> };

interface EventSchemas {
  payload: DescMessage | null;
  answer: DescMessage | null;
}

function refuseUnknown(): never {
  refuse(ErrorCode.NotSupportYet, "This isn't possible yet.");
}

const storeRefusals: Record<StoreFailure, Refusal> = {
  full: new Refusal(
    ErrorCode.ExcessStorageLimited,
    'This device has no space left. Your last change was not saved.',
  ),
  damaged: new Refusal(ErrorCode.RocksdbIOError, 'A part of the stored data is damaged and cannot be read.'),
  broken: new Refusal(ErrorCode.RocksdbIOError, 'The storage of this device failed. Please try again.'),
};

function decode<Schema extends DescMessage>(schema: Schema, bytes: Uint8Array | undefined) {
  try {
    return fromBinary(schema, bytes ?? new Uint8Array());
  } catch {
    return refuse(ErrorCode.ProtobufSerde, "The request couldn't be read.");
  }
}
