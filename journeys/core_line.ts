import { create, toBinary } from '@bufbuild/protobuf';
import type { Page } from 'playwright-core';
import { FFIRequestSchema } from '../proto/generated/envelope_pb.ts';
import { type CoreEvent, coreEvents, type RequestOf } from '../src/bridge/protocol/events.ts';

declare global {
  interface Window {
    coreLine: { hold: (name: string) => void; release: () => void; say: (request: number[]) => void };
  }
}

/** Takes hold of the line between the screens and the core. Called before the app is opened. */
export const holdCoreLine = (page: Page): Promise<unknown> =>
  page.addInitScript(() => {
    const { postMessage } = Worker.prototype;
    let core: Worker | undefined;
    let held: unknown[] | undefined;
    let heldName = '';
    Worker.prototype.postMessage = function (this: Worker, message: { request?: Uint8Array }) {
      core = this;
      const isMeant = () =>
        String.fromCharCode(...(message.request?.subarray(0, 60) ?? [])).includes(heldName);
      if (held && isMeant()) held.push(message);
      else postMessage.call(this, message);
    } as typeof postMessage;
    window.coreLine = {
      hold: (name) => {
        held = [];
        heldName = name;
      },
      release: () => {
        const messages = held ?? [];
        held = undefined;
        for (const message of messages) postMessage.call(core, message);
      },
      // Nobody listens on this port: the screens learn of it as of a change that somebody else has made.
      say: (request) =>
        postMessage.call(core, { type: 'asyncEvent', port: 0, request: new Uint8Array(request) }),
    };
  });

/** From now on requests wait on their way to the core, as when it is busy: all, or those of one name. */
export const makeCoreBusy = (page: Page, name = ''): Promise<void> =>
  page.evaluate((name) => window.coreLine.hold(name), name);

export const letCoreGoOn = (page: Page): Promise<void> => page.evaluate(() => window.coreLine.release());

/** Changes something in the core behind the screens' back. */
export async function changeInCore<Event extends CoreEvent>(
  page: Page,
  event: Event,
  payload: RequestOf<Event>,
): Promise<void> {
  const schema = coreEvents[event].payload!;
  const request = create(FFIRequestSchema, {
    event,
    payload: toBinary(schema, create(schema, (payload ?? {}) as object)),
  });
  await page.evaluate((bytes) => window.coreLine.say(bytes), Array.from(toBinary(FFIRequestSchema, request)));
}
