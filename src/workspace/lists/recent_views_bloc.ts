/*
 * Keeps the ids of the recently opened pages for one bloc. Both events read the list anew, and a
 * notification from the core leads to such a read.
 */
import { Bloc } from '~/base/bloc.ts';
import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { logError } from '~/bridge/log.ts';
import { listen } from '~/bridge/notifications.ts';
import { viewCacheKey } from '../views/view_cache.ts';

export type RecentViewsEvent = { readonly type: 'initial' } | { readonly type: 'fetchRecentViews' };

export interface RecentViewsState {
  /** The page that was opened last comes first. */
  readonly viewIds: readonly string[];
}

const mostShown = 20;

/** The pages that were opened last. */
export class RecentViewsBloc extends Bloc<RecentViewsEvent, RecentViewsState> {
  readonly #cache = services.get(viewCacheKey);

  constructor() {
    super({ viewIds: [] });
  }

  protected override async handle(event: RecentViewsEvent): Promise<void> {
    // Only the first event adds the listener, then goes on to read like the other. Adding it on
    // each fetch would multiply the reads.
    if (event.type === 'initial') {
      const fetch = () => this.add({ type: 'fetchRecentViews' });
      this.onClose(listen('recent_views', { DidUpdateRecentViews: fetch }));
    }
    const answer = await send('ReadRecentViews');
    if (answer.kind === 'failure') return logError(answer.failure);
    const { items } = answer.value;
    this.#cache.add(items);
    // Reversed before duplicates are dropped, so the latest opening counts: a, b, a becomes a, b.
    // The cut to 20 comes last, so repeats use up no places.
    const newestFirst = new Set(items.map(({ id }) => id).reverse());
    this.emit({ viewIds: [...newestFirst].slice(0, mostShown) });
  }
}
