import { connectCore } from '~/bridge/protocol/core_channel.ts';
import type { DeviceCore } from '~/bridge/protocol/native_core.ts';

/** Built apart from the screens; index.html names it. */
const program = () => document.querySelector<HTMLMetaElement>('meta[name=core-program]')!.content;

let running: { core: DeviceCore; worker: Worker } | undefined;
let tellDeath: (reason: string) => void = () => {};

/** The core in its worker, started on the first call and again after it has ended. */
export function runningCore(): DeviceCore {
  if (!running) {
    const worker = new Worker(program(), { type: 'module', name: 'core' });
    const core = connectCore(worker, (reason) => {
      if (running?.worker !== worker) return;
      running = undefined;
      tellDeath(reason);
    });
    running = { core, worker };
  }
  return running.core;
}

/** One that couldn't start may lack a part of its program for good. The next launch gets a new one. */
export function dropCore(): void {
  running?.worker.terminate();
  running = undefined;
}

/** Whether the browser has taken the store's files away from this page. A core that has ended is told of elsewhere. */
export const hasLostStore = async (): Promise<boolean> =>
  (await running?.core.hasLostStore().catch(() => false)) ?? false;

export const whenCoreDies = (listener: (reason: string) => void): void => {
  tellDeath = listener;
};
