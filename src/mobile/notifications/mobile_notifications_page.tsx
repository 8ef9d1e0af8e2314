import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { useWindowTitle } from '~/ui_kit/stack/use_page.ts';
import { MobileStateContainer } from '~/ui_kit/state_container/mobile_state_container.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import css from './notifications.module.css';

/** The third tab, which has nothing to show before there are reminders. */
export function MobileNotificationsPage() {
  useWindowTitle(t('notificationHub.mobile.title'));
  return (
    <div className={css.page}>
      <header className={css.header}>
        <StyledText as="h1" fontSize={20} lineHeight={28} fontWeight={600} color="var(--text-strong)">
          {t('notificationHub.mobile.title')}
        </StyledText>
      </header>
      <MobileStateContainer.Info
        emoji="☕"
        title={t('notificationHub.emptyTitle')}
        description={t('notificationHub.emptyBody')}
      />
    </div>
  );
}
