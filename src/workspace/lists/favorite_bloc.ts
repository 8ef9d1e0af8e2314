/*
 * Keeps the ids of the favourite pages in order, while the pages themselves go to the shared view
 * cache. A read replaces the whole list. Notifications from the core come back as the bloc's own
 * events and change it by additions and removals. The 'initial' event has to come first, because
 * it alone starts the listening.
 */
import { Bloc } from '~/base/bloc.ts';
import type { LoadingState } from '~/base/loading_state.ts';
import { makeSuccess } from '~/base/result.ts';
import { services } from '~/base/services.ts';
import { type CoreResult, send } from '~/bridge/dispatch.ts';
import { logError } from '~/bridge/log.ts';
import { listen } from '~/bridge/notifications.ts';
import type { NuvexError } from '~proto/envelope_pb.ts';
import type { RepeatedViewPB, ViewPB } from '~proto/folder_pb.ts';
import { viewCacheKey } from '../views/view_cache.ts';

export type FavoriteEvent =
  | { readonly type: 'initial' }
  | { readonly type: 'loadAgain' }
  | { readonly type: 'didFavorite'; readonly favorite: readonly ViewPB[] }
  | { readonly type: 'didUnfavorite'; readonly favorite: readonly ViewPB[] };

export interface FavoriteState {
  /** In the order in which they were marked. */
  readonly viewIds: readonly string[];
  readonly loading: LoadingState<NuvexError>;
}

/** The pages that somebody has marked as favourites. A `ViewBloc` marks its page. */
export class FavoriteBloc extends Bloc<FavoriteEvent, FavoriteState> {
  readonly #cache = services.get(viewCacheKey);

  constructor() {
    super({ viewIds: [], loading: { type: 'loading' } });
  }

  protected override async handle(event: FavoriteEvent): Promise<void> {
    switch (event.type) {
      case 'initial':
        // Listening starts before the read, so that a notification sent meanwhile is heard.
        // 'loadAgain' leaves this out, as it would add a second listener.
        this.#follow();
        return this.#load();
      case 'loadAgain':
        return this.#load();
      case 'didFavorite': {
        // The cache is filled before the ids are emitted, so that whoever reacts to an id can find
        // its page.
        this.#cache.add(event.favorite);
        const ids = event.favorite.map(({ id }) => id);
        // Ids that are listed already keep their place: A, B with B, C added becomes A, B, C.
        const added = ids.filter((id) => !this.state.viewIds.includes(id));
        return this.emit({ ...this.state, viewIds: [...this.state.viewIds, ...added] });
      }
      case 'didUnfavorite': {
        const gone = new Set(event.favorite.map(({ id }) => id));
        return this.emit({ ...this.state, viewIds: this.state.viewIds.filter((id) => !gone.has(id)) });
      }
    }
  }

  #follow(): void {
    // Makes a listener for one kind of event. A failed notification is logged and leaves the list
    // alone.
    const hear = (type: 'didFavorite' | 'didUnfavorite') => (result: CoreResult<RepeatedViewPB>) => {
      if (result.kind === 'failure') logError(result.failure);
      else this.add({ type, favorite: result.value.items });
    };
    this.onClose(
      listen('favorite', { DidFavoriteView: hear('didFavorite'), DidUnfavoriteView: hear('didUnfavorite') }),
    );
  }

  async #load(): Promise<void> {
    // The ids stay while the list is read again, and also when that read fails.
    this.emit({ ...this.state, loading: { type: 'loading' } });
    const answer = await send('ReadFavorites');
    if (answer.kind === 'failure') {
      logError(answer.failure);
      return this.emit({ ...this.state, loading: { type: 'finish', successOrFail: answer } });
    }
    this.#cache.add(answer.value.items);
    this.emit({
      viewIds: answer.value.items.map(({ id }) => id),
      loading: { type: 'finish', successOrFail: makeSuccess(undefined) },
    });
  }
}
