/*
 * Runs the appearance settings against a core held in memory, so each change is checked both in
 * the shown state and in what the core stored. Every test starts with a fresh core, and building
 * the settings anew from that core stands for the next start of the app. Some answers arrive after
 * the method that asked for them has returned, so those checks poll.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import type { Success } from '~/base/result.ts';
import { type CoreResult, send } from '~/bridge/dispatch.ts';
import { currentMessage } from '~/ui_kit/message_bar/messages.ts';
import { defaultTheme } from '~/ui_kit/theme/built_in_themes.ts';
import { currentLocale, supportedLocales } from '~/ui_kit/translations/index.ts';
import { CoreInMemory } from '~/user/testing/core_in_memory.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { ThemeModePB, UserTimeFormatPB } from '~proto/settings_pb.ts';
import { AppearanceSettings } from './appearance_settings.ts';
import { deviceLocale } from './device_locale.ts';
import { languageFromLocale } from './language_names.ts';

let core: CoreInMemory;
beforeEach(async () => {
  core = await CoreInMemory.start();
});

afterEach(() => vi.unstubAllGlobals());

/**
 * The cast checks nothing, so this suits only requests that the test expects to succeed.
 */
const answerOf = <Value>(result: CoreResult<Value>) => (result as Success<Value>).value;
const read = async () => answerOf(await send('GetAppearanceSetting'));
const dateTime = async () => answerOf(await send('GetDateTimeSettings'));
const open = async () => new AppearanceSettings(await read(), await dateTime(), defaultTheme);

test('the first start takes the language of the device, once', async () => {
  // Must come before the stored locale is applied, since deviceLocale reads navigator.languages at
  // the moment it is called.
  vi.stubGlobal('navigator', { languages: ['de'] });
  await (await open()).applyStoredLocale();
  // The bare "de" finds the supported "de-DE", which is split at the hyphen into language and
  // country. The cleared flag travels in the same request.
  expect(await read()).toMatchObject({
    resetToDefault: false,
    locale: { languageCode: 'de', countryCode: 'DE' },
  });
  vi.stubGlobal('navigator', { languages: ['fr'] });
  // Counted before the second start: an equal count afterwards shows that starting with a cleared
  // flag sends nothing, even on a French device.
  const saved = core.requestsOf('SetAppearanceSetting').length;
  const next = await open();
  await next.applyStoredLocale();
  expect(next.state.locale).toBe('de-DE');
  expect(core.requestsOf('SetAppearanceSetting')).toHaveLength(saved);
});

test('the clock is that of the language', async () => {
  const settings = await open();
  await settings.updateLocale('de-DE');
  // updateLocale returns without waiting for the save, and the time format is asked for only after
  // that save has succeeded.
  await expect.poll(() => settings.state.timeFormat).toBe(UserTimeFormatPB.TwentyFourHour);
  await settings.updateLocale('en-US');
  await expect.poll(() => settings.state.timeFormat).toBe(UserTimeFormatPB.TwelveHour);
});

test('a change shows at once, and the next start has it together with all other settings', async () => {
  await send('SetAppearanceSetting', { font: 'Poppins', settingKeyValue: { kept: 'yes' }, menuOffset: 3 });
  const settings = await open();
  const changes = [
    () => settings.setThemeMode('dark'),
    () => settings.setFontFamily('Roboto'),
    () => settings.setLayoutDirection('rtlLayout'),
    () => settings.updateLocale('fr-CA'),
  ];
  for (const change of changes) {
    // Two of these changes return nothing to wait for. Reading back still works because requests
    // reach the core in order, so the read comes after the save.
    await change();
    expect((await open()).state).toEqual(settings.state);
  }
  expect(settings.state).toMatchObject({ themeMode: 'dark', font: 'Roboto', locale: 'fr-CA' });
  expect(await read()).toMatchObject({
    themeMode: ThemeModePB.Dark,
    locale: { languageCode: 'fr', countryCode: 'CA' },
    settingKeyValue: { kept: 'yes' },
    menuOffset: 3,
  });
});

test('what the core refuses is told and goes back to what it has', async () => {
  const settings = await open();
  settings.setThemeMode('dark');
  await settings.updateLocale('fr-CA');
  // Without this wait the formats could arrive after the state below is taken, and the later
  // comparison would be with a state that is out of date.
  await expect.poll(() => settings.state.timeFormat).toBe(UserTimeFormatPB.TwentyFourHour);
  const { state } = settings;
  core.refuse('SetAppearanceSetting', ErrorCode.Internal);
  settings.setThemeMode('light');
  settings.setFontFamily('Lora');
  expect(settings.state).toMatchObject({ themeMode: 'light', font: 'Lora' });
  // It takes a while to come, and the others may have gone back by then.
  await settings.updateLocale('sv-SE');
  expect(settings.state.locale).toBe('sv-SE');
  await expect.poll(() => settings.state).toEqual(state);
  // Going back also loads the texts of the kept locale again, as the refused one was already being
  // spoken.
  expect(currentLocale()).toBe('fr-CA');
  expect(currentMessage()?.text).toBe('No SetAppearanceSetting.');
  // Nothing of it goes along with the next change.
  core.allow('SetAppearanceSetting');
  settings.setLayoutDirection('rtlLayout');
  expect((await open()).state).toEqual({ ...state, layoutDirection: 'rtlLayout' });
});

test('a language brings the direction in which it is written, which can be changed afterwards', async () => {
  vi.stubGlobal('navigator', { languages: ['ar-EG'] });
  const settings = await open();
  await settings.applyStoredLocale();
  // No Egyptian form is supported, so the first Arabic one is taken, and its direction comes with
  // it.
  expect(settings.state).toMatchObject({ locale: 'ar-SA', layoutDirection: 'rtlLayout' });
  settings.setLayoutDirection('ltrLayout');
  const next = await open();
  await next.applyStoredLocale();
  // The flag is cleared by now, so this start only loads the texts and leaves the chosen direction
  // alone.
  expect(next.state.layoutDirection).toBe('ltrLayout');
  await next.updateLocale('fa');
  expect(next.state.layoutDirection).toBe('rtlLayout');
  await next.updateLocale('de-DE');
  expect(next.state.layoutDirection).toBe('ltrLayout');
});

test('a language that the app does not speak becomes English', async () => {
  const settings = await open();
  await settings.updateLocale('ur');
  expect(currentLocale()).toBe('ur');
  await settings.updateLocale('en-GB');
  // Only an exact match counts here, so "en-GB" falls to "en", which has no hyphen and therefore
  // stores an empty country.
  expect([settings.state.locale, currentLocale()]).toEqual(['en', 'en']);
  expect((await read()).locale).toMatchObject({ languageCode: 'en', countryCode: '' });
});

describe('languages', () => {
  test.each([
    [['de'], 'de-DE'],
    [['de-AT', 'en'], 'de-DE'],
    [['fr-CA'], 'fr-CA'],
    [['zh-HK'], 'zh-TW'],
    [['zh'], 'zh-CN'],
    [['hi-IN'], 'hin'],
    [['nl', 'pl'], 'pl-PL'],
    [['en-GB', 'de'], 'en'],
    [['nl'], 'en'],
    [['C', 'de'], 'de-DE'],
    [[], 'en'],
  ])('a device that speaks %j gets %s', (wanted, locale) => {
    expect(deviceLocale(wanted)).toBe(locale);
  });

  test('each that can be chosen has a name of its own', () => {
    const names = supportedLocales.map(languageFromLocale);
    expect(new Set(names).size).toBe(supportedLocales.length);
    // A bare code such as "zh" is what a locale without a name of its own gives, so none may be
    // among the names.
    expect(names.filter((name) => /^[a-z]{2,3}$/.test(name))).toEqual([]);
    expect(languageFromLocale('zh-HK')).toBe('zh');
  });
});
