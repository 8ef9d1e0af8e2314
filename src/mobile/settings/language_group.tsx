import { useStore } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import { appearanceSettingsKey } from '~/settings/appearance_settings.ts';
import { languageFromLocale } from '~/settings/language_names.ts';
import { push } from '~/ui_kit/stack/navigation.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { MobileSettingGroup, MobileSettingItem } from './setting_group.tsx';

export function LanguageGroup() {
  const locale = useStore(services.get(appearanceSettingsKey), (state) => state.locale);
  return (
    <MobileSettingGroup title={t('settings.menu.language')}>
      <MobileSettingItem
        name={t('settings.menu.language')}
        value={languageFromLocale(locale)}
        onTap={() => push('/language_picker')}
      />
    </MobileSettingGroup>
  );
}
