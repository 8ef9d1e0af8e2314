import { connectCore } from '~/bridge/protocol/core_channel.ts';
import type { NativeCore } from '~/bridge/protocol/native_core.ts';

/** index.html names it, so that the browser fetches it at once. */
const program = document.querySelector<HTMLLinkElement>('#core-program')!;

let core: NativeCore | undefined;
let tellDeath: (reason: string) => void = () => {};

/** The core in its worker, started on the first call and again after it has died. */
export function runningCore(): NativeCore {
  core ??= connectCore(new Worker(program.href, { type: 'module', name: 'core' }), (reason) => {
    core = undefined;
    tellDeath(reason);
  });
  return core;
}

export const whenCoreDies = (listener: (reason: string) => void): void => {
  tellDeath = listener;
};
