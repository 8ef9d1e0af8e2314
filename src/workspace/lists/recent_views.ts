/*
 * Holds the ids of the recently opened pages as a shared store. A notification carries no list
 * that is used here: it makes the store read everything again. Until the first read the list is
 * empty.
 */
import { ServiceKey, services } from '~/base/services.ts';
import { Store } from '~/base/store.ts';
import { send } from '~/bridge/dispatch.ts';
import { logRefusal } from '~/bridge/log_refusal.ts';
import { listen } from '~/bridge/notifications.ts';
import { viewCacheKey } from '../views/view_cache.ts';

const mostShown = 20;

/** The ids of the pages that were opened last, the newest first. */
class RecentViews extends Store<readonly string[]> {
  readonly #cache = services.get(viewCacheKey);
  readonly dispose: () => void;

  constructor() {
    super([]);
    this.dispose = listen('recent_views', { DidUpdateRecentViews: () => void this.load() });
  }

  readonly load = async (): Promise<void> => {
    const answer = await send('ReadRecentViews');
    // A failed read is logged and the former list stays.
    if (answer.kind === 'failure') return logRefusal(answer.failure);
    const { items } = answer.value;
    this.#cache.add(items);
    // The core lists the oldest first. Reversing before the set is built keeps the latest opening
    // of a page: a, b, a becomes a, b.
    const newestFirst = new Set(items.map(({ id }) => id).reverse());
    this.emit([...newestFirst].slice(0, mostShown));
  };
}

export const recentViewsKey = new ServiceKey<RecentViews>('RecentViews', {
  make: () => new RecentViews(),
  dispose: (recent) => recent.dispose(),
});
