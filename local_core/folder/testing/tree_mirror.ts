import type { NotificationKind, NotificationOf } from '~/bridge/protocol/notifications.ts';
import type { ViewPB } from '~proto/folder_pb.ts';
import type { Notification } from '../../testing/core_client.ts';
import type { TestCore } from '../../testing/test_core.ts';

type Page = Omit<ViewPB, 'childViews'>;

/**
 * What screens know of the pages that never read them again. Only the order among the children of a page
 * isn't told: for that, and nothing else, they ask.
 */
export class TreeMirror {
  readonly #core: TestCore;
  readonly #workspaceId: string;
  readonly #pages = new Map<string, Page>();
  /** By the id of the parent. */
  readonly #children = new Map<string, string[]>();
  #favorites: string[] = [];
  #recents: string[] = [];
  #trash: string[] = [];

  constructor(core: TestCore, workspaceId: string, views: readonly ViewPB[], recents: readonly string[]) {
    this.#core = core;
    this.#workspaceId = workspaceId;
    this.#children.set(workspaceId, views.map(this.#learnBranch));
    this.#recents = [...recents];
  }

  async hear(notifications: readonly Notification[]): Promise<void> {
    for (const { kind, payload } of notifications) {
      await (this.#hear[kind] as ((payload: unknown) => unknown) | undefined)?.(payload);
    }
  }

  /** The ids of all pages, also of those that are gone, in the order in which they came. */
  get everSeen(): string[] {
    return [...this.#pages.keys()];
  }

  shown(): object {
    const show = (id: string): object => {
      const page = this.#pages.get(id)!;
      const isFavorite = this.#favorites.includes(id);
      return { ...page, isFavorite, childViews: this.#children.get(id)!.map(show) };
    };
    return {
      views: this.#children.get(this.#workspaceId)!.map(show),
      favorites: this.#favorites,
      recents: this.#recents,
      trash: this.#trash,
    };
  }

  readonly #hear: { [Kind in NotificationKind]?: (payload: NotificationOf<Kind>) => unknown } = {
    DidUpdateWorkspaceViews: ({ items }) => {
      const known = this.#children.get(this.#workspaceId)!;
      this.#children.set(
        this.#workspaceId,
        items.map((view) => (known.includes(view.id) ? this.#learnOne(view) : this.#learnBranch(view))),
      );
    },
    DidUpdateView: (view) => this.#learnOne(view),
    DidUpdateChildViews: async ({ parentViewId, createChildViews, deleteChildViews, updateChildViews }) => {
      updateChildViews.map(this.#learnOne);
      const known = [...this.#children.get(parentViewId)!, ...createChildViews.map(this.#learnBranch)];
      const children = known.filter((id) => !deleteChildViews.includes(id));
      this.#children.set(parentViewId, children);
      if (createChildViews.length + updateChildViews.length === 0) return;
      const { childViews } = await this.#core.send('GetView', { value: parentViewId });
      const place = new Map(childViews.map(({ id }, index) => [id, index]));
      children.sort((a, b) => place.get(a)! - place.get(b)!);
    },
    DidFavoriteView: ({ items }) => this.#favorites.push(...items.map(({ id }) => id)),
    DidUnfavoriteView: ({ items }) => {
      this.#favorites = this.#favorites.filter((id) => items.every((item) => item.id !== id));
    },
    DidUpdateRecentViews: ({ items }) => {
      this.#recents = items;
    },
    DidUpdateTrash: ({ items }) => {
      this.#trash = items.map(({ id }) => id);
    },
  };

  /** What a view says of itself. Its children stay as they were. */
  readonly #learnOne = ({ childViews: _, ...page }: ViewPB): string => {
    this.#pages.set(page.id, page);
    return page.id;
  };

  /** A view that is new to its place comes with all below it. */
  readonly #learnBranch = (view: ViewPB): string => {
    const id = this.#learnOne(view);
    this.#children.set(id, view.childViews.map(this.#learnBranch));
    return id;
  };
}

/** The same, freshly read. */
export async function freshlyRead(core: TestCore): Promise<object> {
  const ids = (items: readonly { id: string }[]) => items.map(({ id }) => id);
  return {
    views: (await core.send('ReadCurrentWorkspace')).views,
    favorites: ids((await core.send('ReadFavorites')).items),
    recents: ids((await core.send('ReadRecentViews')).items),
    trash: ids((await core.send('ListTrashItems')).items),
  };
}
