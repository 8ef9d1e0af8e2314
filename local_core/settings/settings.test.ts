/*
 * Runs the settings' handlers through a test core, first on an empty store and then across a
 * reopening.
 */
import { expect, it } from 'vitest';
import { TextDirectionPB, ThemeModePB, UserDateFormatPB } from '~proto/settings_pb.ts';
import { TestCore } from '../testing/test_core.ts';

it('answers before anybody has signed in, and replaces the appearance whole', async () => {
  let core = await TestCore.start();
  expect(await core.send('GetAppearanceSetting')).toMatchObject({
    themeMode: ThemeModePB.System,
    font: 'Poppins',
    resetToDefault: true,
    textDirection: TextDirectionPB.FALLBACK,
  });
  expect(await core.send('GetNotificationSettings')).toMatchObject({ notificationsEnabled: true });
  const { dateFormat, timezoneId } = await core.send('GetDateTimeSettings');
  expect(dateFormat).toBe(UserDateFormatPB.Friendly);
  // Intl throws a RangeError for a time zone it doesn't know.
  expect(() => new Intl.DateTimeFormat('en', { timeZone: timezoneId })).not.toThrow();

  // Not awaited, so the second change is sent before the first is answered, and must still win.
  core.send('SetAppearanceSetting', { font: 'First', settingKeyValue: { a: '1' } });
  await core.send('SetAppearanceSetting', { font: 'Last', settingKeyValue: { b: '2' } });
  core = await core.reopen();
  const appearance = await core.send('GetAppearanceSetting');
  // Neither mode nor reset was sent, so both read as the message's defaults, not as System and
  // true from the first answer.
  expect(appearance).toMatchObject({ font: 'Last', themeMode: ThemeModePB.Light, resetToDefault: false });
  expect(appearance.settingKeyValue).toEqual({ b: '2' });
});
