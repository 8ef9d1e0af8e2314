import type { IconName } from '~/ui_kit/icons/svg_icon.tsx';
import type { TextKey } from '~/ui_kit/translations/text_keys.ts';
import { DatabaseLayoutPB } from '~proto/database_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import type { View } from '../views/view_cache.ts';

/** All that is true of a kind of page, but for the screen that draws it: the launch names that. */
interface PageKind {
  /** Under which pages of this kind open. */
  readonly path: `/${string}`;
  readonly name: TextKey;
  /** Stands for a page that has no icon of its own. */
  readonly icon: IconName;
  /** How it shows its table. Only a kind without one can have pages inside. */
  readonly databaseLayout?: DatabaseLayoutPB;
  /** How a document holds it. Only a table can stand in one. */
  readonly block?: TableBlockRecord;
}

interface TableBlockRecord {
  /** Names the block in stored documents. */
  readonly type: string;
  /** Another word by which people look for a new one, in English. */
  readonly keyword?: string;
  /** Offers to make a table, and to show one that there is. */
  readonly newLabel: TextKey;
  readonly linkedLabel: TextKey;
  /** Stands before the name of a table that is shown once more. */
  readonly linkedPrefix: TextKey;
  /** The greatest height in the text, in pixels. What doesn't fit scrolls inside. */
  readonly height: number;
}

/** In the order in which they are offered. */
const pageKinds = {
  [ViewLayoutPB.Document]: { path: '/docs', name: 'document.menuName', icon: '16x/document' },
  [ViewLayoutPB.Grid]: {
    path: '/grid',
    name: 'grid.menuName',
    icon: '16x/grid',
    databaseLayout: DatabaseLayoutPB.Grid,
    block: {
      type: 'grid',
      keyword: 'table',
      newLabel: 'document.slashMenu.grid.createANewGrid',
      linkedLabel: 'document.plugins.referencedGrid',
      linkedPrefix: 'grid.referencedGridPrefix',
      height: 400,
    },
  },
  [ViewLayoutPB.Board]: {
    path: '/board',
    name: 'board.menuName',
    icon: '16x/board',
    databaseLayout: DatabaseLayoutPB.Board,
    block: {
      type: 'board',
      newLabel: 'document.slashMenu.board.createANewBoard',
      linkedLabel: 'document.plugins.referencedBoard',
      linkedPrefix: 'board.referencedBoardPrefix',
      height: 400,
    },
  },
  [ViewLayoutPB.Calendar]: {
    path: '/calendar',
    name: 'calendar.menuName',
    icon: '16x/date',
    databaseLayout: DatabaseLayoutPB.Calendar,
    block: {
      type: 'calendar',
      newLabel: 'document.slashMenu.calendar.createANewCalendar',
      linkedLabel: 'document.plugins.referencedCalendar',
      linkedPrefix: 'calendar.referencedCalendarPrefix',
      height: 700,
    },
  },
} as const satisfies Record<ViewLayoutPB, PageKind>;

export type ViewPath = (typeof pageKinds)[ViewLayoutPB]['path'];
export const viewPaths: readonly ViewPath[] = Object.values(pageKinds).map(({ path }) => path);

/** A kind that only a newer core knows passes for a document until it is opened, which then says so. */
export const pageKindOf = ({ layout }: Pick<View, 'layout'>): PageKind & { readonly path: ViewPath } =>
  pageKinds[layout] ?? pageKinds[ViewLayoutPB.Document];

/** A way to show a table in a document. */
export interface TableBlock extends TableBlockRecord, Pick<PageKind, 'icon'> {
  readonly layout: ViewLayoutPB;
}

export const tableBlocks: readonly TableBlock[] = Object.entries<PageKind>(pageKinds).flatMap(
  ([layout, { icon, block }]) => (block ? [{ ...block, icon, layout: Number(layout) }] : []),
);

export const showsTable = (view: Pick<View, 'layout'>): boolean =>
  pageKindOf(view).databaseLayout !== undefined;
