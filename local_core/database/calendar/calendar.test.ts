/*
 * Tests calendar events, date cells and calendar settings by sending requests to the core and
 * reading back what it stores, shows and posts. Every test starts with a newly opened table, to
 * which a calendar view is added beside the grid. Dates travel as whole seconds in bigints, and
 * most are built from local time, so that expected texts don't depend on the zone of the machine.
 */
import { fromBinary } from '@bufbuild/protobuf';
import { beforeEach, expect, it } from 'vitest';
import { momentOfDay, secondsOf } from '~/base/calendar_day.ts';
import { DateCellDataPBSchema, type DateChangesetPB } from '~proto/cell_pb.ts';
import { CalendarLayoutPB, DatabaseLayoutPB } from '~proto/database_pb.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { TestTable } from '../testing/test_table.ts';

let table: TestTable;
const viewId = 'calendar';
const layout = DatabaseLayoutPB.Calendar;

/** The seconds of a moment in local time. */
const at = (day: number, hour = 0, minute = 0) =>
  BigInt(new Date(2027, 4, day, hour, minute).getTime() / 1000);

/**
 * A function, not a constant, because the table and its ids exist only once the setup has run.
 */
const cellId = (row = 'A') => ({ viewId, fieldId: table.id('Date'), rowId: table.id(row) });

beforeEach(async () => {
  table = await TestTable.open();
  await table.addView(viewId, ViewLayoutPB.Calendar);
});

it('has an event for every row, dated or not', async () => {
  await table.core.send('UpdateDateCell', { cellId: cellId('B'), date: at(4) });
  const { items } = await table.core.send('GetAllCalendarEvents', { viewId });
  // Rows without a date come too, with the timestamp 0 and not scheduled, and the events keep the
  // order of the rows.
  expect(items.map(({ title, timestamp, isScheduled }) => [title, timestamp, isScheduled])).toEqual([
    ['A', 0n, false],
    ['B', at(4), true],
    ['C', 0n, false],
  ]);
  expect(items.every(({ dateFieldId }) => dateFieldId === table.id('Date'))).toBe(true);
  // An event asked for alone must equal its entry in the list, and its row meta must equal what
  // the row request gives.
  const one = await table.core.send('GetCalendarEvent', { viewId, rowId: table.id('B') });
  expect(one).toEqual(items[1]);
  expect(one.rowMeta).toEqual(await table.core.send('GetRowMeta', { viewId, rowId: table.id('B') }));
});

it('moves an event with its end', async () => {
  // Only the new start is sent below. It lies six days later at the same hour, so the end goes
  // from May 6 to May 12 and stays at 5 PM.
  const range = { cellId: cellId(), date: at(4, 9), endDate: at(6, 17), isRange: true, includeTime: true };
  await table.core.send('UpdateDateCell', range);
  // The grid hears of the change as well, since both views show the same row.
  expect(await table.told('MoveCalendarEvent', { cellPath: cellId(), timestamp: at(10, 9) })).toEqual([
    'ViewRows @grid ~A(Date)',
    'ViewRows @calendar ~A(Date)',
    'Cell @A:Date',
  ]);
  expect(await table.shown('A', 'Date')).toBe('May 10, 2027 09:00 AM → May 12, 2027 05:00 PM');
});

it('keeps a range of days as long as it is, also over a change of the clocks', async () => {
  const home = process.env.TZ;
  // Half past ten in Greenwich, which stands for a day, is half an hour before midnight there in summer.
  process.env.TZ = 'Pacific/Auckland';
  try {
    // Months count from 1 here, unlike in Date, hence the subtraction.
    const day = (month: number, day: number) => secondsOf(momentOfDay(new Date(2027, month - 1, day)));
    // Eight days across the start of summer time in late September. An end that slipped by one
    // hour could land on the next day, since a day's moment is so close to midnight.
    const range = { cellId: cellId(), date: day(9, 20), endDate: day(9, 28), isRange: true };
    await table.core.send('UpdateDateCell', range);
    // Each move starts from where the last one left the event: first wholly into summer time, then
    // across its end in April, then back to the first days. The length must be eight days each
    // time.
    for (const [start, end] of [
      [day(10, 4), day(10, 12)],
      [day(3, 30), day(4, 7)],
      [day(9, 20), day(9, 28)],
    ] as const) {
      await table.core.send('MoveCalendarEvent', { cellPath: cellId(), timestamp: start });
      const { data } = await table.core.send('GetCell', cellId());
      expect(fromBinary(DateCellDataPBSchema, data)).toMatchObject({ timestamp: start, endTimestamp: end });
    }
  } finally {
    // Assigning undefined to a variable of the environment would store the text "undefined", so
    // one that wasn't set has to be deleted.
    if (home === undefined) delete process.env.TZ;
    else process.env.TZ = home;
  }
});

it('moves events of every age, but none out of time', async () => {
  // The year is set afterwards because the Date constructor reads years from 0 to 99 as 1900 to
  // 1999.
  const inYear = (year: number, day: number) => BigInt(new Date(2000, 2, day).setFullYear(year) / 1000);
  const range = { cellId: cellId(), date: inYear(50, 4), endDate: inYear(50, 6), isRange: true };
  await table.core.send('UpdateDateCell', range);
  await table.core.send('MoveCalendarEvent', { cellPath: cellId(), timestamp: inYear(50, 10) });
  expect(await table.shown('A', 'Date')).toBe('Mar 10, 50 → Mar 12, 50');

  // The event now lasts from the year 50 to 5000. Moving its start to 9000 would put the end near
  // the year 13950, which is refused.
  await table.core.send('UpdateDateCell', { cellId: cellId(), endDate: inYear(5000, 1) });
  const tooFar = table.core.send('MoveCalendarEvent', { cellPath: cellId(), timestamp: inYear(9000, 1) });
  expect(await table.core.codeOf(tooFar)).toBe(ErrorCode.InvalidParams);
});

/**
 * What one update may set, all of it optional. The cell's id is added when it is sent.
 */
type Change = Partial<Omit<DateChangesetPB, 'cellId' | '$typeName' | '$unknown'>>;

// Each case has a name, the updates to send and the text the cell shows at the end. A range
// without an end shows its start twice, and the flag to clear wins over a date in the same update.
it.each<[string, Change[], string]>([
  ['a day', [{ date: at(4, 10) }], 'May 4, 2027'],
  [
    'the time of the day when there is no text',
    [{ date: at(4, 10), includeTime: true, time: '' }],
    'May 4, 2027 10:00 AM',
  ],
  [
    'a time in the other way of writing',
    [{ date: at(4), includeTime: true, time: '15:05' }],
    'May 4, 2027 03:05 PM',
  ],
  ['a new time alone', [{ date: at(4), includeTime: true }, { time: '12:30 am' }], 'May 4, 2027 12:30 AM'],
  ['no time without a day', [{ includeTime: true, time: '10:00' }], ''],
  [
    'the moment when its time is shown later',
    [{ date: at(4, 10) }, { includeTime: true }],
    'May 4, 2027 10:00 AM',
  ],
  ['a range that waits for its end', [{ date: at(4) }, { isRange: true }], 'May 4, 2027 → May 4, 2027'],
  ['a range', [{ date: at(4), endDate: at(6), isRange: true }], 'May 4, 2027 → May 6, 2027'],
  ['a range no more', [{ date: at(4), endDate: at(6), isRange: true }, { isRange: false }], 'May 4, 2027'],
  [
    'nothing',
    [
      { date: at(4), reminderId: 'r' },
      { clearFlag: true, date: at(5) },
    ],
    '',
  ],
])('keeps in a date cell %s', async (_, changes, shown) => {
  // Sent one after another, as later updates build on what earlier ones left in the cell.
  for (const change of changes) await table.core.send('UpdateDateCell', { cellId: cellId(), ...change });
  expect(await table.shown('A', 'Date')).toBe(shown);
});

it('keeps flags and reminder of a date until they are changed', async () => {
  // Applies one update and reads the stored cell back, so members that weren't sent show whether
  // they were kept.
  const change = async (members: Change) => {
    await table.core.send('UpdateDateCell', { cellId: cellId(), ...members });
    const { data } = await table.core.send('GetCell', cellId());
    const { timestamp, endTimestamp, includeTime, reminderId } = fromBinary(DateCellDataPBSchema, data);
    return [timestamp, endTimestamp, includeTime, reminderId];
  };
  expect(await change({ date: at(4), includeTime: true, reminderId: 'r' })).toEqual([at(4), 0n, true, 'r']);
  expect(await change({ date: at(5) })).toEqual([at(5), 0n, true, 'r']);
  // An empty text removes the reminder, whereas leaving the member out keeps it.
  expect(await change({ reminderId: '' })).toEqual([at(5), 0n, true, '']);
  expect(await change({ reminderId: 'r2' })).toEqual([at(5), 0n, true, 'r2']);
  // Clearing takes the date and the reminder but leaves the flag for showing the time.
  expect(await change({ clearFlag: true })).toEqual([0n, 0n, true, '']);
});

it('refuses dates and times that nobody can read', async () => {
  const codeOf = (members: Change) =>
    table.core.codeOf(table.core.send('UpdateDateCell', { cellId: cellId(), ...members }));
  expect(await codeOf({ date: at(4), includeTime: true, time: '25:00' })).toBe(
    ErrorCode.InvalidDateTimeFormat,
  );
  // January 275760 still fits a JavaScript Date, whose range ends in September of that year, and
  // is refused all the same. The next value fits 64 bits but lies far beyond any Date.
  expect(await codeOf({ date: BigInt(Date.UTC(275760, 0) / 1000) })).toBe(ErrorCode.InvalidParams);
  expect(await codeOf({ date: 2n ** 62n })).toBe(ErrorCode.InvalidParams);
  // None of the refused updates may leave anything in the cell.
  expect(await table.shown('A', 'Date')).toBe('');
});

it('changes how the calendar looks', async () => {
  // A second date field, so that the calendar has another one to change to.
  const fieldId = await table.addField('Due', FieldType.DateTime);
  const { calendar } = await table.core.send('GetLayoutSetting', { viewId, layout });
  expect(calendar).toMatchObject({
    fieldId: table.id('Date'),
    layoutTy: CalendarLayoutPB.MonthLayout,
    firstDayOfWeek: 0,
    showWeekends: true,
    showWeekNumbers: false,
  });
  const changed = { ...calendar!, fieldId, firstDayOfWeek: 1, showWeekends: false };
  expect(await table.told('SetLayoutSetting', { viewId, layoutType: layout, calendar: changed })).toEqual([
    'LayoutSettings @calendar Calendar Due',
  ]);
  expect((await table.core.send('GetLayoutSetting', { viewId, layout })).calendar).toEqual(changed);

  // Each call spoils one member of settings that were accepted above, so the code it gets can only
  // come from that member.
  const codeOf = (wrong: object) =>
    table.core.codeOf(table.core.send('SetLayoutSetting', { viewId, calendar: { ...changed, ...wrong } }));
  expect(await codeOf({ fieldId: table.id('Name') })).toBe(ErrorCode.UnexpectedCalendarFieldType);
  expect(await codeOf({ firstDayOfWeek: 9 })).toBe(ErrorCode.InvalidParams);
});
