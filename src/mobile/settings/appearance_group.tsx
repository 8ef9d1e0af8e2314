/*
 * Shows the theme mode, font and text direction, and lets the person change them. Mode and
 * direction are picked in a sheet through chooseOne and handed to the settings object, whose store
 * brings the new value back to the rows. The font is chosen on a page of its own, so its row only
 * navigates there.
 */
import { useStore } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import { appearanceSettingsKey, type LayoutDirection } from '~/settings/appearance_settings.ts';
import type { IconName } from '~/ui_kit/icons/svg_icon.tsx';
import { push } from '~/ui_kit/stack/navigation.ts';
import type { ThemeMode } from '~/ui_kit/theme/apply_theme.ts';
import { fontFamilies } from '~/ui_kit/theme/font_style.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { chooseOne } from './choose_one.tsx';
import { MobileSettingGroup, MobileSettingItem } from './setting_group.tsx';

/**
 * The sheet offers the modes in this order.
 */
const themeModes: readonly (readonly [ThemeMode, IconName])[] = [
  ['system', '16x/m_theme_mode_system'],
  ['light', '16x/m_theme_mode_light'],
  ['dark', '16x/m_theme_mode_dark'],
];
/**
 * The mode is the last part of the translation key, so a new mode needs a text under the same
 * name.
 */
const themeModeName = (mode: ThemeMode) => t(`settings.appearance.themeMode.${mode}`);

const directions: readonly LayoutDirection[] = ['ltrLayout', 'rtlLayout'];
/**
 * The setting and the translation keys name directions differently: 'rtlLayout' is looked up as
 * `settings.appearance.textDirection.rtl`, and the other value as `ltr`.
 */
const directionName = (direction: LayoutDirection) =>
  t(`settings.appearance.textDirection.${direction === 'rtlLayout' ? 'rtl' : 'ltr'}`);

export function AppearanceGroup() {
  // One object serves as both the store that is read here and the owner of the setters called
  // below.
  const settings = services.get(appearanceSettingsKey);
  const { themeMode, font, layoutDirection } = useStore(settings);

  const chooseThemeMode = async () => {
    const choices = themeModes.map(([value, icon]) => ({ value, icon, label: themeModeName(value) }));
    // The current mode goes along so that the sheet can mark its tile as selected.
    const chosen = await chooseOne(t('settings.appearance.themeMode.label'), choices, themeMode);
    // Undefined means that nothing was picked, and the setting stays as it is. A plain truth test
    // will do, since no mode is an empty string.
    if (chosen) settings.setThemeMode(chosen);
  };
  const chooseDirection = async () => {
    const choices = directions.map((value) => ({ value, label: directionName(value) }));
    const chosen = await chooseOne(t('settings.appearance.textDirection.label'), choices, layoutDirection);
    if (chosen) settings.setLayoutDirection(chosen);
  };

  return (
    <MobileSettingGroup title={t('settings.menu.appearance')}>
      <MobileSettingItem
        name={t('settings.appearance.themeMode.label')}
        value={themeModeName(themeMode)}
        onTap={() => void chooseThemeMode()}
      />
      <MobileSettingItem
        name={t('settings.appearance.fontFamily.label')}
        value={font}
        fontFamily={fontFamilies(font)}
        onTap={() => push('/font_picker')}
      />
      <MobileSettingItem
        name={t('settings.appearance.textDirection.label')}
        value={directionName(layoutDirection)}
        onTap={() => void chooseDirection()}
      />
    </MobileSettingGroup>
  );
}
