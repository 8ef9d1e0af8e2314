import { MobileStateContainer } from '~/ui_kit/state_container/mobile_state_container.tsx';
import { t } from '~/ui_kit/translations/index.ts';

/** The third tab, which has nothing to show before there are reminders. */
export const MobileNotificationsPage = () => (
  <MobileStateContainer.Info
    emoji="☕"
    title={t('notificationHub.emptyTitle')}
    description={t('notificationHub.emptyBody')}
  />
);
