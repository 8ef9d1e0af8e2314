import { dateFormat } from '~/ui_kit/translations/index.ts';
import { UserDateFormatPB, UserTimeFormatPB } from '~proto/settings_pb.ts';

interface DateFormats {
  readonly dateFormat: UserDateFormatPB;
  readonly timeFormat: UserTimeFormatPB;
}

/** A moment as the person wants dates written: "Sep 16, 2026 09:30". */
export function formatDateWithTime(date: Date, includeTime: boolean, formats: DateFormats): string {
  const day = dayText(date, formats.dateFormat);
  if (!includeTime) return day;
  const time = dateFormat({
    hour: '2-digit',
    minute: '2-digit',
    hourCycle: formats.timeFormat === UserTimeFormatPB.TwentyFourHour ? 'h23' : 'h12',
  });
  return `${day} ${time.format(date)}`;
}

function dayText(date: Date, format: UserDateFormatPB): string {
  const [year, month, day] = [date.getFullYear(), date.getMonth() + 1, date.getDate()];
  switch (format) {
    case UserDateFormatPB.Locally:
      return `${month}/${day}/${year}`;
    case UserDateFormatPB.US:
      return `${year}/${month}/${day}`;
    case UserDateFormatPB.ISO:
      return `${year}-${month}-${day}`;
    case UserDateFormatPB.DayMonthYear:
      return `${day}/${month}/${year}`;
    default:
      return dateFormat({ day: 'numeric', month: 'short', year: 'numeric' }).format(date);
  }
}
