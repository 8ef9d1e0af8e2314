/*
 * Lets people choose when a date's reminder comes, and tells them where it won't reach them. The
 * row opens a sheet with the options, the sheet closes with the tapped one, and the row passes it
 * to its owner if it is a new one. Choosing a reminder also asks for leave to notify, whose answer
 * `ReachNote` follows in the row and in the sheet.
 */
import { useStore } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import { writeTime } from '~/base/writing/time_of_day.ts';
import { isPackaged } from '~/platform/packaged.ts';
import { AppBarCancelButton } from '~/ui_kit/app_bar/app_bar_buttons.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { ChoiceGroup } from '~/ui_kit/option_tile/choice_group.tsx';
import { NuvexOptionTile } from '~/ui_kit/option_tile/nuvex_option_tile.tsx';
import { OpeningTile } from '~/ui_kit/option_tile/opening_tile.tsx';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { currentWriting, t } from '~/ui_kit/translations/index.ts';
import type { TimeFormatPB } from '~proto/type_option_pb.ts';
import { leaveToNotifyKey } from '../leave_to_notify.ts';
import { isInTheMorning, offeredReminderOptions, type ReminderOption } from '../reminder_option.ts';
import css from './reminder_selector.module.css';

export interface ReminderSelectorProps {
  option: ReminderOption;
  timeFormat: TimeFormatPB;
  /** Whether the date has a time to count from. */
  includeTime: boolean;
  /**
   * In the row this reports to the owner; in the sheet it is replaced by `close`, so that a tap
   * there ends the sheet with the option as its result.
   */
  onSelected: (option: ReminderOption) => void;
}

export const reminderLabel = (option: ReminderOption) => t(`datePicker.reminderOptions.${option}`);

/** At which hour a reminder comes that means a morning. */
export const morningIn = (timeFormat: TimeFormatPB) =>
  writeTime(new Date(2001, 0, 1, 9), { timeFormat, locale: currentWriting() });

/** The row that says when a date's reminder comes, and opens the sheet to choose that. */
export function ReminderSelector(props: ReminderSelectorProps) {
  const { option, onSelected } = props;
  const choose = async () => {
    const chosen = await openSheet<ReminderOption>((close) => <Options {...props} onSelected={close} />, {
      title: t('datePicker.selectReminder'),
      withDragHandle: true,
      draggable: true,
      startFraction: 0.7,
      minFraction: 0.7,
      maxFraction: 1,
    });
    // A sheet that closes without a choice changes nothing, and neither does a tap on the option
    // that holds already. `'none'` is a string that isn't empty, so it passes this check and can
    // switch a reminder off.
    if (chosen && chosen !== option) onSelected(chosen);
  };
  return (
    <div>
      <OpeningTile
        title={t('datePicker.reminderLabel')}
        value={reminderLabel(option)}
        onTap={() => void choose()}
      />
      {option !== 'none' && <ReachNote />}
    </div>
  );
}

/**
 * The chosen option goes into `offeredReminderOptions` along with `includeTime`, as the list
 * depends on both. Morning options carry the hour in brackets: with nine o'clock written as 09:00,
 * the label is followed by (09:00). `bdi` keeps the hour's writing direction apart from the text
 * around it.
 */
function Options({ option: chosen, timeFormat, includeTime, onSelected }: ReminderSelectorProps) {
  const morning = morningIn(timeFormat);
  return (
    <>
      <div className={css.header} data-sheet-grip>
        <AppBarCancelButton />
        <StyledText as="h2" fontSize={17} lineHeight={22} fontWeight={500} textAlign="center" maxLines={2}>
          {t('datePicker.selectReminder')}
        </StyledText>
      </div>
      <ChoiceGroup label={t('datePicker.selectReminder')}>
        {offeredReminderOptions(chosen, includeTime).map((option) => (
          <NuvexOptionTile.Checkbox
            key={option}
            title={isInTheMorning(option) ? `${reminderLabel(option)} (${morning})` : reminderLabel(option)}
            content={
              isInTheMorning(option) ? (
                <StyledText fontSize={16} lineHeight={22} color="var(--text-strong)" maxLines={2}>
                  {reminderLabel(option)}{' '}
                  <span className={css.hour}>
                    (<bdi>{morning}</bdi>)
                  </span>
                </StyledText>
              ) : undefined
            }
            isSelected={option === chosen}
            showTopBorder={option === 'none'}
            onTap={() => {
              // Nobody waits for the answer: the option is chosen and the sheet closes even if
              // leave is refused. `'none'` needs no leave, so it doesn't ask.
              if (option !== 'none') void services.get(leaveToNotifyKey).ask();
              onSelected(option);
            }}
          />
        ))}
      </ChoiceGroup>
      <ReachNote />
    </>
  );
}

/** Where reminders don't reach people by themselves. A browser keeps no alarm for a page that is closed. */
export function ReachNote() {
  // A refusal comes first, in a packaged app as well as in a browser. Otherwise a packaged app has
  // no note, and a browser says that reminders come only while the page is open.
  const isRefused = useStore(services.get(leaveToNotifyKey)) === 'denied';
  const text = isRefused
    ? t('datePicker.notAllowed')
    : isPackaged()
      ? undefined
      : t('datePicker.onlyWhileOpen');
  // The element stays without text, too, since screen readers announce changes inside a `status`
  // region that is already there.
  return (
    // Who has just refused is told at once.
    <div role="status">
      {text && (
        <StyledText
          as="p"
          className={css.note}
          fontSize={13}
          lineHeight={19}
          maxLines={Infinity}
          color="var(--text-2)"
        >
          {text}
        </StyledText>
      )}
    </div>
  );
}
