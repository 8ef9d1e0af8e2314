import type { ErrorCode } from '~proto/envelope_pb.ts';

/** A request that can't be served. `message` is a sentence for the user, in English; the answer has it in their language. */
export class Refusal extends Error {
  readonly code: ErrorCode;
  /** More about the error, as the encoded message that its code stands for. */
  readonly payload: Uint8Array | undefined;

  constructor(code: ErrorCode, message: string, payload?: Uint8Array) {
    super(message);
    this.code = code;
    this.payload = payload;
  }
}

/** Ends a request with a failure: nothing is stored, nothing posted. */
export function refuse(code: ErrorCode, message: string, payload?: Uint8Array): never {
  throw new Refusal(code, message, payload);
}
