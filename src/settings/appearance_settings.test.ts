import { create } from '@bufbuild/protobuf';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { successOrUndefined } from '~/base/result.ts';
import { send } from '~/bridge/dispatch.ts';
import { defaultTheme } from '~/ui_kit/theme/built_in_themes.ts';
import { currentLocale, supportedLocales } from '~/ui_kit/translations/index.ts';
import { CoreInMemory } from '~/user/testing/core_in_memory.ts';
import {
  type AppearanceSettingsPB,
  AppearanceSettingsPBSchema,
  type DateTimeSettingsPB,
  ThemeModePB,
} from '~proto/settings_pb.ts';
import { AppearanceSettingsBloc } from './appearance_settings_bloc.ts';
import { deviceLocale } from './device_locale.ts';
import { languageFromLocale } from './language_names.ts';

let core: CoreInMemory;
beforeEach(async () => {
  core = await CoreInMemory.start();
});

afterEach(() => vi.unstubAllGlobals());

const read = async () => successOrUndefined(await send('GetAppearanceSetting')) as AppearanceSettingsPB;
const dateTime = async () => successOrUndefined(await send('GetDateTimeSettings')) as DateTimeSettingsPB;
const open = async () => new AppearanceSettingsBloc(await read(), await dateTime(), defaultTheme);

test('the first start takes the language of the device, once', async () => {
  vi.stubGlobal('navigator', { languages: ['de'] });
  await (await open()).applyStoredLocale();
  expect(await read()).toMatchObject({
    resetToDefault: false,
    locale: { languageCode: 'de', countryCode: 'DE' },
  });
  vi.stubGlobal('navigator', { languages: ['fr'] });
  const saved = core.requestsOf('SetAppearanceSetting').length;
  const next = await open();
  await next.applyStoredLocale();
  expect(next.state.locale).toBe('de-DE');
  expect(core.requestsOf('SetAppearanceSetting')).toHaveLength(saved);
});

test('a change shows at once, and the next start has it together with all other settings', async () => {
  await send('SetAppearanceSetting', { font: 'Poppins', settingKeyValue: { kept: 'yes' }, menuOffset: 3 });
  const bloc = await open();
  bloc.setThemeMode('dark');
  bloc.setFontFamily('Roboto');
  bloc.setLayoutDirection('rtlLayout');
  await bloc.updateLocale('fr-CA');
  expect(bloc.state).toMatchObject({ themeMode: 'dark', font: 'Roboto', locale: 'fr-CA' });
  expect(await read()).toMatchObject({
    themeMode: ThemeModePB.Dark,
    locale: { languageCode: 'fr', countryCode: 'CA' },
    settingKeyValue: { kept: 'yes' },
    menuOffset: 3,
  });
  expect((await open()).state).toEqual(bloc.state);
});

test('a language that the app does not speak becomes English', async () => {
  const bloc = await open();
  await bloc.updateLocale('ur');
  expect(currentLocale()).toBe('ur');
  await bloc.updateLocale('en-GB');
  expect([bloc.state.locale, currentLocale()]).toEqual(['en', 'en']);
  expect((await read()).locale).toMatchObject({ languageCode: 'en', countryCode: '' });
});

test.each([
  ['4294967295', 0xffffffff],
  ['0xffff0000', 0xffff0000],
  ['', undefined],
  ['red', undefined],
])('the stored colour "%s" is %s', async (cursorColor, color) => {
  const settings = create(AppearanceSettingsPBSchema, { documentSetting: { cursorColor } });
  const bloc = new AppearanceSettingsBloc(settings, await dateTime(), defaultTheme);
  expect(bloc.state.documentCursorColor).toBe(color);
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
    [[], 'en'],
  ])('a device that speaks %j gets %s', (wanted, locale) => {
    expect(deviceLocale(wanted)).toBe(locale);
  });

  test('each that can be chosen has a name of its own', () => {
    const names = supportedLocales.map(languageFromLocale);
    expect(new Set(names).size).toBe(supportedLocales.length);
    expect(names.filter((name) => /^[a-z]{2,3}$/.test(name))).toEqual([]);
    expect(languageFromLocale('zh-HK')).toBe('zh');
  });
});
