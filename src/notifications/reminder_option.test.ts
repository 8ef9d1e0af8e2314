/*
 * Checks that a reminder option gives the right time for a date, that the option is found again
 * from that time, and that a custom reminder moves along with its date. The time zone is state of
 * the whole process: tests that need one set it before they make a date from text, and a hook puts
 * the old one back. Most tables therefore hold dates as text until the test runs.
 */
import { afterEach, describe, expect, test } from 'vitest';
import { momentOfDay } from '~/base/calendar_day.ts';
import {
  fittingReminderOption,
  getNotificationDateTime,
  inferReminderOption,
  moveCustomReminder,
  offeredReminderOptions,
  type RemindedDate,
  type ReminderOption,
} from './reminder_option.ts';

const home = process.env.TZ;
afterEach(() => {
  // Assigning undefined would store the text "undefined", so a zone that was not set has to be
  // deleted.
  if (home === undefined) delete process.env.TZ;
  else process.env.TZ = home;
});

const timed = (text: string): RemindedDate => ({ moment: new Date(text), includeTime: true });
/**
 * With `T00:00` the text is read as local time. A bare date is read as UTC, which in New York is
 * still the evening before.
 */
const day = (text: string): RemindedDate => ({
  moment: momentOfDay(new Date(`${text}T00:00`)),
  includeTime: false,
});
const dateOf = (text: string) => (text.includes('T') ? timed(text) : day(text));
/** In local time: "2026-03-12 13:30". */
const written = (moment: Date) => moment.toLocaleString('sv').slice(0, 16);

// On the last Sunday of March, Berlin's clocks go forward; New York's went on the 8th.
describe.each(['America/New_York', 'Europe/Berlin', 'Pacific/Auckland'])('in %s', (zone) => {
  // Options in minutes count from the date's time, so thirty minutes before 00:10 is 23:40 on the
  // previous day. Options in days ignore that time: two days before 23:30 on the 30th is 09:00 on
  // the 28th. Several rows cross a clock change, and must still come at nine.
  test.each<[ReminderOption, string, string]>([
    ['atTimeOfEvent', '2026-03-12T14:00', '2026-03-12 14:00'],
    ['fiveMinsBefore', '2026-03-12T14:00', '2026-03-12 13:55'],
    ['tenMinsBefore', '2026-03-12T14:00', '2026-03-12 13:50'],
    ['fifteenMinsBefore', '2026-03-12T14:00', '2026-03-12 13:45'],
    ['thirtyMinsBefore', '2026-03-12T00:10', '2026-03-11 23:40'],
    ['oneHourBefore', '2026-03-12T14:00', '2026-03-12 13:00'],
    ['twoHoursBefore', '2026-03-12T14:00', '2026-03-12 12:00'],
    ['oneDayBefore', '2026-03-09T08:00', '2026-03-08 09:00'],
    ['oneDayBefore', '2026-03-30T08:00', '2026-03-29 09:00'],
    ['twoDaysBefore', '2026-03-30T23:30', '2026-03-28 09:00'],
    ['oneWeekBefore', '2026-04-01T14:00', '2026-03-25 09:00'],
    ['onDayOfEvent', '2026-03-29', '2026-03-29 09:00'],
    ['oneDayBefore', '2026-03-30', '2026-03-29 09:00'],
    ['twoDaysBefore', '2026-03-10', '2026-03-08 09:00'],
    ['oneWeekBefore', '2026-04-05', '2026-03-29 09:00'],
  ])('%s of %s comes at %s, and is recognised', (option, date, comes) => {
    // Has to come before `dateOf`, which reads the text in the zone of that moment.
    process.env.TZ = zone;
    const reminded = dateOf(date);
    const reminder = getNotificationDateTime(option, reminded);
    expect(written(reminder)).toBe(comes);
    expect(inferReminderOption(reminded, reminder)).toBe(option);
  });
});

// Nine on the day itself is recognised even for a date with a time. 13:45 is 45 minutes before
// 14:30, which no option gives.
test.each<[string, RemindedDate, ReminderOption]>([
  ['2026-03-12T09:00', timed('2026-03-12T14:30'), 'onDayOfEvent'],
  ['2026-03-12T13:45', timed('2026-03-12T14:30'), 'custom'],
  ['2026-03-12T18:00', day('2026-03-12'), 'custom'],
])('a reminder at %s is recognised', (reminder, date, option) => {
  expect(inferReminderOption(date, new Date(reminder))).toBe(option);
});

// There the moment that stands for a day is half past nine.
test('a mere day has no time to count from', () => {
  process.env.TZ = 'Atlantic/Cape_Verde';
  // Thirty minutes before half past nine is nine o'clock too, and that option is tried earlier. It
  // would win if minutes counted for a date without a time.
  expect(inferReminderOption(day('2026-03-12'), new Date('2026-03-12T09:00'))).toBe('onDayOfEvent');
});

test('what is offered fits the date', () => {
  const days = ['oneDayBefore', 'twoDaysBefore', 'oneWeekBefore'];
  expect(offeredReminderOptions('none', false)).toEqual(['none', 'onDayOfEvent', ...days]);
  expect(offeredReminderOptions('custom', false)).toEqual(['none', 'onDayOfEvent', ...days, 'custom']);
  const withTime = offeredReminderOptions('oneDayBefore', true);
  // Of thirteen options two are left out: the morning of the day, and `custom`, which is offered
  // only while it is chosen.
  expect(withTime).toHaveLength(11);
  expect(withTime).not.toContain('onDayOfEvent');
});

test.each<[ReminderOption, boolean, ReminderOption]>([
  ['thirtyMinsBefore', false, 'onDayOfEvent'],
  ['onDayOfEvent', true, 'atTimeOfEvent'],
  ['oneDayBefore', true, 'oneDayBefore'],
  ['custom', false, 'custom'],
])('%s, when the date has a time: %s, becomes %s', (option, includeTime, fitting) => {
  expect(fittingReminderOption(option, includeTime)).toBe(fitting);
});

// The first row keeps its 45 minutes. The others lack a time on at least one side and move by
// whole days: 48 hours from 18:00 on the 27th would end at 19:00, as the clocks go forward on the
// 29th.
test.each([
  ['2026-03-28T13:15', '2026-03-28T14:00', '2026-03-30T16:30', '2026-03-30 15:45'],
  ['2026-03-27T18:00', '2026-03-28', '2026-03-30', '2026-03-29 18:00'],
  ['2026-03-27T18:00', '2026-03-28T14:00', '2026-03-30', '2026-03-29 18:00'],
])('a custom reminder at %s keeps its distance when %s becomes %s', (reminder, from, to, moved) => {
  process.env.TZ = 'Europe/Berlin';
  expect(written(moveCustomReminder(new Date(reminder), dateOf(from), dateOf(to)))).toBe(moved);
});

// The new day has only 23 hours there, so adding 24 hours would give 19:00.
test('a custom reminder stays on its hour where the clocks change at midnight', () => {
  process.env.TZ = 'America/Santiago';
  const moved = moveCustomReminder(new Date('2026-09-05T18:00'), day('2026-09-05'), day('2026-09-06'));
  expect(written(moved)).toBe('2026-09-06 18:00');
});
