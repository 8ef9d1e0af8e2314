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

  constructor(core: TestCore, workspaceId: string, views: readonly ViewPB[]) {
    this.#core = core;
    this.#workspaceId = workspaceId;
    this.#children.set(workspaceId, this.#learn(views));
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
      return { ...page, isFavorite, childViews: (this.#children.get(id) ?? []).map(show) };
    };
    return {
      views: this.#children.get(this.#workspaceId)!.map(show),
      favorites: this.#favorites,
      recents: this.#recents,
      trash: this.#trash,
    };
  }

  readonly #hear: { [Kind in NotificationKind]?: (payload: NotificationOf<Kind>) => unknown } = {
    DidUpdateWorkspaceViews: ({ items }) => this.#children.set(this.#workspaceId, this.#learn(items)),
    DidUpdateView: (view) => this.#learn([view]),
    DidUpdateChildViews: async ({ parentViewId, createChildViews, deleteChildViews, updateChildViews }) => {
      this.#learn(updateChildViews);
      const known = [...(this.#children.get(parentViewId) ?? []), ...this.#learn(createChildViews)];
      const children = known.filter((id) => !deleteChildViews.includes(id));
      this.#children.set(parentViewId, children);
      if (createChildViews.length + updateChildViews.length === 0) return;
      const { childViews } = await this.#core.send('GetView', { value: parentViewId });
      const place = new Map(childViews.map(({ id }, index) => [id, index]));
      children.sort((a, b) => place.get(a)! - place.get(b)!);
    },
    // A page in the trash can lose children, too. When it comes back, it doesn't tell of them.
    DidDeleteView: ({ id, parentViewId }) => {
      const siblings = this.#children.get(parentViewId) ?? [];
      this.#children.set(
        parentViewId,
        siblings.filter((each) => each !== id),
      );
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

  /** Takes over what the views say. Those without children say nothing about theirs. */
  #learn(views: readonly ViewPB[]): string[] {
    return views.map(({ childViews, ...page }) => {
      this.#pages.set(page.id, page);
      if (childViews.length > 0) this.#children.set(page.id, this.#learn(childViews));
      return page.id;
    });
  }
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
