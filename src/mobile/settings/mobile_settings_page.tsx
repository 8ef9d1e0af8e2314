import { useLoading } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import { NuvexAppBar } from '~/ui_kit/app_bar/nuvex_app_bar.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { isCloudSyncEnabled } from '~/user/cloud/cloud_env.ts';
import { userProfileKey } from '~/user/user_profile.ts';
import { AuthTypePB } from '~proto/user_pb.ts';
import { LogOutSection } from './log_out_section.tsx';
import css from './mobile_settings_page.module.css';

export function MobileSettingsPage() {
  const [user] = useLoading(services.get(userProfileKey).load);
  const isGuest = user?.kind === 'success' && user.value.authenticator === AuthTypePB.Local;
  return (
    <main className={css.page}>
      <NuvexAppBar titleText={t('settings.title')} />
      <div className={css.groups}>
        <LogOutSection showSignIn={isGuest && isCloudSyncEnabled()} />
      </div>
    </main>
  );
}
