import { fromBinary } from '@bufbuild/protobuf';
import { writingLocale } from '~/base/writing/writing_locale.ts';
import { type AppearanceSettingsPB, AppearanceSettingsPBSchema } from '~proto/settings_pb.ts';
import type { Store } from '../store/store.ts';

export const readAppearance = (store: Store) =>
  store.value<Uint8Array>("SELECT record FROM settings WHERE name = 'appearance'");

/** The language of the app, such as "en-US"; undefined while it is the device's. */
export function appLanguage(store: Store): string | undefined {
  const record = readAppearance(store);
  return record && languageIn(fromBinary(AppearanceSettingsPBSchema, record));
}

/** The locale by which the person writes days and numbers. */
export const appWriting = (store: Store): string => writingLocale(appLanguage(store));

export function languageIn({ locale }: Pick<AppearanceSettingsPB, 'locale'>): string | undefined {
  const language = locale && [locale.languageCode, locale.countryCode].filter(Boolean).join('-');
  return language && /^[a-z]{2,3}(-[a-z]{2})?$/i.test(language) ? language : undefined;
}
