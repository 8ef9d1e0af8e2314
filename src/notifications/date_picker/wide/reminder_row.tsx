/*
 * Shows the chosen reminder in a menu row and opens the list of choices in a popover beside it.
 * The choice itself belongs to the caller: it comes in as `option` and goes back through
 * `onSelected`. The row keeps only whether its popover is open.
 */
import { useRef, useState } from 'react';
import { services } from '~/base/services.ts';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { openPopover } from '~/ui_kit/popover/open_popover.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { MenuChoices } from '~/ui_kit/wide/menu_choices.tsx';
import { MenuRow } from '~/ui_kit/wide/menu_row.tsx';
import { leaveToNotifyKey } from '../../leave_to_notify.ts';
import { isInTheMorning, offeredReminderOptions } from '../../reminder_option.ts';
import { morningIn, ReachNote, type ReminderSelectorProps, reminderLabel } from '../reminder_selector.tsx';
import css from './desktop_date_picker.module.css';

/** The row that says when a date's reminder comes. The choices stand beside it. */
export function ReminderRow({ option: chosen, timeFormat, includeTime, onSelected }: ReminderSelectorProps) {
  const row = useRef<HTMLDivElement>(null);
  const [isOpen, setOpen] = useState(false);
  const label = t('datePicker.selectReminder');
  const choose = (option: typeof chosen) => {
    // Asked on each choice of a reminder, even the one already chosen. Nothing waits for the
    // answer, so the choice counts whatever it is.
    if (option !== 'none') void services.get(leaveToNotifyKey).ask();
    // The same option again is no change and isn't passed on.
    if (option !== chosen) onSelected(option);
  };
  const open = async () => {
    setOpen(true);
    // `result` settles when the popover is done. Until then this function waits here, so that
    // `aria-expanded` stays true as long as the choices can be seen.
    await openPopover({
      target: row.current!,
      direction: 'rightWithBottomAligned',
      offset: { x: 16, y: 0 },
      surface: { inlineSize: 220 },
      label,
      asBarrier: true,
      // The options depend on `includeTime`, and `chosen` is handed over as well. Those that come
      // in the morning also name the hour, written in the person's time format.
      draw: () => (
        <MenuChoices
          label={label}
          choices={offeredReminderOptions(chosen, includeTime).map((value) => ({
            value,
            title: isInTheMorning(value)
              ? `${reminderLabel(value)} (${morningIn(timeFormat)})`
              : reminderLabel(value),
          }))}
          chosen={chosen}
          onChosen={choose}
        />
      ),
    }).result;
    setOpen(false);
  };
  return (
    <div ref={row}>
      <MenuRow
        title={t('datePicker.reminderLabel')}
        aria-expanded={isOpen}
        trailing={
          <span className={css.chosen}>
            {reminderLabel(chosen)}
            <SvgIcon icon="16x/arrow_right" />
          </span>
        }
        onTap={() => void open()}
      />
      {chosen !== 'none' && <ReachNote />}
    </div>
  );
}
