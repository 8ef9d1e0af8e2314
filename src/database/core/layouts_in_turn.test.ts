/*
 * Drives whole views through a core in memory: one that changes its layout again and again, then a
 * board and a calendar whose fields are taken from them. The tests poll until a state is reached
 * and let the rest settle before they look further.
 */
import { expect, test } from 'vitest';
import { send } from '~/bridge/dispatch.ts';
import { settled } from '~/workspace/testing/workspace_in_memory.ts';
import { FieldType } from '~proto/field_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { DatabaseInMemory } from '../testing/database_in_memory.ts';

test('a view goes from grid to board to calendar and back, and loses nothing', async () => {
  const { grid } = await DatabaseInMemory.start();
  const { viewId } = grid;
  const kept = () => [
    grid.state.rows.map(({ rowId }) => rowId),
    grid.state.fields.map(({ field }) => field.id),
  ];
  const before = kept();
  const { Board, Calendar, Grid } = ViewLayoutPB;
  // Starting from the grid, this takes each of the six ways from one layout to another once.
  for (const layout of [Board, Calendar, Grid, Calendar, Board, Grid]) {
    await send('UpdateView', { viewId, layout });
    await expect.poll(() => grid.state.loadingState.type).toBe('finish');
    await settled();
    expect(kept()).toEqual(before);
    // Groups are there only on the board, and the three events only in the calendar.
    expect([grid.state.groups.length > 0, grid.state.events.size]).toEqual([
      layout === Board,
      layout === Calendar ? 3 : 0,
    ]);
  }
});

test('a board and a calendar in sight that lose their fields have others at once', async () => {
  const database = await DatabaseInMemory.start();
  const { grid } = database;
  const board = await database.addView(ViewLayoutPB.Board);
  const calendar = await database.addView(ViewLayoutPB.Calendar);
  const names = () => grid.state.fields.map(({ field }) => field.name);
  const [, status, date] = grid.state.fields.map(({ field }) => field.id);
  await send('DeleteField', { viewId: grid.viewId, fieldId: status! });
  // The field stays, but as text it can no longer tell the calendar its dates.
  await send('UpdateFieldType', { viewId: grid.viewId, fieldId: date!, fieldType: FieldType.RichText });
  // The old Date keeps its place; the new Status and Date come after it.
  await expect.poll(names).toEqual(['Name', 'Date', 'Status', 'Date']);
  await settled();
  expect(board.state.groups).toHaveLength(4);
  expect(calendar.state.layoutSetting?.calendar?.fieldId).toBe(grid.state.fields[3]!.field.id);
});
