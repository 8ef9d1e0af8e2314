/*
 * Checks how a reminder's time and flags follow its date. The moment of change is passed in, while
 * the zone comes from the process, so one test switches it between making a reminder and putting
 * it in step.
 */
import { afterEach, expect, test } from 'vitest';
import { momentOfDay } from '~/base/calendar_day.ts';
import { inStepWith, makeCellReminder, optionOf, timeOfReminder } from './reminder.ts';

const home = process.env.TZ;
afterEach(() => {
  // Assigning undefined here would store the text "undefined", so a variable that was unset has to
  // be deleted.
  if (home === undefined) delete process.env.TZ;
  else process.env.TZ = home;
});

const cell = { viewId: 'view', rowId: 'row', fieldId: 'field', databaseId: 'database' };
const day = (text: string) => ({ moment: momentOfDay(new Date(`${text}T12:00`)), includeTime: false });
const early = new Date('2026-01-01T12:00');

test('nine in the morning is nine where the reader is, and what has rung rings no more', () => {
  process.env.TZ = 'Asia/Tokyo';
  const date = day('2026-09-18');
  const made = makeCellReminder(cell, date, 'onDayOfEvent', early);
  process.env.TZ = 'America/New_York';
  const abroad = inStepWith(date, made, early);
  expect(timeOfReminder(abroad)).toEqual(new Date('2026-09-18T09:00-04:00'));
  expect(inStepWith(date, abroad, early)).toBe(abroad);
  // In New York the time would come out differently, but an unchanged date with isAck set returns
  // before any time is worked out.
  const rung = { ...made, isAck: true };
  expect(inStepWith(date, rung, early)).toBe(rung);
});

test('a reminder that is put into the past is over, unless nobody knows when that was', () => {
  const made = makeCellReminder(cell, day('2026-09-18'), 'onDayOfEvent', early);
  const late = new Date('2026-10-01T12:00');
  const earlier = day('2026-09-11');
  expect(inStepWith(earlier, made, late).isAck).toBe(true);
  // Without a moment of change nothing counts as over, so the reminder for 11 September still
  // comes.
  expect(inStepWith(earlier, made, undefined).isAck).toBe(false);
  // It comes anew, and so it is to be read anew.
  const read = { ...made, isAck: true, isRead: true };
  expect(inStepWith(day('2026-11-01'), read, late)).toMatchObject({ isAck: false, isRead: false });
});

test('a reminder that says nothing of its option is recognised by its time', () => {
  const date = day('2026-09-18');
  const { meta, ...made } = makeCellReminder(cell, date, 'twoDaysBefore', early);
  // Only the option goes: the date stays in meta, and the time is measured against it.
  const { option: _, ...others } = meta;
  expect(optionOf({ ...made, meta: others })).toBe('twoDaysBefore');
});
