/*
 * Runs the action sheet of a page in a real browser against a workspace in memory, from opening
 * the actions to a move or a search. Each test makes its pages through `send`, loads only some of
 * them into the cache, and opens the sheets without waiting for them to close.
 */
import { afterEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { WorkspaceInMemory } from '~/workspace/testing/workspace_in_memory.ts';
import { viewCacheKey } from '~/workspace/views/view_cache.ts';
import { openViewActions } from './view_action_sheet.tsx';

/**
 * Does nothing at first, so that the hook below can also run when a test fails before it has shown
 * anything. The hook reads the variable when it runs and so calls the latest function.
 */
let hide = () => {};
afterEach(() => hide());

test('a page can be moved to the top also when a reload has read nothing but it and the page above', async () => {
  const { id } = await WorkspaceInMemory.start();
  const ids = [id];
  for (const name of ['Year', 'Class', 'Lesson']) {
    // Each page goes into the one made before it, so the ids end up as workspace, Year, Class,
    // Lesson.
    const view = await send('CreateView', { parentViewId: ids.at(-1)!, name });
    if (view.kind === 'success') ids.push(view.value.id);
  }
  const [, , classId, lessonId] = ids;
  const cache = services.get(viewCacheKey);
  // Year stays unread on purpose. `openViewActions` has to notice that the top level is unknown
  // and read all views before the sheet opens.
  await cache.load(classId!);
  await cache.load(lessonId!);
  hide = showInTest('The lesson');
  await expect.element(page.getByText('The lesson')).toBeVisible();
  // Not awaited, because the promise resolves only when all sheets are closed, and the clicks
  // below are what closes them.
  void openViewActions(cache.view(lessonId!)!);
  await page.getByRole('button', { name: 'Move' }).click();
  await page.getByRole('button', { name: 'To the top level' }).click();
  await expect.poll(() => cache.view(lessonId!)!.parentViewId).toBe(id);
});

test('under a mouse, whoever types while a place for a page is chosen searches for it', async () => {
  const { id } = await WorkspaceInMemory.start();
  for (const name of ['Year', 'Class']) await send('CreateView', { parentViewId: id, name });
  const lesson = await send('CreateView', { parentViewId: id, name: 'Lesson' });
  const lessonId = lesson.kind === 'success' ? lesson.value.id : '';
  const cache = services.get(viewCacheKey);
  await cache.load(lessonId);
  hide = showInTest('The lesson');
  void openViewActions(cache.view(lessonId)!);
  await page.getByRole('button', { name: 'Move' }).click();
  // The next button comes to the same place: without a key in between this would be a double click.
  await userEvent.keyboard('{Shift}');
  await page.getByRole('button', { name: 'Into another page' }).click();
  await expect.element(page.getByRole('textbox', { name: 'Search' })).toHaveFocus();
  await userEvent.keyboard('cla');
  // Checked before Class, whose button is there without a search too: only the missing Year shows
  // that the typed letters have filtered the list.
  await expect.element(page.getByRole('button', { name: 'Year' })).not.toBeInTheDocument();
  await expect.element(page.getByRole('button', { name: 'Class' })).toBeVisible();
});
