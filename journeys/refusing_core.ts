import { create, toBinary } from '@bufbuild/protobuf';
import type { Page } from 'playwright-core';
import {
  type ErrorCode,
  FFIResponseSchema,
  FFIStatusCode,
  NuvexErrorSchema,
} from '../proto/generated/envelope_pb.ts';

declare global {
  interface Window {
    refusedRequest?: string | undefined;
    /** The answer to send for it. Without one, the core refuses the request because its name is unknown. */
    refusal?: number[] | undefined;
  }
}

/**
 * Spoils the name of some requests on their way to the core, which then refuses them. Called before the
 * app is opened; `refuse` says which.
 */
export async function makeCoreRefusable(page: Page): Promise<void> {
  await page.addInitScript(() => {
    const { postMessage } = Worker.prototype;
    Worker.prototype.postMessage = function (this: Worker, message: { port: number; request?: Uint8Array }) {
      const { refusedRequest: name, refusal } = window;
      const { port, request } = message;
      if (name && request) {
        const text = String.fromCharCode(...request.subarray(0, 60));
        const at = text.indexOf(name);
        if (at >= 0 && refusal) {
          const data = { type: 'post', port, bytes: new Uint8Array(refusal) };
          return void setTimeout(() => this.dispatchEvent(new MessageEvent('message', { data })));
        }
        if (at >= 0) request[at] = 'X'.charCodeAt(0);
      }
      postMessage.call(this, message);
    } as typeof postMessage;
  });
}

/** From now on the core refuses requests of this name, maybe with a code; none when the name is left out. */
export async function refuse(page: Page, name?: string, code?: ErrorCode): Promise<void> {
  await page.evaluate(([name, refusal]) => Object.assign(window, { refusedRequest: name, refusal }), [
    name,
    code && refusalWith(code),
  ] as const);
}

function refusalWith(code: ErrorCode): number[] {
  const payload = toBinary(
    NuvexErrorSchema,
    create(NuvexErrorSchema, { code, msg: 'Your workspace can’t be read.' }),
  );
  const answer = create(FFIResponseSchema, { code: FFIStatusCode.Err, payload });
  return Array.from(toBinary(FFIResponseSchema, answer));
}
