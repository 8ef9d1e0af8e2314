import { ServiceKey, services } from '~/base/services.ts';
import { Store } from '~/base/store.ts';
import { logError } from '~/bridge/log.ts';
import { keyValueStorageKey } from '~/platform/key_value_storage.ts';
import { viewCacheKey } from '../views/view_cache.ts';

/** The sections of the home's page tree. */
type FolderCategoryType = 'favorite' | 'personal';

type Flags = Readonly<Record<string, unknown>>;

const storageKey = 'expandedViews';

/**
 * Which pages and sections of the page tree stand open, by page id or section name, where somebody has
 * changed it. Kept across restarts.
 */
export class ExpandedViews extends Store<Flags> {
  readonly #storage = services.get(keyValueStorageKey);
  #loading: Promise<void> | undefined;

  constructor() {
    super({});
  }

  /** Pages are folded until somebody opens them. */
  readonly isViewExpanded = (viewId: string): boolean => this.state[viewId] === true;

  /** Sections are open until somebody folds them. */
  readonly isSectionExpanded = (section: FolderCategoryType): boolean => this.state[section] !== false;

  /** Reads what earlier runs have stored. Await it before the tree is first drawn. */
  load(): Promise<void> {
    this.#loading ??= this.#storage.get(storageKey).then((text) => {
      this.emit({ ...parse(text), ...this.state });
    }, logError);
    return this.#loading;
  }

  async setExpanded(viewIdOrSection: string, isExpanded: boolean): Promise<void> {
    const change = { [viewIdOrSection]: isExpanded };
    this.emit({ ...this.state, ...change });
    await this.#storage.update(storageKey, (text) => JSON.stringify({ ...parse(text), ...change }));
  }
}

export const expandedViewsKey = new ServiceKey<ExpandedViews>('ExpandedViews', {
  make: () => new ExpandedViews(),
});

/** Unfolds a page and all pages above it, so that what lies inside it is visible. */
export function unfoldDownTo(viewId: string): void {
  const expanded = services.get(expandedViewsKey);
  const { view } = services.get(viewCacheKey);
  for (let above = view(viewId); above; above = view(above.parentViewId)) {
    if (!expanded.isViewExpanded(above.id)) void expanded.setExpanded(above.id, true);
  }
}

/** A text that can't be read counts as none: the tree then only looks as it did on the first day. */
function parse(text: string | undefined): Flags {
  try {
    const flags: unknown = JSON.parse(text ?? '{}');
    return typeof flags === 'object' && flags !== null && !Array.isArray(flags) ? (flags as Flags) : {};
  } catch {
    return {};
  }
}
