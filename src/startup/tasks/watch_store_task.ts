import { logError } from '~/bridge/log.ts';
import { runningCore } from '../core_worker.ts';
import type { LaunchContext, LaunchTask } from '../launch/launch_task.ts';

/** Tells the person when the open store turns out to be damaged or removed. */
export class WatchStoreTask implements LaunchTask {
  initialize({ restart }: LaunchContext): void {
    this.#watch(restart).catch(logError);
  }

  async #watch(restart: () => Promise<void>): Promise<void> {
    // A core that has ended is told of elsewhere.
    const damage = await runningCore()
      .whenDamaged()
      .catch(() => undefined);
    if (!damage) return;
    const { offerCarryOver } = await import('../problem/offer_carry_over.ts');
    await offerCarryOver(damage, restart);
  }
}
