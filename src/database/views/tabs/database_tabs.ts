import { services } from '~/base/services.ts';
import { Store } from '~/base/store.ts';
import { showsTable } from '~/workspace/pages/page_kinds.ts';
import type { PageArguments } from '~/workspace/pages/page_types.tsx';
import { type ViewCache, viewCacheKey } from '~/workspace/views/view_cache.ts';

interface TabsState {
  /** The table itself and the tables, boards and calendars below it; empty until they are known. */
  readonly viewIds: readonly string[];
  readonly selectedId: string;
  /** The row to open at once: only in the tab that is shown first. */
  readonly rowId: string | undefined;
}

/** The views of a table, and which of them is shown. They follow the page tree. */
export class DatabaseTabs extends Store<TabsState> {
  readonly #cache = services.get(viewCacheKey);
  #wanted: string | undefined;

  constructor(
    readonly viewId: string,
    { tabId = viewId, rowId }: PageArguments = {},
  ) {
    super({ viewIds: [], selectedId: tabId, rowId });
    this.#look();
  }

  /** One that has just been made is shown as soon as the page tree has it. */
  select(viewId: string): void {
    this.#wanted = viewId;
    this.#look();
  }

  /** Goes on until the function that it returns is called. */
  follow(): () => void {
    this.#look();
    // The table may be known from a list that doesn't say what lies below it.
    void this.#cache.load(this.viewId);
    return this.#cache.subscribe(this.#look);
  }

  readonly #look = (): void => {
    const viewIds = listTabs(this.viewId, this.#cache);
    if (viewIds.length === 0) return;
    const { viewIds: before, selectedId } = this.state;
    if (this.#wanted !== undefined && viewIds.includes(this.#wanted)) {
      this.emit({ viewIds, selectedId: this.#wanted, rowId: undefined });
      this.#wanted = undefined;
    } else {
      this.emit({ ...this.state, viewIds, selectedId: stillThere(selectedId, before, viewIds) });
    }
  };
}

function listTabs(viewId: string, { view, childIds }: Pick<ViewCache, 'view' | 'childIds'>): string[] {
  const below = (parentId: string): string[] =>
    (childIds(parentId) ?? []).flatMap((id) => {
      // One that is on its way to the trash may still be named here.
      const child = view(id);
      return child && showsTable(child) ? [id, ...below(id)] : [];
    });
  return childIds(viewId) ? [viewId, ...below(viewId)] : [];
}

/** In place of a tab that has gone comes the nearest one before it. */
function stillThere(selectedId: string, before: readonly string[], now: readonly string[]): string {
  if (now.includes(selectedId)) return selectedId;
  return before.slice(0, before.indexOf(selectedId)).findLast((id) => now.includes(id)) ?? now[0]!;
}
