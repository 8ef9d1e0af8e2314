/*
 * Reads the present server and hands it to the settings view as its starting point; until there is
 * one, a waiting sign stands in its place.
 */
import { useRef } from 'react';
import { useLoading } from '~/base/react.ts';
import { NuvexAppBar } from '~/ui_kit/app_bar/nuvex_app_bar.tsx';
import { Waiting } from '~/ui_kit/elements/waiting.tsx';
import { usePageAboveKeyboard } from '~/ui_kit/sheet/keyboard_inset.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { readServer } from '~/user/cloud/cloud_settings.ts';
import css from '../mobile_settings_page.module.css';
import { CloudSettingsView } from './cloud_settings_view.tsx';

export function MobileCloudSettingsPage() {
  const [current] = useLoading(readServer);
  // The same ref goes to main and to usePageAboveKeyboard, whose result sets the lower edge of
  // that very element.
  const page = useRef<HTMLElement>(null);
  return (
    <main ref={page} className={css.page} style={{ insetBlockEnd: usePageAboveKeyboard(page) }}>
      <NuvexAppBar titleText={t('settings.menu.cloudSettings')} />
      {current ? (
        <div className={css.groups}>
          <CloudSettingsView current={current} />
        </div>
      ) : (
        <Waiting />
      )}
    </main>
  );
}
