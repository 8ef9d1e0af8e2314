/*
 * Draws reminders as a list in the order the caller gives. An item shows its time and a general
 * message at once, and fills in the block's or row's own content when it has come near the visible
 * part and been read. One button covers the item and opens the reminder's place. Marking and
 * deleting go through the store, whose change then draws the list anew.
 */
import { useRef } from 'react';
import { useStore } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import { placeOf, timeOfReminder } from '~/notifications/reminder.ts';
import { remindersKey } from '~/notifications/reminders.ts';
import { appearanceSettingsKey } from '~/settings/appearance_settings.ts';
import { formatDateWithTime } from '~/settings/format_date.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { HoverIconButton } from '~/ui_kit/elements/icon_buttons.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { useIsNear } from '~/ui_kit/elements/use_is_near.ts';
import { useRowTaps } from '~/ui_kit/elements/use_row_taps.ts';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { useView } from '~/workspace/views/use_view.ts';
import { viewName } from '~/workspace/views/view_icon.tsx';
import type { ReminderPB } from '~proto/reminder_pb.ts';
import { BlockPreview } from './block_preview.tsx';
import { deleteReminder } from './delete_reminder.ts';
import css from './notifications.module.css';
import { openReminder } from './open_reminder.ts';
import { useReminded } from './use_reminded.ts';

interface NotificationsViewProps {
  /**
   * Sorted and filtered by the caller: the list keeps this order.
   */
  reminders: readonly ReminderPB[];
  /** For those that are still to come: there is nothing to read or to delete. */
  isReadOnly: boolean;
}

/**
 * A component, not a plain helper, since it calls a hook. The handler sits on the capture phase,
 * so it sees a click before the buttons inside the rows do.
 */
export const NotificationsView = ({ reminders, isReadOnly }: NotificationsViewProps) => (
  <ul onClickCapture={useRowTaps()}>
    {reminders.map((reminder) => (
      <NotificationItem key={reminder.id} reminder={reminder} isReadOnly={isReadOnly} />
    ))}
  </ul>
);

/**
 * The covering button carries the whole label, and the visible words are `inert`, so a screen
 * reader meets them once. The menu stands outside the inert part, which keeps its buttons usable.
 */
function NotificationItem({ reminder, isReadOnly }: { reminder: ReminderPB; isReadOnly: boolean }) {
  const { id, isRead } = reminder;
  // Gives `useIsNear` the element to measure.
  const item = useRef<HTMLLIElement>(null);
  // Reading a block fetches its whole document, so an item that isn't near asks for nothing.
  // Undefined covers waiting and failure alike, and the lines below have a fallback for it.
  const reminded = useReminded(reminder, useIsNear(item));
  // `useReminded` loads this same place into the view cache, as its name may not be known yet.
  const view = useView(placeOf(reminder));
  // Subscribed, so that a change of the date or time format draws the item again.
  const formats = useStore(services.get(appearanceSettingsKey));
  // A mere day, too, reminds at an hour.
  const time = formatDateWithTime(timeOfReminder(reminder), true, formats);
  // The reminder has both in the language in which it was made.
  const [title, message] = [t('reminderNotification.title'), t('reminderNotification.message')];
  // Its table would say little of a row's notes.
  const placeName = reminded?.row || (view && viewName(view));
  // With a row called Tickets this reads as the time, then " - Tickets". While no name is known,
  // the time stands alone.
  const place = placeName ? `${time} - ${placeName}` : time;
  // `||` and not `??`: a block without text of its own gives an empty string, and the label then
  // needs the message. The preview still draws the block itself, since it checks for `block`
  // first.
  const text = reminded?.text || message;
  // The parameter hides the outer `isRead`: it is the new value, and the menu passes the opposite
  // of the current one. Only the id and this field go to the store.
  const change = (isRead: boolean) => void runCommand(services.get(remindersKey).update({ id, isRead }));
  return (
    <li ref={item} className={css.item} data-state={isReadOnly ? undefined : isRead ? 'read' : 'unread'}>
      <TapArea
        className={css.place}
        label={[title, place, text].join(', ')}
        onTap={() => void openReminder(id)}
      />
      {/* The button that lies over all of it says the same. */}
      <div className={css.content} inert>
        <SvgIcon icon="16x/time" size={24} />
        <div className={css.words}>
          <div className={css.title}>
            <StyledText fontSize={16} fontWeight={600} color="var(--text-strong)" overflow="ellipsis">
              {title}
            </StyledText>
            <StyledText fontSize={12} color="var(--text-2)" overflow="ellipsis">
              {place}
            </StyledText>
          </div>
          <div className={css.preview}>
            {reminded?.block ? (
              <BlockPreview block={reminded.block} />
            ) : (
              <StyledText maxLines={4} lineHeight={20}>
                {text}
              </StyledText>
            )}
          </div>
        </div>
      </div>
      {!isReadOnly && (
        <div className={css.menu}>
          <HoverIconButton
            width={40}
            icon={<SvgIcon icon={isRead ? '16x/restore' : '16x/messages'} size={20} />}
            tooltipText={t(
              isRead ? 'reminderNotification.tooltipMarkUnread' : 'reminderNotification.tooltipMarkRead',
            )}
            onPressed={() => change(!isRead)}
          />
          <span className={css.divider} />
          <HoverIconButton
            width={40}
            icon={<SvgIcon icon="16x/delete" size={20} />}
            tooltipText={t('reminderNotification.tooltipDelete')}
            onPressed={() => void runCommand(deleteReminder(reminder))}
          />
        </div>
      )}
    </li>
  );
}
