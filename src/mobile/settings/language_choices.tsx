import { useStore } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import { appearanceSettingsKey } from '~/settings/appearance_settings.ts';
import { languageFromLocale } from '~/settings/language_names.ts';
import { NuvexOptionTile } from '~/ui_kit/option_tile/nuvex_option_tile.tsx';
import { written } from '~/ui_kit/stack/navigation.ts';
import { usePage } from '~/ui_kit/stack/use_page.ts';
import { type SupportedLocale, supportedLocales, t } from '~/ui_kit/translations/index.ts';
import { userProfileKey } from '~/user/user_profile.ts';

/**
 * All languages that the app speaks. A choice closes the page or popover that holds them; `beforeChange` is called
 * when all is about to be drawn anew.
 */
export function LanguageChoices({ beforeChange }: { beforeChange?: () => void }) {
  const page = usePage();
  const settings = services.get(appearanceSettingsKey);
  const current = useStore(settings, ({ locale }) => locale);
  const choose = async (locale: SupportedLocale) => {
    await page.close();
    // Another language draws all pages anew, as a reload does: this one has to be gone by then.
    await written();
    if (locale === current) return;
    const user = services.get(userProfileKey);
    const isUnnamed = user.state?.name === t('defaultUsername');
    beforeChange?.();
    await settings.updateLocale(locale);
    if (isUnnamed) await user.update({ name: t('defaultUsername') });
  };
  return supportedLocales.map((locale) => (
    <NuvexOptionTile.Checkbox
      key={locale}
      title={languageFromLocale(locale)}
      backgroundColor="transparent"
      showTopBorder={false}
      isSelected={locale === current}
      onTap={() => void choose(locale)}
    />
  ));
}
