/*
 * Shows past and coming reminders as two panels side by side in one scrolling strip. The scroll
 * position is what decides the selected tab: a tap on a tab only scrolls to its panel, and the
 * scroll handler then updates the selection, just as it does after a swipe. Both lists are derived
 * from the reminders store at each draw, while the result of loading matters only to a list that
 * is empty.
 */
import { type ReactNode, useRef, useState } from 'react';
import { useLoading, useStore } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import { comingReminders, pastReminders, unreadReminders } from '~/notifications/due_reminders.ts';
import { remindersKey } from '~/notifications/reminders.ts';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { Waiting } from '~/ui_kit/elements/waiting.tsx';
import { useWindowTitle } from '~/ui_kit/stack/use_page.ts';
import { LoadFailure } from '~/ui_kit/state_container/load_failure.tsx';
import { MobileStateContainer } from '~/ui_kit/state_container/mobile_state_container.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import type { ReminderPB } from '~proto/reminder_pb.ts';
import { InboxActionBar } from './inbox_action_bar.tsx';
import { type NotificationTab, NotificationTabBar, panelId, tabId } from './notification_tab_bar.tsx';
import css from './notifications.module.css';
import { NotificationsView } from './notifications_view.tsx';

/**
 * Stands outside the component, so that `useLoading` gets the same function at each draw.
 */
const loadReminders = () => services.get(remindersKey).load();
/**
 * The times are bigints, but `sort` needs a number. For a at 100 and b at 200 this gives 100,
 * which is positive, so b comes first.
 */
const latestFirst = (a: ReminderPB, b: ReminderPB) => Number(b.scheduledAt - a.scheduledAt);

/** The third tab: the reminders that have come, and those that are still to come. */
export function MobileNotificationsPage() {
  const state = useStore(services.get(remindersKey));
  const [loaded, loadAgain] = useLoading(loadReminders);
  // Narrows the inbox only. The upcoming list and the check for unread reminders ignore it.
  const [showsUnreadOnly, setShowsUnreadOnly] = useState(false);
  // Set from the scroll handler alone. In a strip 400 wide, a scroll of 150 means the inbox and
  // one of 250 the upcoming list. The handler takes the absolute value because `scrollLeft` is
  // negative in a right-to-left layout.
  const [selected, setSelected] = useState<NotificationTab>('inbox');
  const pages = useRef<HTMLDivElement>(null);
  useWindowTitle(t('notificationHub.mobile.title'));

  // Each reminder that falls due changes the state, and so draws this again.
  const now = new Date();
  // Both lists are measured against the same `now`, so they agree on which moment divides them.
  const past = pastReminders(state, now).sort(latestFirst);
  const inbox = showsUnreadOnly ? past.filter(({ isRead }) => !isRead) : past;
  const upcoming = comingReminders(state, now).sort(latestFirst);

  // Both panels are in the page whichever tab is selected, so the element is found. `block:
  // 'nearest'` keeps the jump from scrolling vertically more than it must.
  const turnTo = (tab: NotificationTab) =>
    document.getElementById(panelId(tab))!.scrollIntoView({
      behavior: matchMedia('(prefers-reduced-motion: reduce)').matches ? 'instant' : 'smooth',
      inline: 'start',
      block: 'nearest',
    });
  // The panel that isn't selected stays drawn, as the strip needs it to scroll to, but `inert`
  // keeps focus and screen readers out of it.
  const panel = (tab: NotificationTab, hasButtons: boolean, content: ReactNode) => (
    <div
      className={css.panel}
      role="tabpanel"
      id={panelId(tab)}
      aria-labelledby={tabId(tab)}
      inert={tab !== selected}
      // Without buttons the panel itself takes the focus, so that the arrow keys scroll it.
      tabIndex={hasButtons ? undefined : 0}
    >
      {content}
    </div>
  );
  // Reminders the store already has come before the loading state, so they stay visible while a
  // load runs or after it failed. `empty` shows only once a load has succeeded and the list still
  // has nothing, which includes an inbox emptied by the filter.
  const listOf = (reminders: readonly ReminderPB[], isReadOnly: boolean, empty: ReactNode) => {
    if (reminders.length > 0) return <NotificationsView reminders={reminders} isReadOnly={isReadOnly} />;
    if (!loaded) return <Waiting />;
    return loaded.kind === 'failure' ? <LoadFailure failure={loaded.failure} onRetry={loadAgain} /> : empty;
  };

  return (
    <div className={css.page}>
      <header className={css.header}>
        <StyledText as="h1" fontSize={20} lineHeight={28} fontWeight={600} color="var(--text-strong)">
          {t('notificationHub.mobile.title')}
        </StyledText>
      </header>
      <NotificationTabBar selected={selected} onSelected={turnTo} />
      <div
        ref={pages}
        className={css.panels}
        onScroll={({ currentTarget: { scrollLeft, clientWidth } }) =>
          // Behind another tab of the app it has no width.
          clientWidth > 0 && setSelected(Math.abs(scrollLeft) < clientWidth / 2 ? 'inbox' : 'upcoming')
        }
      >
        {panel(
          'inbox',
          true,
          <>
            <InboxActionBar
              hasUnreads={unreadReminders(state, now).length > 0}
              showsUnreadOnly={showsUnreadOnly}
              onFilterChanged={setShowsUnreadOnly}
            />
            <div className={css.list}>
              {listOf(
                inbox,
                false,
                <MobileStateContainer.Info
                  emoji="☕"
                  title={t('notificationHub.emptyTitle')}
                  description={t('notificationHub.emptyBody')}
                />,
              )}
            </div>
          </>,
        )}
        {panel(
          'upcoming',
          upcoming.length > 0,
          <div className={css.list}>
            {listOf(
              upcoming,
              true,
              <MobileStateContainer.Info
                emoji="⏰"
                title={t('notificationHub.upcomingEmptyTitle')}
                description={t('notificationHub.upcomingEmptyBody')}
              />,
            )}
          </div>,
        )}
      </div>
    </div>
  );
}
