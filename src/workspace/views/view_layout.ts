import type { IconName } from '~/ui_kit/icons/svg_icon.tsx';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import type { View } from './view_cache.ts';

export const isDatabaseLayout = (layout: ViewLayoutPB): boolean => layout !== ViewLayoutPB.Document;

/** A further view of its parent's database: it can't be folded open, dragged or dropped on. */
export const isNestedDatabaseView = (view: View, parent: View | undefined): boolean =>
  parent !== undefined && isDatabaseLayout(view.layout) && isDatabaseLayout(parent.layout);

const layoutIcons: Partial<Record<ViewLayoutPB, IconName>> = {
  [ViewLayoutPB.Grid]: '16x/grid',
  [ViewLayoutPB.Board]: '16x/board',
  [ViewLayoutPB.Calendar]: '16x/date',
};

/** Stands for a page that has no icon of its own. */
export const viewLayoutIcon = (layout: ViewLayoutPB): IconName => layoutIcons[layout] ?? '16x/document';
