import type { CoreEvent, RequestOf } from '~/bridge/protocol/events.ts';
import type { NotificationKind, NotificationOf } from '~/bridge/protocol/notifications.ts';
import type { ViewPB } from '~proto/folder_pb.ts';
import type { Notification } from '../../testing/core_client.ts';
import { TestCore } from '../../testing/test_core.ts';

/**
 * A tree of pages that are called by their names and written in one line: "A(B C(D)) E" has two pages at the
 * top, and B and C lie in A.
 */
export class TestTree {
  core: TestCore;
  readonly workspaceId: string;
  /** By id. What is gone keeps its name. */
  readonly #names: Map<string, string>;
  #lastCreated = '';

  private constructor(core: TestCore, workspaceId: string) {
    this.core = core;
    this.workspaceId = workspaceId;
    this.#names = new Map([[workspaceId, 'workspace']]);
  }

  /** A new user's tree with these pages in place of the first one. `deleted` then go to the trash, in turn. */
  static async of(pages: string, deleted = ''): Promise<TestTree> {
    const core = await TestCore.withGuest();
    const { id, views } = await core.send('ReadCurrentWorkspace');
    const tree = new TestTree(core, id);
    await core.send('DeleteView', { items: views.map((view) => view.id) });
    await core.send('PermanentlyDeleteAllTrashItem');

    const parents = [id];
    for (const [token] of pages.matchAll(/[()]|[^\s()]+/g)) {
      if (token === '(') parents.push(tree.id(tree.#lastCreated));
      else if (token === ')') parents.pop();
      else await tree.create(token, parents.at(-1)!);
    }
    for (const name of deleted.split(' ').filter(Boolean)) await tree.delete(name);
    core.takeNotifications();
    return tree;
  }

  async create(name: string, parentViewId = this.workspaceId): Promise<string> {
    const { id } = await this.core.send('CreateView', { parentViewId, name });
    this.#names.set(id, name);
    this.#lastCreated = name;
    return id;
  }

  async delete(...names: string[]): Promise<void> {
    await this.core.send('DeleteView', { items: names.map((name) => this.id(name)) });
  }

  /** The id of the page with this name; the newest when there are several. */
  id(name: string): string {
    this.#learnNames();
    const found = [...this.#names].findLast(([, each]) => each === name);
    if (!found) throw new Error(`No page is called ${name}.`);
    return found[0];
  }

  /** All pages, as a fresh reader sees them. */
  async shown(): Promise<string> {
    return textOf((await this.core.send('ReadCurrentWorkspace')).views);
  }

  /** Sends a request, and tells in short lines what was posted. */
  async told<Event extends CoreEvent>(event: Event, request?: RequestOf<Event>): Promise<string[]> {
    this.#learnNames();
    this.core.takeNotifications();
    await (this.core.send as (event: Event, request: unknown) => Promise<unknown>)(event, request);
    this.#learnNames();
    return this.core.takeNotifications().map((notification) => this.#describe(notification));
  }

  #learnNames(): void {
    const views = this.core.core.store!.rows<{ id: string; name: string }>('SELECT id, name FROM views');
    for (const { id, name } of views) this.#names.set(id, name);
  }

  #describe({ kind, id, payload }: Notification): string {
    const name = (each: string) => this.#names.get(each) ?? each;
    const describe = describers[kind] as
      | ((payload: unknown, name: (id: string) => string) => string)
      | undefined;
    return [kind.replace('Did', ''), `@${name(id)}`, describe?.(payload, name) ?? ''].join(' ').trim();
  }
}

/** A tree in one line. A star marks favourites. */
export const textOf = (views: readonly ViewPB[]): string => views.map(viewText).join(' ');

function viewText({ name, isFavorite, childViews }: ViewPB): string {
  return `${name}${isFavorite ? '*' : ''}${childViews.length > 0 ? `(${textOf(childViews)})` : ''}`;
}

const describers: {
  [Kind in NotificationKind]?: (payload: NotificationOf<Kind>, name: (id: string) => string) => string;
} = {
  DidUpdateWorkspaceViews: ({ items }) => textOf(items),
  DidUpdateChildViews: ({ createChildViews, deleteChildViews, updateChildViews }, name) =>
    [
      ...deleteChildViews.map((id) => `-${name(id)}`),
      ...createChildViews.map((view) => `+${viewText(view)}`),
      ...updateChildViews.map((view) => `~${viewText(view)}`),
    ].join(' '),
  DidUpdateView: viewText,
  DidRestoreView: viewText,
  DidDeleteView: viewText,
  DidMoveViewToTrash: ({ index }) => (index === undefined ? '' : `#${index}`),
  DidUpdateTrash: ({ items }) => items.map((item) => item.name).join(' '),
  DidFavoriteView: ({ items }) => textOf(items),
  DidUnfavoriteView: ({ items }) => textOf(items),
  DidUpdateRecentViews: ({ items }, name) => items.map(name).join(' '),
};
