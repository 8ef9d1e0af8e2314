import { expect, it } from 'vitest';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { TestCore } from '../testing/test_core.ts';
import { readDate } from './read_date.ts';

// A Wednesday.
const now = new Date(2027, 4, 5, 9, 30, 15);

it.each([
  ['today', '2027-05-05T09:30:15'],
  ['Tomorrow', '2027-05-06T09:30:15'],
  ['yesterday 3pm', '2027-05-04T15:00:00'],
  ['friday', '2027-05-07T09:30:15'],
  ['next friday', '2027-05-14T09:30:15'],
  ['last monday', '2027-05-03T09:30:15'],
  ['in 3 days', '2027-05-08T09:30:15'],
  ['2 weeks ago', '2027-04-21T09:30:15'],
  ['5 May 2028', '2028-05-05T09:30:15'],
  ['2027-01-02', '2027-01-02T09:30:15'],
  ['2027-01-02 15:00', '2027-01-02T15:00:00'],
])('reads "%s"', (text, date) => {
  expect(readDate(text, now)).toBe(date);
});

it('says when there is no date', async () => {
  const core = await TestCore.start();
  for (const query of ['', 'remember the milk', 'in 999999999999 days', 'may '.repeat(2_500_000)]) {
    expect(await core.codeOf(core.send('QueryDate', { query }))).toBe(ErrorCode.InvalidDateTimeFormat);
  }
});
