/*
 * Draws a document with a table block and a paragraph in a real browser, over a database in
 * memory. The tests follow the block through deletion, return and failed reading of its page, then
 * measure how grids and boards fit into the text, and at last press a cell. Each test has show
 * build its editor, which is kept in a shared variable and closed after the test. What a test
 * needs from the start, such as rows or a refused command, is set up before show.
 */
import { afterEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { answerOf, DatabaseInMemory } from '~/database/testing/database_in_memory.ts';
import { BoardPage } from '~/database/views/board/board_page.tsx';
import { GridPage } from '~/database/views/grid/grid_page.tsx';
import { DatabaseTabBarView } from '~/database/views/tabs/database_tab_bar_view.tsx';
import { caretAt } from '~/editor/core/selection.ts';
import { mouse, showEditor } from '~/editor/services/testing/show_editor.tsx';
import { block } from '~/editor/services/testing/stored_blocks.ts';
import { narrowIsPhone } from '~/ui_kit/wide/testing/narrow_is_phone.ts';
import { PageTypeRegistry, pageTypesKey } from '~/workspace/pages/page_types.tsx';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';

narrowIsPhone();

let editor: ReturnType<typeof showEditor>;
afterEach(() => editor.close());

/**
 * A locator searches anew each time it is used, so it also finds the table that is drawn after a
 * return.
 */
const table = page.getByRole('grid');
const types = () => editor.state.document.root.children.map(({ type }) => type);

function show({ workspaceId }: DatabaseInMemory, viewId: string): void {
  const contents = new Map([
    [ViewLayoutPB.Grid, GridPage],
    [ViewLayoutPB.Board, BoardPage],
  ]);
  // Only the two kinds of page that these tests show are registered.
  services.register(pageTypesKey, () => new PageTypeRegistry(contents, DatabaseTabBarView));
  const attributes = { parent_id: workspaceId, view_id: viewId };
  editor = showEditor([{ type: 'grid', data: attributes }, block('paragraph', 'Below')]);
}

/**
 * A test that has to prepare the database passes its own; the others get a fresh one.
 */
async function showTable(database?: DatabaseInMemory): Promise<DatabaseInMemory> {
  database ??= await DatabaseInMemory.start();
  show(database, database.grid.viewId);
  return database;
}

test('a table in the trash leaves its block in the text, and comes back into it', async () => {
  const { grid } = await showTable();
  await expect.element(table).toBeVisible();
  await send('DeleteView', { items: [grid.viewId] });
  await expect.element(page.getByText('This page is in the trash')).toBeVisible();
  await page.getByRole('button', { name: 'Restore page' }).click();
  await expect.element(table).toBeVisible();
  await send('DeleteView', { items: [grid.viewId] });
  await send('PermanentlyDeleteAllTrashItem');
  await expect.element(page.getByText('This page no longer exists')).toBeVisible();
  // Even when the page is gone for good, the block stays until somebody presses its button.
  expect(types()).toEqual(['grid', 'paragraph']);
  await page.getByRole('button', { name: 'Delete' }).click();
  expect(types()).toEqual(['paragraph']);
});

test('a table that could not be read is there on the next try', async () => {
  const database = await DatabaseInMemory.start();
  // Refused before anything is drawn, so that the first read fails. The code is not
  // RecordNotFound, which would say that the page is gone and offer no other try.
  database.core.refuse('GetView', ErrorCode.RocksdbIOError);
  await showTable(database);
  await expect.element(page.getByText('Cannot load the page')).toBeVisible();
  database.core.allow('GetView');
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect.element(table).toBeVisible();
});

test('the text goes on right below a long table, which scrolls inside', async () => {
  const { grid } = await showTable();
  for (let row = 0; row < 30; row++) await send('CreateRow', { viewId: grid.viewId });
  // The 3 rows from the start, the 30 new ones and the line of field names.
  await expect.element(table).toHaveAttribute('aria-rowcount', '34');
  const { height } = page.getByRole('region').element().getBoundingClientRect();
  expect(height).toBe(400);
  const scroller = table.element().parentElement!.parentElement!;
  // The rows take more than four times the height of the block, so they can't be seen without
  // scrolling.
  expect(scroller.scrollHeight).toBeGreaterThan(1600);
  expect(scroller.clientHeight).toBeLessThan(400);
});

test('the columns of a long board scroll inside, down to the button for the next card', async () => {
  const database = await DatabaseInMemory.start();
  const { viewId } = await database.addView(ViewLayoutPB.Board);
  for (let row = 0; row < 30; row++) await send('CreateRow', { viewId });
  show(database, viewId);
  const column = page.getByRole('region', { name: 'Ungrouped' });
  const next = column.getByText('New card');
  await expect.element(next).toBeVisible();
  // closest also looks at the element it starts from. The column is a region itself, so the search
  // begins at its parent to reach the section around the whole table.
  const { bottom } = column.element().parentElement!.closest('section')!.getBoundingClientRect();
  expect(next.element().getBoundingClientRect().bottom).toBeLessThan(bottom);
  const cards = column.getByRole('list').element().parentElement!;
  expect(cards.scrollHeight).toBeGreaterThan(2 * cards.clientHeight);
});

test('a board is as high as its highest column, wherever it is scrolled to', async () => {
  const database = await DatabaseInMemory.start();
  const { viewId, state } = await database.addView(ViewLayoutPB.Board);
  const fieldId = state.groups[0]!.fieldId;
  // The ids run from "0" to "7". Below, the id of an option serves as the id of its group, so the
  // five cards go into the last column.
  const items = Array.from({ length: 8 }, (_, place) => ({ id: `${place}`, name: `Column ${place}` }));
  const { rowId } = state.rows[0]!;
  answerOf(await send('InsertOrUpdateSelectOption', { viewId, fieldId, rowId, items }));
  for (let row = 0; row < 5; row++) await send('CreateRow', { viewId, groupId: '7' });
  show(database, viewId);
  // Looked up at each use, in case the element is replaced in between.
  const board = () => document.querySelector('[data-below-bar]');
  await expect.element(page.getByText('New card').first()).toBeVisible();
  const before = board()!.clientHeight;
  // Further than the board goes: the browser stops at the end.
  board()!.scrollLeft = 5000;
  await expect.element(page.getByRole('region', { name: 'Column 7' })).toBeInViewport();
  // A height taken from just the columns in sight would grow here, and the text below would jump.
  expect(board()!.clientHeight).toBe(before);
});

test('who presses a cell is in it, and no longer in the text', async () => {
  await showTable();
  // The caret starts in the paragraph, so that there is a selection to lose.
  await editor.state.updateSelectionWithReason(caretAt([1]), { reason: 'uiEvent' });
  const cell = page.getByRole('gridcell').nth(1);
  await expect.element(cell).toBeVisible();
  const { left, top } = cell.element().getBoundingClientRect();
  await mouse.send('mousePressed', { x: left + 5, y: top + 5 });
  // The focus is there while the button is still down. It is let go elsewhere, so no click on the
  // cell is needed.
  await expect.element(cell).toHaveFocus();
  await mouse.send('mouseReleased', { x: 0, y: 0 });
  expect(editor.state.selection).toBeNull();
});
