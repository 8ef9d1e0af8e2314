/*
 * Tests how groups are divided into shown and hidden columns, on the state of a real board view
 * over a core in memory. Groups are hidden and shown through `showGroup`, and `settled` lets the
 * core's reports arrive before the names are compared.
 */
import { expect, test } from 'vitest';
import { send } from '~/bridge/dispatch.ts';
import { settled } from '~/workspace/testing/workspace_in_memory.ts';
import { FieldType } from '~proto/field_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import { DatabaseInMemory } from '../../testing/database_in_memory.ts';
import { type BoardColumn, boardColumns } from './board_columns.ts';
import { showGroup } from './show_group.ts';

/**
 * Names are enough to compare, as they show both which columns there are and their order.
 */
const names = (columns: readonly BoardColumn[]) => columns.map(({ name }) => name);
const shown = (board: DatabaseController) => names(boardColumns(board.state).shown);
const hidden = (board: DatabaseController) => names(boardColumns(board.state).hidden);

test('a column that is hidden comes back to its place, that of the rows without a value, too', async () => {
  const board = await (await DatabaseInMemory.start()).addView(ViewLayoutPB.Board);
  const all = ['Ungrouped', 'To do', 'In progress', 'Done'];
  expect(shown(board)).toEqual(all);
  // Taken before anything is hidden and used again to show the same two groups.
  const [ungrouped, toDo] = board.state.groups;
  // The two are hidden in different ways: `boardColumns` reads the layout setting for the
  // ungrouped column and the group's own `isVisible` for To do.
  await showGroup(board, ungrouped!, false);
  await showGroup(board, toDo!, false);
  await settled();
  expect([shown(board), hidden(board)]).toEqual([all.slice(2), all.slice(0, 2)]);
  await showGroup(board, ungrouped!, true);
  await showGroup(board, toDo!, true);
  await settled();
  expect([shown(board), hidden(board)]).toEqual([all, []]);
});

test('a board of ticks has two columns, hidden or not', async () => {
  const database = await DatabaseInMemory.start();
  const { grid } = database;
  // Status is the second field, after Name.
  const status = grid.state.fields[1]!.field.id;
  await send('CreateField', { viewId: grid.viewId, fieldType: FieldType.Checkbox });
  await send('DeleteField', { viewId: grid.viewId, fieldId: status });
  const board = await database.addView(ViewLayoutPB.Board);
  // The default group is left out for a checkbox, so there is no Ungrouped here.
  expect(shown(board)).toEqual(['Yes', 'No']);
  // The first group is that of the ticked rows, so Yes is the one to move over.
  await showGroup(board, board.state.groups[0]!, false);
  await settled();
  expect([shown(board), hidden(board)]).toEqual([['No'], ['Yes']]);
});
