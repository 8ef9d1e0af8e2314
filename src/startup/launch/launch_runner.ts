import { ServiceKey } from '~/base/services.ts';
import { logError } from '~/bridge/log.ts';
import type { LaunchContext, LaunchTask } from './launch_task.ts';

/** Runs the steps of one launch, strictly one after the other, and ends what they have started. */
export class LaunchRunner {
  readonly #context: LaunchContext;
  readonly #started: LaunchTask[] = [];

  constructor(context: LaunchContext) {
    this.#context = context;
  }

  async run(tasks: readonly LaunchTask[]): Promise<void> {
    for (const task of tasks) {
      this.#started.push(task);
      await task.initialize(this.#context);
    }
  }

  async dispose(): Promise<void> {
    for (const task of this.#started.splice(0)) {
      try {
        await task.dispose?.();
      } catch (error) {
        // The others still have to be ended, and the next launch must come.
        logError(error);
      }
    }
  }
}

export const launchRunnerKey = new ServiceKey<LaunchRunner>('LaunchRunner');
