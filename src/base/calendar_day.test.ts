import { afterEach, expect, test } from 'vitest';
import { addDays, atTime, momentOfDay, movedAlong } from './calendar_day.ts';

const home = process.env.TZ;
afterEach(() => {
  if (home === undefined) delete process.env.TZ;
  else process.env.TZ = home;
});
const shownIn = (zone: string, moment: Date) => {
  process.env.TZ = zone;
  return moment.toLocaleDateString('sv');
};

// In January the south has summer time, in July the north.
const zones = [
  'Pacific/Honolulu',
  'America/Los_Angeles',
  'America/New_York',
  'UTC',
  'Europe/Berlin',
  'Asia/Kolkata',
  'Asia/Tokyo',
  'Pacific/Auckland',
];
test.each(zones)('a day chosen in %s is the same day everywhere', (zone) => {
  for (const day of ['2026-01-15', '2026-07-15', '1955-05-14']) {
    process.env.TZ = zone;
    const chosen = momentOfDay(new Date(`${day}T23:59`));
    expect(zones.map((reader) => shownIn(reader, chosen))).toEqual(zones.map(() => day));
  }
});

test.each(['Pacific/Pago_Pago', 'Pacific/Chatham', 'Pacific/Kiritimati'])(
  'a day stays a day in %s',
  (zone) => {
    process.env.TZ = zone;
    expect(shownIn(zone, momentOfDay(new Date('2026-01-15T00:00')))).toBe('2026-01-15');
  },
);

test('a day is a day of the calendar, also where the clocks change', () => {
  process.env.TZ = 'Europe/Berlin';
  const evening = atTime(new Date('2026-03-28T00:00'), 21, 30);
  expect(addDays(evening, 1)).toEqual(new Date('2026-03-29T21:30+02:00'));
  expect(addDays(evening, -1)).toEqual(new Date('2026-03-27T21:30+01:00'));
  const [before, after] = [new Date('2026-03-28T12:00'), new Date('2026-03-30T12:00')];
  expect(movedAlong(evening, before, after)).toEqual(new Date('2026-03-30T21:30+02:00'));
});
