import type { PageContentProps } from '~/workspace/pages/page_types.tsx';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { Screen } from './screen.tsx';

/** What draws each kind of page. */
export const pageContents = new Map<ViewLayoutPB, Screen<PageContentProps>>([
  [
    ViewLayoutPB.Document,
    new Screen(async () => (await import('~/document/page/document_page.tsx')).DocumentPage),
  ],
  [ViewLayoutPB.Grid, new Screen(async () => (await import('~/database/views/grid/grid_page.tsx')).GridPage)],
  [
    ViewLayoutPB.Board,
    new Screen(async () => (await import('~/database/views/board/board_page.tsx')).BoardPage),
  ],
  [
    ViewLayoutPB.Calendar,
    new Screen(async () => (await import('~/database/views/calendar/calendar_page.tsx')).CalendarPage),
  ],
]);

/** What stands around each table: the way to its other views. */
export const tableFrame = new Screen<PageContentProps>(
  async () => (await import('~/database/views/tabs/database_tab_bar_view.tsx')).DatabaseTabBarView,
);
