import { useEffect, useState } from 'react';
import { services } from '~/base/services.ts';
import type { CoreResult } from '~/bridge/dispatch.ts';
import { NuvexAppBar } from '~/ui_kit/app_bar/nuvex_app_bar.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { authServiceKey } from '~/user/auth/auth_service.ts';
import { isCloudSyncEnabled } from '~/user/cloud/cloud_env.ts';
import { AuthTypePB, type UserProfilePB } from '~proto/user_pb.ts';
import { LogOutSection } from './log_out_section.tsx';
import css from './mobile_settings_page.module.css';

export function MobileSettingsPage() {
  const [user, setUser] = useState<CoreResult<UserProfilePB>>();
  useEffect(() => void services.get(authServiceKey).getUser().then(setUser), []);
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
