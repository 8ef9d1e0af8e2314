import { fromBinary } from '@bufbuild/protobuf';
import { Broadcast } from '~/base/broadcast.ts';
import { equals } from '~/base/equals.ts';
import { makeSuccess } from '~/base/result.ts';
import { ServiceKey } from '~/base/services.ts';
import { type CoreResult, send } from '~/bridge/dispatch.ts';
import { logRefusal } from '~/bridge/log_refusal.ts';
import { listenToAll } from '~/bridge/notifications.ts';
import { givenName } from '~/bridge/protocol/given_name.ts';
import { ErrorCode, type NuvexError } from '~proto/envelope_pb.ts';
import { type ChildViewUpdatePB, type ViewPB, ViewPBSchema } from '~proto/folder_pb.ts';

/** Short enough that a list of pages shows the new first words when people come back to it. In milliseconds. */
const pauseInWriting = 300;

/** A page's own record. Its children are kept apart, so that a change among them leaves it alone. */
export type View = Omit<ViewPB, 'childViews'>;

/**
 * All pages as the core last reported them. It is the only place that holds them: tree, favourites,
 * recent pages and titles keep ids and look the page up here, so a new name shows everywhere at once.
 * Nothing enters that the core hasn't said, so a refused change has nothing to take back.
 *
 * Records and lists are replaced when they change and stay the same objects otherwise.
 */
export class ViewCache {
  readonly #views = new Map<string, View>();
  /** By the id of a page or of the workspace. None is known for a page that was only named in a list. */
  readonly #childIds = new Map<string, readonly string[]>();
  /** The last records of pages in the trash, as far as they were known or asked for. */
  readonly #inTrash = new Map<string, View>();
  /** Pages that were deleted for good since the start. */
  readonly #gone = new Set<string>();
  readonly #reloading = new Set<string>();
  /** Pages in which somebody writes, each with the timer of the next pause. */
  readonly #writing = new Map<string, ReturnType<typeof setTimeout>>();
  readonly #changes = new Broadcast<void>();
  readonly #stopListening: () => void;
  #treeVersion = 0;

  constructor() {
    this.#stopListening = listenToAll({
      DidUpdateWorkspaceViews: (views, workspaceId) =>
        this.#apply(views, ({ items }) => this.#setTopLevel(workspaceId, items)),
      DidUpdateView: (view) => this.#apply(view, (changed) => this.#updateOne(changed)),
      DidUpdateChildViews: (update) => this.#apply(update, (changed) => this.#updateChildren(changed)),
      DidFavoriteView: (views) => this.#apply(views, ({ items }) => items.forEach(this.#put)),
      DidUnfavoriteView: (views) => this.#apply(views, ({ items }) => items.forEach(this.#put)),
      DidRestoreView: (view) => this.#apply(view, this.#takeBack),
      DidMoveViewToTrash: (_view, viewId) => this.#change(() => this.#throwAway(viewId)),
      DidDeleteView: (_view, viewId) => this.#change(() => this.#gone.add(viewId)),
      DidReceiveUpdate: (_step, viewId) => this.#followWords(viewId),
    });
  }

  dispose(): void {
    this.#stopListening();
    for (const timer of this.#writing.values()) clearTimeout(timer);
    this.#changes.close();
  }

  /** Undefined for a page that nobody has read yet, and for one that is in the trash. */
  readonly view = (viewId: string): View | undefined => this.#views.get(viewId);

  /** A page in the trash that somebody has read: it may be open. */
  readonly viewInTrash = (viewId: string): View | undefined => this.#inTrash.get(viewId);

  /** Whether it was deleted for good since the start. Its own page is then still on its way out. */
  readonly isGone = (viewId: string): boolean => this.#gone.has(viewId);

  /** The pages inside a page, or the workspace's top level, in order. Undefined until they were read. */
  readonly childIds = (parentId: string): readonly string[] | undefined => this.#childIds.get(parentId);

  /** Grows when a page comes, goes or takes another place; a new name leaves it as it is. */
  get treeVersion(): number {
    return this.#treeVersion;
  }

  /** Calls back after each change, until the function that it returns is called. */
  readonly subscribe = this.#changes.subscribe;

  /** Makes the workspace's whole tree known. It is read once; from then on it follows the core. */
  async loadWorkspace(workspaceId: string): Promise<CoreResult<void>> {
    if (this.#childIds.has(workspaceId)) return makeSuccess(undefined);
    const answer = await send('ReadWorkspaceViews', { value: workspaceId });
    if (answer.kind === 'failure') return answer;
    this.#change(() => this.#putChildren(workspaceId, answer.value.items));
    return makeSuccess(undefined);
  }

  /** The page with this id, read only when it or the pages inside it aren't known yet. */
  async load(viewId: string): Promise<CoreResult<View>> {
    const known = this.#views.get(viewId);
    return known && this.#childIds.has(viewId) ? makeSuccess(known) : this.#read(viewId);
  }

  /** Adds pages that were read in a list of their own, which says nothing of their children. */
  add(views: readonly ViewPB[]): void {
    this.#change(() => views.forEach(this.#put));
  }

  async #read(viewId: string): Promise<CoreResult<View>> {
    const answer = await send('GetView', { value: viewId });
    if (answer.kind === 'failure') {
      const inTrash = viewInRefusal(answer.failure);
      if (inTrash) {
        const { childViews: _, ...record } = inTrash;
        this.#change(() => this.#inTrash.set(viewId, record));
      }
      return answer;
    }
    this.#change(() => this.#putTree(answer.value));
    return makeSuccess(this.#views.get(viewId)!);
  }

  #apply<Value>(result: CoreResult<Value>, apply: (value: Value) => void): void {
    if (result.kind === 'failure') logRefusal(result.failure);
    else this.#change(() => apply(result.value));
  }

  #change(change: () => void): void {
    change();
    this.#changes.emit();
  }

  /** The complete top level. Children come only with a page that is new there; the others keep theirs. */
  #setTopLevel(workspaceId: string, views: readonly ViewPB[]): void {
    const before = this.#childIds.get(workspaceId);
    if (!before) return;
    for (const view of views) {
      if (view.childViews.length > 0 || !before.includes(view.id)) this.#putTree(view);
      else this.#put(view);
    }
    this.#setChildIds(workspaceId, views);
  }

  /**
   * A page whose parent is followed is told of by the parent's notification too, which must find the
   * old record: see `#updateChildren`.
   */
  #updateOne(view: ViewPB): void {
    const siblings = this.#childIds.get(view.parentViewId);
    if (!siblings?.includes(view.id)) this.#put(view);
  }

  #updateChildren(update: ChildViewUpdatePB): void {
    const { parentViewId: parentId, createChildViews, deleteChildViews, updateChildViews } = update;
    const childIds = this.#childIds.get(parentId);
    if (!childIds) return;
    if (deleteChildViews.length > 0) {
      const gone = new Set(deleteChildViews);
      this.#setChildIds(
        parentId,
        childIds.filter((id) => !gone.has(id)).map((id) => ({ id })),
      );
    }
    createChildViews.forEach(this.#putTree);
    const hasNews = updateChildViews.map(this.#put).includes(true);
    // Where a page stands isn't said: neither of a new one nor of one that was moved among its siblings.
    const hasMoved = updateChildViews.length > 0 && !hasNews;
    if (createChildViews.length > 0 || hasMoved) void this.#reload(parentId);
  }

  /** One that is under way will answer with all that was reported before its answer, so it does for all. */
  async #reload(parentId: string): Promise<void> {
    if (this.#reloading.has(parentId)) return;
    this.#reloading.add(parentId);
    const answer = await this.#read(parentId);
    this.#reloading.delete(parentId);
    // It may have gone to the trash meanwhile.
    if (answer.kind === 'failure' && answer.failure.code !== ErrorCode.RecordNotFound)
      logRefusal(answer.failure);
  }

  /**
   * A page without a name shows its first words. The core doesn't report changes of these, so the page is read again
   * after each pause in writing.
   */
  #followWords(viewId: string): void {
    const view = this.#views.get(viewId);
    if (!view || givenName(view)) return;
    clearTimeout(this.#writing.get(viewId));
    const ask = () => {
      this.#writing.delete(viewId);
      void this.#reload(viewId);
    };
    this.#writing.set(viewId, setTimeout(ask, pauseInWriting));
  }

  /** Takes a page's record, and says whether it differs from the known one. */
  readonly #put = (view: ViewPB): boolean => {
    const { childViews: _, ...record } = view;
    const known = this.#views.get(view.id);
    // The favourites still name a page that has just gone to the trash.
    if (this.#inTrash.has(view.id) || equals(known, record)) return false;
    if (!known) this.#treeVersion += 1;
    this.#views.set(view.id, record);
    return true;
  };

  /** Takes a page with all that lies below it. */
  readonly #putTree = (view: ViewPB): void => {
    this.#takeBack(view);
    this.#putChildren(view.id, view.childViews);
  };

  #putChildren(parentId: string, views: readonly ViewPB[]): void {
    views.forEach(this.#putTree);
    this.#setChildIds(parentId, views);
  }

  #setChildIds(parentId: string, views: readonly { readonly id: string }[]): void {
    const ids = views.map(({ id }) => id);
    if (equals(this.#childIds.get(parentId), ids)) return;
    this.#childIds.set(parentId, ids);
    this.#treeVersion += 1;
  }

  readonly #takeBack = (view: ViewPB): void => {
    this.#inTrash.delete(view.id);
    this.#put(view);
  };

  /** What lies below it can't change in the trash, and is known again when it comes back. */
  #throwAway(viewId: string): void {
    const view = this.#views.get(viewId);
    if (!view) return;
    this.#inTrash.set(viewId, view);
    this.#views.delete(viewId);
    this.#treeVersion += 1;
  }
}

/** The page that a refusal carries when it is in the trash, with all that lies inside. */
export const viewInRefusal = ({ code, payload }: NuvexError): ViewPB | undefined =>
  code === ErrorCode.RecordNotFound && payload.length > 0 ? fromBinary(ViewPBSchema, payload) : undefined;

export const viewCacheKey = new ServiceKey<ViewCache>('ViewCache', {
  make: () => new ViewCache(),
  dispose: (cache) => cache.dispose(),
});
