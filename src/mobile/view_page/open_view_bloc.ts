/*
 * Keeps the state of one open page, starting from the view cache and then following it. `initial`
 * subscribes to the cache and loads; `loadAgain` and a successful `restore` go through the same
 * `#load`, which turns to the trash list when the record isn't found. Later cache changes arrive
 * through `#follow`.
 */
import { Bloc } from '~/base/bloc.ts';
import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { type View, viewCacheKey } from '~/workspace/views/view_cache.ts';
import { ErrorCode, type NuvexError } from '~proto/envelope_pb.ts';
import { type TrashPB, ViewLayoutPB } from '~proto/folder_pb.ts';

export type OpenViewEvent = { readonly type: 'initial' | 'loadAgain' | 'restore' };

export type OpenViewState =
  | { readonly type: 'loading' }
  /** A document that goes to the trash while it is open stays open, and says so itself. */
  | { readonly type: 'open'; readonly view: View; readonly isInTrash?: boolean }
  | { readonly type: 'inTrash'; readonly trash: TrashPB }
  | { readonly type: 'failed'; readonly failure: NuvexError };

/** The page that is open, and what has become of it: it may have gone to the trash since it was linked. */
export class OpenViewBloc extends Bloc<OpenViewEvent, OpenViewState> {
  readonly #viewId: string;
  readonly #cache = services.get(viewCacheKey);

  constructor(viewId: string) {
    // The cache is asked for again here because `this.#cache` can't be read before `super`
    // returns. A cached view makes the first state `open`, without `loading` before it.
    const view = services.get(viewCacheKey).view(viewId);
    super(view ? { type: 'open', view } : { type: 'loading' });
    this.#viewId = viewId;
  }

  protected override async handle(event: OpenViewEvent): Promise<void> {
    switch (event.type) {
      case 'initial':
        this.onClose(this.#cache.subscribe(this.#follow));
        return this.#load();
      case 'loadAgain':
        this.emit({ type: 'loading' });
        return this.#load();
      case 'restore': {
        const restored = await runCommand(send('RestoreTrashItem', { id: this.#viewId }));
        // Without success the state stays as it was, so a page shown as `inTrash` remains so.
        if (restored.kind === 'success') await this.#load();
      }
    }
  }

  async #load(): Promise<void> {
    const answer = await this.#cache.load(this.#viewId);
    if (answer.kind === 'success') return this.emit({ type: 'open', view: answer.value });
    // When the id isn't in the trash, or the list can't be had, the state carries the failure of
    // the load, not that of the list.
    const trash = answer.failure.code === ErrorCode.RecordNotFound ? await this.#findInTrash() : undefined;
    this.emit(trash ? { type: 'inTrash', trash } : { type: 'failed', failure: answer.failure });
  }

  async #findInTrash(): Promise<TrashPB | undefined> {
    const answer = await send('ListTrashItems');
    return answer.kind === 'success' ? answer.value.items.find(({ id }) => id === this.#viewId) : undefined;
  }

  /**
   * An arrow function keeps `this` when the cache calls it.
   */
  readonly #follow = (): void => {
    const view = this.#cache.view(this.#viewId);
    // This state has no `isInTrash`, so a document that comes back to the cache loses its mark.
    if (view) this.emit({ type: 'open', view });
    else if (this.state.type !== 'open') return;
    else if (this.state.view.layout === ViewLayoutPB.Document) this.emit({ ...this.state, isInTrash: true });
    else void this.#load();
  };
}
