import type { ComponentType } from 'react';
import { ServiceKey, services } from '~/base/services.ts';
import { MobileStateContainer } from '~/ui_kit/state_container/mobile_state_container.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import type { ViewLayoutPB } from '~proto/folder_pb.ts';
import type { View } from '../views/view_cache.ts';

/** What a page is asked to show first. */
export interface PageArguments {
  /** The row to open at once, in a grid, a board or a calendar. */
  readonly rowId?: string;
  /** The one of a table's views whose tab is chosen; the table itself when left out. */
  readonly tabId?: string;
}

export interface PageContentProps {
  readonly view: View;
  readonly arguments?: PageArguments;
  /** Only a document stays open when it goes to the trash; it is then for reading. */
  readonly isInTrash?: boolean;
  /** Inside a document or a row: as high as what it holds. Only what is higher than its place scrolls by itself. */
  readonly isEmbedded?: boolean;
}

/**
 * Draws the content of each kind of page. The launch registers them, so that a document can hold a
 * table and a row can hold notes without either knowing the other.
 */
export class PageTypeRegistry {
  readonly #contents: ReadonlyMap<ViewLayoutPB, ComponentType<PageContentProps>>;

  constructor(contents: ReadonlyMap<ViewLayoutPB, ComponentType<PageContentProps>>) {
    this.#contents = contents;
  }

  /** The kinds that can be shown, and so be made. */
  get layouts(): readonly ViewLayoutPB[] {
    return [...this.#contents.keys()];
  }

  contentOf(layout: ViewLayoutPB): ComponentType<PageContentProps> | undefined {
    return this.#contents.get(layout);
  }
}

export const pageTypesKey = new ServiceKey<PageTypeRegistry>('PageTypeRegistry');

/** What a page holds, drawn by whoever has registered its kind. */
export function PageContent(props: PageContentProps) {
  const Content = services.get(pageTypesKey).contentOf(props.view.layout);
  return Content ? (
    <Content {...props} />
  ) : (
    <MobileStateContainer.Info emoji="🌱" title={t('page.unknownLayout')} />
  );
}
