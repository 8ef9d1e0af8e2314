/*
 * Draws two controls: a button that marks all reminders as read, and a pair of choices for the
 * filter. The first goes straight to the reminders store, while the second only reports to the
 * parent, which owns the filter and passes it back in.
 */
import { services } from '~/base/services.ts';
import { remindersKey } from '~/notifications/reminders.ts';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import css from './notifications.module.css';

interface InboxActionBarProps {
  /**
   * False disables the button that marks all as read.
   */
  hasUnreads: boolean;
  /**
   * The choice whose value equals this one is drawn as pressed.
   */
  showsUnreadOnly: boolean;
  /**
   * Gets the value of the tapped choice, even if that is the current one already.
   */
  onFilterChanged: (showsUnreadOnly: boolean) => void;
}

/** Stands above the inbox: reads all of it, and narrows it to what nobody has read. */
export const InboxActionBar = ({ hasUnreads, showsUnreadOnly, onFilterChanged }: InboxActionBarProps) => (
  <div className={css.actions}>
    <TapArea
      className={css.markAll}
      disabled={!hasUnreads}
      onTap={() => void services.get(remindersKey).markAllRead()}
    >
      <SvgIcon icon="16x/checklist" size={18} />
      <StyledText fontWeight={500} lineHeight={18} maxLines={2}>
        {t('notificationHub.actions.markAllRead')}
      </StyledText>
    </TapArea>
    <div className={css.filter}>
      {[false, true].map((unreadOnly) => (
        <TapArea
          key={String(unreadOnly)}
          className={css.choice}
          aria-pressed={unreadOnly === showsUnreadOnly}
          onTap={() => onFilterChanged(unreadOnly)}
        >
          <StyledText fontSize={12} fontWeight={500}>
            {t(unreadOnly ? 'notificationHub.actions.showUnreads' : 'notificationHub.actions.showAll')}
          </StyledText>
        </TapArea>
      ))}
    </div>
  </div>
);
