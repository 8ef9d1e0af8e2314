import { beforeEach, expect, test } from 'vitest';
import { momentOfDay, secondsOf } from '~/base/calendar_day.ts';
import { send } from '~/bridge/dispatch.ts';
import { settled } from '~/workspace/testing/workspace_in_memory.ts';
import type { DateChangesetPB } from '~proto/cell_pb.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { chosenDate } from '../../../cells/date/change_cell_date.ts';
import { cellValue, ifRead, readCellData } from '../../../core/cells/cell_data.ts';
import type { DatabaseController } from '../../../core/database_controller.ts';
import { answerOf, DatabaseInMemory } from '../../../testing/database_in_memory.ts';
import { moveEvent } from './move_event.ts';

let database: DatabaseInMemory;
let calendar: DatabaseController;
let cellId: { viewId: string; rowId: string; fieldId: string };
beforeEach(async () => {
  database = await DatabaseInMemory.start();
  calendar = await database.addView(ViewLayoutPB.Calendar);
  const { field } = calendar.state.fields.find(({ field }) => field.fieldType === FieldType.DateTime)!;
  cellId = { viewId: calendar.viewId, rowId: calendar.state.rows[0]!.rowId, fieldId: field.id };
});

type Change = Partial<Pick<DateChangesetPB, 'date' | 'endDate' | 'includeTime' | 'isRange'>>;
const setDate = async (change: Change) => {
  answerOf(await send('UpdateDateCell', { cellId, ...change }));
  await settled();
};
const stored = async () => {
  const { start, end } = chosenDate(
    ifRead(cellValue(readCellData(answerOf(await send('GetCell', cellId))), [FieldType.DateTime])),
  );
  return [start, end];
};
const shown = () => calendar.state.events.get(cellId.rowId)?.date;
const at = (month: number, day: number, hours = 0, minutes = 0, seconds = 0) =>
  new Date(2026, month - 1, day, hours, minutes, seconds);

test('an event keeps its time on another day, and shows there at once', async () => {
  await setDate({ date: secondsOf(at(10, 16, 10, 30, 15)), includeTime: true });
  const moving = moveEvent(calendar, cellId.rowId, at(11, 2));
  expect(shown()).toEqual(at(11, 2, 10, 30, 15));
  await moving;
  await settled();
  expect([shown(), await stored()]).toEqual([at(11, 2, 10, 30, 15), [at(11, 2, 10, 30, 15), undefined]]);
});

test('a mere day stays one wherever it is read, and a range moves as a whole', async () => {
  const range = { date: secondsOf(momentOfDay(at(10, 16))), endDate: secondsOf(momentOfDay(at(10, 18))) };
  await setDate({ ...range, isRange: true });
  await moveEvent(calendar, cellId.rowId, at(10, 30));
  expect(await stored()).toEqual([momentOfDay(at(10, 30)), momentOfDay(at(11, 1))]);
});

test('an event stays where it was when the core refuses, and nothing is sent for its own day', async () => {
  const date = at(10, 16, 10);
  await setDate({ date: secondsOf(date), includeTime: true });
  database.core.refuse('MoveCalendarEvent', ErrorCode.Internal);
  await moveEvent(calendar, cellId.rowId, at(10, 20));
  await settled();
  expect(shown()).toEqual(date);
  await moveEvent(calendar, cellId.rowId, at(10, 16));
  expect(database.core.requestsOf('MoveCalendarEvent')).toHaveLength(1);
});
