import type { MessageInitShape } from '@bufbuild/protobuf';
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
import { loadTexts } from '../texts/texts.ts';
import { appWriting, languageIn, readAppearance } from './app_language.ts';

/** Settings belong to the device: they answer before anybody has signed in. */
export const settings: Handlers = {
  GetAppearanceSetting({ store }) {
    const record = readAppearance(store);
    return record ? new Encoded(record) : firstAppearance;
  },

  SetAppearanceSetting: {
    async prepare(context, appearance) {
      const record = checkRecord(encode(AppearanceSettingsPBSchema, appearance));
      // Whoever comes next may be answered with a text, or get pages full of them.
      const isSpoken = await loadTexts(languageIn(appearance)).then(
        () => true,
        () => false,
      );
      return () => {
        if (!isSpoken) context.warn("The core goes on in English: its texts couldn't be loaded.");
        context.store.run("INSERT OR REPLACE INTO settings (name, record) VALUES ('appearance', ?)", record);
        return undefined;
      };
    },
  },

  GetDateTimeSettings: ({ store }) => dateTimeSettings(store),

  GetNotificationSettings: () => ({ notificationsEnabled: true }),
};

const firstAppearance: MessageInitShape<typeof AppearanceSettingsPBSchema> = {
  themeMode: ThemeModePB.System,
  font: 'Poppins',
  // The app then takes the device's language.
  resetToDefault: true,
  textDirection: TextDirectionPB.FALLBACK,
};

/** How the person writes dates and times. The date format is one that nobody misreads. */
export function dateTimeSettings(store: Store): MessageInitShape<typeof DateTimeSettingsPBSchema> {
  const clock = new Intl.DateTimeFormat(appWriting(store), { hour: 'numeric' });
  const { hour12, timeZone } = clock.resolvedOptions();
  return {
    dateFormat: UserDateFormatPB.Friendly,
    timeFormat: hour12 ? UserTimeFormatPB.TwelveHour : UserTimeFormatPB.TwentyFourHour,
    timezoneId: timeZone,
  };
}
