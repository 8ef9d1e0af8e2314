import { logError } from '~/bridge/log.ts';
import { reopen } from '~/platform/reopening_helps.ts';
import { runningCore } from '../core_worker.ts';
import { isSomebodyWriting } from '../entrance/when_words_are_written.ts';
import type { LaunchContext, LaunchTask } from '../launch/launch_task.ts';

/** Whatever is tapped, such as "Try again", needs the store. */
const nextTap = () =>
  new Promise((tapped) => document.addEventListener('click', tapped, { capture: true, once: true }));

/** Tells the person when the open store turns out to be damaged or removed. One that is lost comes back with a new page. */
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
    if (damage === 'lost') {
      // In the middle of a word, the next letters would go nowhere. The page says that they aren't stored yet.
      if (isSomebodyWriting()) await nextTap();
      // In the background the phone may stop it half-way: that page begins anew when it comes into sight.
      if (!document.hidden) reopen();
      return;
    }
    const { offerCarryOver } = await import('../problem/offer_carry_over.ts');
    await offerCarryOver(damage, restart);
  }
}
