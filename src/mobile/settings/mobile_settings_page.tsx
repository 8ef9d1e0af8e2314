/*
 * Shows the groups of settings for the user in the profile store, and loads that profile. What is
 * drawn follows the store first; the result of the loading counts only as long as there is no
 * user.
 */
import { useLoading, useStore } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import { NuvexAppBar } from '~/ui_kit/app_bar/nuvex_app_bar.tsx';
import { Waiting } from '~/ui_kit/elements/waiting.tsx';
import { MobileStateContainer } from '~/ui_kit/state_container/mobile_state_container.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { isCloudSyncEnabled } from '~/user/cloud/cloud_env.ts';
import { isLocalUser, userProfileKey } from '~/user/user_profile.ts';
import { AboutGroup } from './about_group.tsx';
import { AIGroup } from './ai_group.tsx';
import { AppearanceGroup } from './appearance_group.tsx';
import { CloudGroup } from './cloud/cloud_group.tsx';
import { DamagedFileGroup } from './damaged_file_group.tsx';
import { LanguageGroup } from './language_group.tsx';
import { LogOutSection } from './log_out_section.tsx';
import css from './mobile_settings_page.module.css';
import { PersonalInfoGroup } from './personal_info_group.tsx';
import { SupportGroup } from './support_group.tsx';

/**
 * The cloud group needs a build with VITE_CLOUD_CORE. Signing in is offered at the foot only to a
 * local user, and only while cloud sync is enabled.
 */
export function MobileSettingsPage() {
  const profile = services.get(userProfileKey);
  const user = useStore(profile);
  // load is handed over as a bare function, so it has to work without being called on profile.
  // loadAgain serves the retry of the error view.
  const [loaded, loadAgain] = useLoading(profile.load);
  // Without a user the page waits until the loading has a result, and a failure then shows the
  // error. With a user the groups show even if loading fails, as the profile in the store is
  // enough to draw them.
  return (
    <main className={css.page}>
      <NuvexAppBar titleText={t('settings.title')} />
      {!user && !loaded && <Waiting />}
      {!user && loaded?.kind === 'failure' && (
        <MobileStateContainer.Error
          emoji="🛸"
          title={t('settings.mobile.userprofileError')}
          description={t('settings.mobile.userprofileErrorDescription')}
          errorMessage={loaded.failure.msg}
          onRetry={loadAgain}
        />
      )}
      {user && (
        <div className={css.groups}>
          <PersonalInfoGroup user={user} />
          <AppearanceGroup />
          <LanguageGroup />
          {import.meta.env.VITE_CLOUD_CORE && <CloudGroup />}
          <AIGroup />
          <SupportGroup />
          <DamagedFileGroup />
          <AboutGroup />
          <LogOutSection showSignIn={isLocalUser() && isCloudSyncEnabled()} />
        </div>
      )}
    </main>
  );
}
