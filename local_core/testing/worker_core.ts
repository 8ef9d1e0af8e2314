import { connectCore } from '~/bridge/protocol/core_channel.ts';
import type { DeviceCore } from '~/bridge/protocol/native_core.ts';
import { CoreClient } from './core_client.ts';

/** The core as the app has it: in a worker, on the browser's private file system. */
export class WorkerCore extends CoreClient {
  declare readonly core: DeviceCore;
  readonly #worker: Worker;

  constructor() {
    const worker = new Worker(new URL('../worker.ts', import.meta.url), { type: 'module' });
    super(connectCore(worker, () => {}));
    this.#worker = worker;
  }

  /** Ends the worker at once, whatever it is doing. */
  kill(): void {
    this.#worker.terminate();
  }
}
