import { create, fromBinary, toBinary } from '@bufbuild/protobuf';
import type { CoreEvent } from '~/bridge/protocol/events.ts';
import type { NativeCore, PostObject } from '~/bridge/protocol/native_core.ts';
import {
  ErrorCode,
  FFIRequestSchema,
  FFIResponseSchema,
  FFIStatusCode,
  NuvexErrorSchema,
} from '~proto/envelope_pb.ts';

/** Stands before a core and lets it be slow, or refuse, as a test wants it. */
export class UnsteadyCore implements NativeCore {
  /** The events that are refused, without reaching the core. */
  readonly refused = new Set<CoreEvent>();
  /** The events that came, refused ones included. */
  readonly events: string[] = [];
  /** So many requests still arrive. All later ones are lost on the way, as when the page or the core ends. */
  hearsStill = Number.POSITIVE_INFINITY;
  /** How long an answer is held back. */
  delay: () => number = () => 0;
  readonly #core: NativeCore;
  #post: PostObject = () => {};

  constructor(core: NativeCore) {
    this.#core = core;
  }

  initSdk = (configuration: string) => this.#core.initSdk(configuration);
  setStreamPort = (port: number) => this.#core.setStreamPort(port);
  backendLog = (level: number, text: string) => this.#core.backendLog(level, text);

  storePostObject(post: PostObject): void {
    this.#post = post;
    this.#core.storePostObject((port, bytes) => {
      const delay = this.delay();
      if (delay > 0) setTimeout(() => post(port, bytes), delay);
      else post(port, bytes);
    });
  }

  asyncEvent(port: number, request: Uint8Array): void {
    const { event } = fromBinary(FFIRequestSchema, request);
    this.events.push(event);
    if (this.hearsStill-- <= 0) return;
    if (!this.refused.has(event as CoreEvent)) {
      this.#core.asyncEvent(port, request);
      return;
    }
    const error = create(NuvexErrorSchema, {
      code: ErrorCode.ExcessStorageLimited,
      msg: 'The store is full.',
    });
    const response = create(FFIResponseSchema, {
      code: FFIStatusCode.Err,
      payload: toBinary(NuvexErrorSchema, error),
    });
    queueMicrotask(() => this.#post(port, toBinary(FFIResponseSchema, response)));
  }
}
