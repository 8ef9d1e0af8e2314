/*
 * Keeps the list of a workspace's top-level pages and how far loading it has come. Pages reach the
 * state through the view cache: `#load` asks the cache to fetch them, and `#read` copies their ids
 * on each change that the cache reports. The outcome of a load only sets `loading`.
 */
import { Bloc } from '~/base/bloc.ts';
import type { LoadingState } from '~/base/loading_state.ts';
import { services } from '~/base/services.ts';
import type { NuvexError } from '~proto/envelope_pb.ts';
import { createPage } from '../pages/create_page.ts';
import { viewCacheKey } from '../views/view_cache.ts';
import { expandedViewsKey } from './expanded_views.ts';

export type MenuEvent =
  | { readonly type: 'initial' }
  | { readonly type: 'loadAgain' }
  /** Makes a page at the head of the top level and opens it. */
  | { readonly type: 'createApp' };

export interface MenuState {
  /** The top level of the workspace, in order. */
  readonly viewIds: readonly string[];
  readonly loading: LoadingState<NuvexError>;
}

/** The root of the page tree. */
export class MenuBloc extends Bloc<MenuEvent, MenuState> {
  readonly #workspaceId: string;
  readonly #cache = services.get(viewCacheKey);

  constructor(workspaceId: string) {
    // Pages that the cache already knows show at once, before any load.
    const viewIds = services.get(viewCacheKey).childIds(workspaceId);
    super({ viewIds: viewIds ?? [], loading: { type: 'loading' } });
    this.#workspaceId = workspaceId;
  }

  protected override async handle(event: MenuEvent): Promise<void> {
    switch (event.type) {
      case 'initial':
        // Subscribes before loading, so that no change is missed; `loadAgain` relies on this
        // subscription and adds none.
        this.onClose(this.#cache.subscribe(this.#read));
        return this.#load();
      case 'loadAgain':
        return this.#load();
      case 'createApp':
        return createPage({ parentViewId: this.#workspaceId, index: 0 });
    }
  }

  async #load(): Promise<void> {
    this.emit({ ...this.state, loading: { type: 'loading' } });
    const [successOrFail] = await Promise.all([
      this.#cache.loadWorkspace(this.#workspaceId),
      services.get(expandedViewsKey).load(),
    ]);
    // Spreads the state as it is after the wait, which keeps the ids that `#read` has emitted
    // meanwhile. A failure to read the folds doesn't show here.
    this.emit({ ...this.state, loading: { type: 'finish', successOrFail } });
  }

  readonly #read = (): void => {
    this.emit({ ...this.state, viewIds: this.#cache.childIds(this.#workspaceId) ?? [] });
  };
}
