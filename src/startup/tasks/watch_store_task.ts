import { logError } from '~/bridge/log.ts';
import { reopen } from '~/platform/reopening_helps.ts';
import { runningCore } from '../core_worker.ts';
import { isSomebodyWriting } from '../entrance/when_words_are_written.ts';
import type { LaunchContext, LaunchTask } from '../launch/launch_task.ts';

/** Waits for the next tap, such as on "Try again". It needs the store in any case. */
const nextTap = () =>
  new Promise((tapped) => document.addEventListener('click', tapped, { capture: true, once: true }));

/** Tells the person when the open store is damaged or removed. Reloads a page that has only lost its files. */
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
      // A reload would lose the next letters of a word. The page already says that it isn't stored yet.
      if (isSomebodyWriting()) await nextTap();
      // In the background the phone may stop a reload half-way. The page then reloads when it comes into sight.
      if (!document.hidden) reopen();
      return;
    }
    const { offerCarryOver } = await import('../problem/offer_carry_over.ts');
    await offerCarryOver(damage, restart);
  }
}
