/*
 * Runs a grid and a board of one in-memory table behind the tab bar, and checks that undo survives
 * the change between them. A text is typed into the first cell, the tabs go to the board and back,
 * and Control+Z then has to take the text out again.
 */
import { expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { services } from '~/base/services.ts';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { PageTypeRegistry, pageTypesKey } from '~/workspace/pages/page_types.tsx';
import type { View } from '~/workspace/views/view_cache.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { DatabaseInMemory } from '../../testing/database_in_memory.ts';
import { BoardPage } from '../board/board_page.tsx';
import { GridPage } from '../grid/grid_page.tsx';
import { DatabaseTabBarView } from '../tabs/database_tab_bar_view.tsx';

/**
 * Ends only when the dialog has gone, so that the next step doesn't meet it still lying over the
 * view.
 */
const choose = async (from: string, to: string) => {
  await page.getByRole('button', { name: from, exact: true }).click();
  await page.getByRole('dialog').getByRole('button', { name: to, exact: true }).click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
};

test('who has looked at a table’s board meanwhile still undoes what was done in its grid', async () => {
  await page.viewport(1280, 800);
  const database = await DatabaseInMemory.start();
  await database.addView(ViewLayoutPB.Board);
  const contents = new Map([
    [ViewLayoutPB.Grid, GridPage],
    [ViewLayoutPB.Board, BoardPage],
  ]);
  services.register(pageTypesKey, () => new PageTypeRegistry(contents, DatabaseTabBarView));
  const view = { id: database.grid.viewId, name: 'Grid', layout: ViewLayoutPB.Grid } as View;
  onTestFinished(showInTest(<DatabaseTabBarView view={view} />));
  // A locator looks its element up at each use, so after the way back it finds the cell of the
  // grid that is shown then.
  const cell = page.getByRole('gridcell').first();
  await cell.click();
  await userEvent.keyboard('Tea{Enter}');
  await expect.element(cell).toHaveTextContent('Tea');
  await choose('Grid', 'Board');
  await expect.element(page.getByText('Tea')).toBeVisible();
  await choose('Board', 'Grid');
  await expect.element(cell).toHaveTextContent('Tea');
  await userEvent.keyboard('{Control>}z{/Control}');
  await expect.element(cell).not.toHaveTextContent('Tea');
});
