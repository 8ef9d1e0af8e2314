import { fromBinary, type MessageInitShape } from '@bufbuild/protobuf';
import {
  AppearanceSettingsPBSchema,
  type DateTimeSettingsPBSchema,
  TextDirectionPB,
  ThemeModePB,
  UserDateFormatPB,
  UserTimeFormatPB,
} from '~proto/settings_pb.ts';
import { Encoded, encode } from '../engine/encoded.ts';
import type { Handlers } from '../engine/handlers.ts';
import { checkRecord } from '../engine/length_limits.ts';
import type { Store } from '../store/store.ts';

/** Settings belong to the device: they answer before anybody has signed in. */
export const settings: Handlers = {
  GetAppearanceSetting({ store }) {
    const record = readAppearance(store);
    return record ? new Encoded(record) : firstAppearance;
  },

  SetAppearanceSetting({ store }, appearance) {
    const record = checkRecord(encode(AppearanceSettingsPBSchema, appearance));
    store.run("INSERT OR REPLACE INTO settings (name, record) VALUES ('appearance', ?)", record);
  },

  GetDateTimeSettings: () => dateTimeSettings(),

  GetNotificationSettings: () => ({ notificationsEnabled: true }),
};

const readAppearance = (store: Store) =>
  store.value<Uint8Array>("SELECT record FROM settings WHERE name = 'appearance'");

/** The language of the app, such as "en-US"; undefined while it is the device's. */
export function appLanguage(store: Store): string | undefined {
  const record = readAppearance(store);
  const locale = record && fromBinary(AppearanceSettingsPBSchema, record).locale;
  const language = locale && [locale.languageCode, locale.countryCode].filter(Boolean).join('-');
  return language && /^[a-z]{2,3}(-[a-z]{2})?$/i.test(language) ? language : undefined;
}

const firstAppearance: MessageInitShape<typeof AppearanceSettingsPBSchema> = {
  themeMode: ThemeModePB.System,
  font: 'Poppins',
  // The app then takes the device's language.
  resetToDefault: true,
  textDirection: TextDirectionPB.FALLBACK,
};

/** How this device writes dates and times. The date format is one that nobody misreads. */
export function dateTimeSettings(): MessageInitShape<typeof DateTimeSettingsPBSchema> {
  const { hour12, timeZone } = new Intl.DateTimeFormat(undefined, { hour: 'numeric' }).resolvedOptions();
  return {
    dateFormat: UserDateFormatPB.Friendly,
    timeFormat: hour12 ? UserTimeFormatPB.TwelveHour : UserTimeFormatPB.TwentyFourHour,
    timezoneId: timeZone,
  };
}
