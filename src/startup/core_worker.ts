import { connectCore } from '~/bridge/protocol/core_channel.ts';
import type { NativeCore } from '~/bridge/protocol/native_core.ts';

let core: NativeCore | undefined;
let tellDeath: (reason: string) => void = () => {};

/** The core in its worker, started on the first call and again after it has died. */
export function runningCore(): NativeCore {
  core ??= connectCore(
    new Worker(new URL('../../local_core/worker.ts', import.meta.url), { type: 'module', name: 'core' }),
    (reason) => {
      core = undefined;
      tellDeath(reason);
    },
  );
  return core;
}

export const whenCoreDies = (listener: (reason: string) => void): void => {
  tellDeath = listener;
};
