/*
 * Checks that a 24-hour time is written with a colon and a leading zero even in Canadian French,
 * which by itself writes hours with an "h".
 */
import { expect, test } from 'vitest';
import { setLocale } from '~/ui_kit/translations/index.ts';
import { UserDateFormatPB, UserTimeFormatPB } from '~proto/settings_pb.ts';
import { formatDateWithTime } from './format_date.ts';

test('a date in a text writes its time as tables do, also where a language has another way', async () => {
  await setLocale('fr-CA');
  const formats = { dateFormat: UserDateFormatPB.ISO, timeFormat: UserTimeFormatPB.TwentyFourHour };
  // Month 0 is January. Only the end is matched.
  expect(formatDateWithTime(new Date(2027, 0, 8, 9, 5), true, formats)).toMatch(/ 09:05$/);
});
