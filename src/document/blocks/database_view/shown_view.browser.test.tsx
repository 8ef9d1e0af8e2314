/*
 * Drives a table block inside an editor in a browser: switches its view through a dialog, then
 * draws everything anew and checks that the chosen view and the scroll offset come back. The
 * database, the page types and the editor state are set up once and serve both drawings, and the
 * offset is seen to pass through `history.state`. `hide` holds the way to take down what is drawn
 * at present, so the reload and the cleanup share one handle.
 */
import { afterEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { services } from '~/base/services.ts';
import { DatabaseInMemory } from '~/database/testing/database_in_memory.ts';
import { BoardPage } from '~/database/views/board/board_page.tsx';
import { CalendarPage } from '~/database/views/calendar/calendar_page.tsx';
import { GridPage } from '~/database/views/grid/grid_page.tsx';
import { DatabaseTabBarView } from '~/database/views/tabs/database_tab_bar_view.tsx';
import { documentFromJson } from '~/editor/core/document.ts';
import { EditorState } from '~/editor/core/editor_state.ts';
import { EditorWidget } from '~/editor/services/view/editor_widget.tsx';
import type { RouteTable } from '~/ui_kit/stack/route_table.ts';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { PageTypeRegistry, pageTypesKey } from '~/workspace/pages/page_types.tsx';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { blockComponentBuilderMap } from '../block_component_builder_map.ts';
import { blockTypes } from '../block_types.ts';

/**
 * Does nothing at first, so that the cleanup also works when the test fails before anything is
 * drawn.
 */
let hide = () => {};
afterEach(() => hide());

const button = (name: string) => page.getByRole('button', { name, exact: true });
/** What scrolls the view that is shown. */
const scroller = () => document.querySelector('[data-below-bar]');

/**
 * The open dialog has a button named `to` as well, so its leaving is awaited before that name is
 * looked for on the page.
 */
async function choose(from: string, to: string): Promise<void> {
  await button(from).click();
  await page.getByRole('dialog').getByRole('button', { name: to, exact: true }).click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  await expect.element(button(to)).toBeVisible();
}

test('of a table in a text, a reload shows the view that was chosen, scrolled as it was, and a calendar has all its weeks', async () => {
  const database = await DatabaseInMemory.start();
  await database.addView(ViewLayoutPB.Board);
  await database.addView(ViewLayoutPB.Calendar);
  const contents = new Map([
    [ViewLayoutPB.Grid, GridPage],
    [ViewLayoutPB.Board, BoardPage],
    [ViewLayoutPB.Calendar, CalendarPage],
  ]);
  services.register(pageTypesKey, () => new PageTypeRegistry(contents, DatabaseTabBarView));
  const table = { type: 'grid', data: { view_id: database.grid.viewId } };
  const text = documentFromJson({ document: { type: 'page', children: [table] } });
  const editorState = new EditorState(text, { blockTypes });
  const draw = () => (
    <EditorWidget editorState={editorState} name="Text" blockComponentBuilders={blockComponentBuilderMap} />
  );
  const routes: RouteTable = { routes: { '/': { page: draw } }, missing: draw };
  // Drops any state the history entry already has, so that no earlier offset is mistaken for the
  // one set here.
  history.replaceState(null, '', '/');
  hide = showInTest(routes);
  const reload = () => {
    hide();
    hide = showInTest(routes);
  };

  await choose('Grid', 'Calendar');
  await expect.poll(() => scroller()?.scrollHeight).toBeGreaterThan(0);
  // Equal heights mean that nothing is left to scroll to.
  expect(scroller()!.scrollHeight).toBe(scroller()!.clientHeight);
  await choose('Calendar', 'Board');
  // A browser cuts `scrollLeft` down to what the content allows, so the columns must be there
  // first.
  await expect.poll(() => scroller()?.scrollWidth).toBeGreaterThan(500);
  scroller()!.scrollLeft = 100;
  // Drawing anew before the offset is in the history would lose it.
  await expect.poll(() => JSON.stringify(history.state)).toContain('"aside":100');
  reload();
  await expect.poll(() => scroller()?.scrollLeft).toBe(100);
  await expect.element(button('Board')).toBeVisible();
});
