/*
 * Shows the mobile and the desktop date picker as samples that share one state, so a day or
 * reminder chosen in one appears in the other. The state lives in the component alone, and words
 * that the desktop picker can't read by itself are always refused.
 */
import { useState } from 'react';
import { Sample } from '~/ui_kit/gallery/sample.tsx';
import { DateFormatPB, TimeFormatPB } from '~proto/type_option_pb.ts';
import type { ReminderOption } from '../reminder_option.ts';
import type { ChosenDate } from './chosen_date.ts';
import { MobileDatePicker } from './mobile_date_picker.tsx';
import type { DatePickerProps } from './use_date_picking.ts';
import { DesktopDatePicker } from './wide/desktop_date_picker.tsx';

const day = new Intl.DateTimeFormat('en', { dateStyle: 'medium' });
const time = new Intl.DateTimeFormat('en', { timeStyle: 'short', hour12: false });

export default function DatePickers() {
  const [date, setDate] = useState<ChosenDate>({
    start: new Date(2026, 8, 18, 10),
    includeTime: true,
    isRange: false,
  });
  const [option, setOption] = useState<ReminderOption>('thirtyMinsBefore');
  const picker: DatePickerProps = {
    date,
    texts: date.start && { date: day.format(date.start), time: time.format(date.start) },
    timeFormat: TimeFormatPB.TwentyFourHour,
    // `change` returns only the fields that differ, which are laid over the rest: choosing a day
    // gives `{ start }` and leaves `includeTime` and `isRange` alone.
    onChanged: (change) => setDate({ ...date, ...change(date) }),
    reminderOption: option,
    onReminderSelected: setOption,
    // Without a start `texts` becomes undefined, too.
    onClear: () => setDate({ ...date, start: undefined }),
  };
  return (
    <>
      <Sample name="MobileDatePicker">
        <div style={{ flex: 1, background: 'var(--sheet)' }}>
          <MobileDatePicker {...picker} />
        </div>
      </Sample>
      <Sample name="DesktopDatePicker">
        <div style={{ inlineSize: 260, background: 'var(--raised)' }}>
          <DesktopDatePicker {...picker} dateFormat={DateFormatPB.Friendly} onWords={async () => false} />
        </div>
      </Sample>
    </>
  );
}
