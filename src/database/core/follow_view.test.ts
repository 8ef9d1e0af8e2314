/*
 * Plays reports and requests against a core in memory and checks that the state of an open view
 * follows them. Changes go through a queue, so the tests wait with settled before they look at the
 * state.
 */
import { expect, test } from 'vitest';
import { send } from '~/bridge/dispatch.ts';
import { settled } from '~/workspace/testing/workspace_in_memory.ts';
import { FieldType } from '~proto/field_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { answerOf, DatabaseInMemory } from '../testing/database_in_memory.ts';

test('rows follow a core that filters and sorts, and fields say what is on them', async () => {
  const { core, grid } = await DatabaseInMemory.start();
  const { viewId } = grid;
  const [a, b, c] = grid.state.rows.map(({ rowId }) => rowId) as [string, string, string];
  // Names the rows by their first order, whatever their ids are.
  const rows = () => grid.state.rows.map(({ rowId }) => 'abc'[[a, b, c].indexOf(rowId)]).join('');

  core.report('DidUpdateViewRowsVisibility', viewId, { invisibleRows: [b] });
  await settled();
  expect(rows()).toBe('ac');
  // Index 2 is behind a and c, so b comes back last and not in its old place.
  core.report('DidUpdateViewRowsVisibility', viewId, { visibleRows: [{ rowMeta: { id: b }, index: 2 }] });
  await settled();
  expect(rows()).toBe('acb');
  core.report('DidReorderRows', viewId, { rowOrders: [c, b, a] });
  await settled();
  expect(rows()).toBe('cba');

  // Serves as filter and as sort; its type has to be that of the field, or neither would count.
  const on = { id: 'on name', fieldId: grid.state.fields[0]!.field.id, fieldType: FieldType.RichText };
  core.report('DidUpdateFilter', viewId, { insertFilters: [on] });
  core.report('DidUpdateSort', viewId, { insertSorts: [{ sort: on, index: 0 }] });
  await settled();
  expect(grid.state.fields[0]).toMatchObject({ hasFilter: true, hasSort: true });
});

test('a calendar shows the dates of another field as soon as it goes by that', async () => {
  const database = await DatabaseInMemory.start();
  const calendar = await database.addView(ViewLayoutPB.Calendar);
  const { viewId } = calendar;
  const { id: fieldId } = answerOf(await send('CreateField', { viewId, fieldType: FieldType.DateTime }));
  const { rowId } = calendar.state.rows[0]!;
  const date = () => calendar.state.events.get(rowId)?.date;
  answerOf(await send('UpdateDateCell', { cellId: { viewId, rowId, fieldId }, date: 86_400n }));
  await settled();
  // The date is stored, but in a field that the calendar doesn't go by yet.
  expect(date()).toBeUndefined();
  answerOf(await send('SetLayoutSetting', { viewId, calendar: { fieldId } }));
  await settled();
  // The cell holds seconds and Date takes milliseconds: 86,400 becomes 86,400,000, one day after
  // the epoch.
  expect(date()).toEqual(new Date(86_400_000));
});
