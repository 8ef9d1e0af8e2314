/*
 * Opens the settings of a view in a browser and checks the groups for filters and sorts, first
 * without any and then with one of each.
 */
import { create } from '@bufbuild/protobuf';
import { afterEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { send } from '~/bridge/dispatch.ts';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { FilterPBSchema, SortPBSchema } from '~proto/filter_sort_group_pb.ts';
import { answerOf, DatabaseInMemory } from '../../testing/database_in_memory.ts';
import { openEditDatabaseView } from './edit_database_view_screen.tsx';

let hide = () => {};
afterEach(() => hide());

test('the settings of a view tell its filters and sorts, where the core has some', async () => {
  const { core, grid } = await DatabaseInMemory.start();
  const view = answerOf(await send('GetView', { value: grid.viewId }));
  hide = showInTest(<p>Beneath</p>);
  await expect.element(page.getByText('Beneath')).toBeVisible();
  void openEditDatabaseView(view);
  const group = (name: string) => page.getByRole('region', { name, exact: true });
  await expect.element(page.getByText('Properties')).toBeVisible();
  await expect.element(group('Filter')).not.toBeInTheDocument();

  // Kept in this shape so that they can be spread into a filter and a sort below.
  const [name, status] = grid.state.fields.map(({ field: { id: fieldId, fieldType } }) => ({
    fieldId,
    fieldType,
  }));
  core.answer('GetAllFilters', { items: [create(FilterPBSchema, { id: 'a', ...status })] });
  core.answer('GetAllSorts', { items: [create(SortPBSchema, { id: 'b', ...name, condition: 1 })] });
  // The answers were set after the first loading. Opening the grid again fetches them, and the
  // sheet, already open, has to show them.
  await grid.open();
  await expect.element(group('Filter')).toHaveTextContent('FilterStatus');
  await expect.element(group('Sort')).toHaveTextContent('SortNameDescending');
  // The rows can't be tapped, so none of them may be a button.
  expect(group('Sort').getByRole('button').query()).toBeNull();
});
