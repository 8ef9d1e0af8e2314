/*
 * Shows the language in use in a row that leads to the picker. A flag outside the component tells
 * the next row that is mounted to take the focus.
 */
import { useLayoutEffect, useRef } from 'react';
import { useStore } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import { appearanceSettingsKey } from '~/settings/appearance_settings.ts';
import { languageFromLocale } from '~/settings/language_names.ts';
import { push } from '~/ui_kit/stack/navigation.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { MobileSettingGroup, MobileSettingItem } from './setting_group.tsx';

/**
 * Kept in the module, because the state of a component would be lost when the pages are drawn
 * anew.
 */
let takesFocus = false;

/** Another language draws all pages anew, and nothing is left of what had the focus: this row gets it. */
export function returnToLanguageRow(): void {
  takesFocus = true;
}

export function LanguageGroup() {
  const locale = useStore(services.get(appearanceSettingsKey), (state) => state.locale);
  const row = useRef<HTMLButtonElement>(null);
  useLayoutEffect(() => {
    if (takesFocus) row.current!.focus({ preventScroll: true });
    // Cleared after its one use, so that opening the settings later in the ordinary way leaves the
    // focus alone.
    takesFocus = false;
  }, []);
  return (
    <MobileSettingGroup title={t('settings.menu.language')}>
      <MobileSettingItem
        ref={row}
        name={t('settings.menu.language')}
        value={languageFromLocale(locale)}
        onTap={() => push('/language_picker')}
      />
    </MobileSettingGroup>
  );
}
