import { NuvexAppBar } from '~/ui_kit/app_bar/nuvex_app_bar.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { LanguageGroup } from '../language_group.tsx';
import css from '../mobile_settings_page.module.css';
import { SupportGroup } from '../support_group.tsx';
import { SelfHostSettingGroup } from './self_host_setting_group.tsx';

/** What people may want to settle before they sign in. */
export const MobileLaunchSettingsPage = () => (
  <main className={css.page}>
    <NuvexAppBar titleText={t('settings.title')} />
    <div className={css.groups}>
      <LanguageGroup />
      <SelfHostSettingGroup />
      <SupportGroup />
    </div>
  </main>
);
