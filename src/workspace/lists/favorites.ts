/*
 * Holds the favourite ids as one shared store, with their pages put in the view cache.
 * Notifications add or remove ids from construction on, while the full list comes in only when
 * load is called, which replaces what was there.
 */
import { makeSuccess } from '~/base/result.ts';
import { ServiceKey, services } from '~/base/services.ts';
import { Store } from '~/base/store.ts';
import { type CoreResult, send } from '~/bridge/dispatch.ts';
import { logRefusal } from '~/bridge/log_refusal.ts';
import { listen } from '~/bridge/notifications.ts';
import type { RepeatedViewPB } from '~proto/folder_pb.ts';
import { viewCacheKey } from '../views/view_cache.ts';

/** The ids of the pages that somebody has marked as favourites, in the order in which they were marked. */
export class Favorites extends Store<readonly string[]> {
  readonly #cache = services.get(viewCacheKey);
  readonly dispose: () => void;

  constructor() {
    super([]);
    // Turns a change of the ids into a listener that logs a failure and otherwise passes on the
    // ids alone.
    const on = (change: (ids: readonly string[]) => void) => (result: CoreResult<RepeatedViewPB>) => {
      if (result.kind === 'failure') logRefusal(result.failure);
      else change(result.value.items.map(({ id }) => id));
    };
    // The set keeps the first place of an id, so A, B with B, C added becomes A, B, C.
    this.dispose = listen('favorite', {
      DidFavoriteView: on((ids) => this.emit([...new Set([...this.state, ...ids])])),
      DidUnfavoriteView: on((ids) => this.emit(this.state.filter((id) => !ids.includes(id)))),
    });
  }

  readonly load = async (): Promise<CoreResult<void>> => {
    const answer = await send('ReadFavorites');
    if (answer.kind === 'failure') {
      logRefusal(answer.failure);
      return answer;
    }
    // Cached first, so that the ids emitted next can be looked up.
    this.#cache.add(answer.value.items);
    this.emit(answer.value.items.map(({ id }) => id));
    return makeSuccess(undefined);
  };
}

export const favoritesKey = new ServiceKey<Favorites>('Favorites', {
  make: () => new Favorites(),
  dispose: (favorites) => favorites.dispose(),
});
