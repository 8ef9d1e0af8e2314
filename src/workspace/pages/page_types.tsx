import type { ComponentType, ReactNode } from 'react';
import { ServiceKey, services } from '~/base/services.ts';
import { MobileStateContainer } from '~/ui_kit/state_container/mobile_state_container.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import type { ViewLayoutPB } from '~proto/folder_pb.ts';
import type { View } from '../views/view_cache.ts';
import { showsTable } from './page_kinds.ts';

/** What a page is asked to show first. */
export interface PageArguments {
  /** The row to open at once, in a grid, a board or a calendar. */
  readonly rowId?: string;
  /** The one of a table's views whose tab is chosen; the table itself when left out. */
  readonly tabId?: string;
  /** The block of a document at which to begin. */
  readonly blockId?: string;
}

export interface PageContentProps {
  readonly view: View;
  readonly arguments?: PageArguments;
  /** Only a document stays open when it goes to the trash; it is then for reading. */
  readonly isInTrash?: boolean;
  /** Inside a document or a row: as high as what it holds. Only what is higher than its place scrolls by itself. */
  readonly isEmbedded?: boolean;
  /** Told what a table shows, from the start and each time that it changes. */
  readonly onShown?: (shown: PageArguments) => void;
  /** Stand beside the name of a table's view. */
  readonly buttons?: ReactNode;
  /** Where the toolbar of an embedded document stands: outside of what scrolls. */
  readonly toolbarPlace?: HTMLElement | null;
  /** Told whether there is anything to read in a document, when it opens and whenever that changes. */
  readonly onEmptyChanged?: (isEmpty: boolean) => void;
}

/**
 * Draws the content of each kind of page. The launch registers them, so that a document can hold a
 * table and a row can hold notes without either knowing the other.
 */
export class PageTypeRegistry {
  readonly #contents: ReadonlyMap<ViewLayoutPB, ComponentType<PageContentProps>>;

  constructor(
    contents: ReadonlyMap<ViewLayoutPB, ComponentType<PageContentProps>>,
    /** Stands around a table and leads to its other views. */
    readonly tableFrame?: ComponentType<PageContentProps>,
  ) {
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

/** What a page holds: a table comes with all its views. */
export function PageContent(props: PageContentProps) {
  const Frame = showsTable(props.view) && services.get(pageTypesKey).tableFrame;
  return Frame ? <Frame {...props} /> : <ViewContent {...props} />;
}

/** A page alone, drawn by whoever has registered its kind. */
export function ViewContent(props: PageContentProps) {
  const Content = services.get(pageTypesKey).contentOf(props.view.layout);
  return Content ? (
    <Content {...props} />
  ) : (
    <MobileStateContainer.Info emoji="🌱" title={t('page.unknownLayout')} />
  );
}
