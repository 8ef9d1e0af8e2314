import { expect, test } from 'vitest';
import { addDays, atTime, momentOfDay, secondsOf } from '~/base/calendar_day.ts';
import { send } from '~/bridge/dispatch.ts';
import { settled } from '~/workspace/testing/workspace_in_memory.ts';
import { FieldType } from '~proto/field_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { answerOf, DatabaseInMemory } from '../../testing/database_in_memory.ts';
import { daysOfEvents } from './days_of_events.ts';
import { dayAddress, readDay } from './open_day.ts';

test('events stand on their days by time; those without a date wait, also on 1 January 1970', async () => {
  const calendar = await (await DatabaseInMemory.start()).addView(ViewLayoutPB.Calendar);
  const { viewId } = calendar;
  const [a, b, c] = calendar.state.rows.map(({ rowId }) => rowId) as [string, string, string];
  const days = () => daysOfEvents(calendar.state.events);
  const on = (day: Date) =>
    days()
      .on(day)
      .map(({ rowId }) => rowId);
  const firstDay = new Date(1970, 0, 1, 12);
  expect([days().withoutDate.length, on(firstDay)]).toEqual([3, []]);

  const dateField = calendar.state.fields.find(({ field }) => field.fieldType === FieldType.DateTime)!;
  const date = async (rowId: string, moment: Date) => {
    const cellId = { viewId, rowId, fieldId: dateField.field.id };
    answerOf(await send('UpdateDateCell', { cellId, date: secondsOf(moment), includeTime: true }));
    await settled();
  };
  await date(a, firstDay);
  await date(b, new Date(1970, 0, 1, 9));
  await date(c, new Date(1969, 5, 1));
  expect([on(firstDay), days().first?.getFullYear(), days().withoutDate]).toEqual([[b, a], 1969, []]);
  await date(a, addDays(firstDay, 1));
  expect([on(firstDay), on(addDays(firstDay, 1))]).toEqual([[b], [a]]);
  await send('DeleteRow', { viewId, rowId: b });
  await settled();
  expect(on(firstDay)).toEqual([]);
});

test('what has no time comes first, also before an appointment in the middle of the night', async () => {
  const calendar = await (await DatabaseInMemory.start()).addView(ViewLayoutPB.Calendar);
  const { viewId } = calendar;
  const [a, b, c] = calendar.state.rows.map(({ rowId }) => rowId) as [string, string, string];
  const { id: fieldId } = calendar.state.fields.find(
    ({ field }) => field.fieldType === FieldType.DateTime,
  )!.field;
  for (const day of [new Date(2027, 0, 2), new Date(1969, 0, 2)]) {
    for (const [rowId, moment, includeTime] of [
      [a, atTime(day, 23), true],
      [b, momentOfDay(day), false],
      [c, atTime(day, 0, 30), true],
    ] as const) {
      const cellId = { viewId, rowId, fieldId };
      answerOf(await send('UpdateDateCell', { cellId, date: secondsOf(moment), includeTime }));
    }
    await settled();
    const events = daysOfEvents(calendar.state.events).on(day);
    expect(events.map(({ rowId }) => rowId)).toEqual([b, c, a]);
  }
});

test.each([new Date(2026, 9, 16), new Date(1970, 0, 1), new Date(9999, 11, 31)])(
  'the address of %s leads there',
  (day) => {
    const address = new URLSearchParams(dayAddress('view', day).split('?')[1]);
    expect(readDay(address.get('date'))).toEqual(day);
  },
);

test.each([null, '', '2026-02-30', '2026-13-01', '16.10.2026'])('%s is no day', (text) => {
  expect(readDay(text)).toBeUndefined();
});
