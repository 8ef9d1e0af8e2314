import { writeTime } from '~/base/writing/time_of_day.ts';
import { writeDay } from '~/base/writing/write_day.ts';
import { currentWriting } from '~/ui_kit/translations/index.ts';
import type { UserDateFormatPB, UserTimeFormatPB } from '~proto/settings_pb.ts';

export interface DateFormats {
  readonly dateFormat: UserDateFormatPB;
  readonly timeFormat: UserTimeFormatPB;
}

/** A moment as the person wants dates written: "Sep 16, 2026 09:30". */
export function formatDateWithTime(date: Date, includeTime: boolean, formats: DateFormats): string {
  // The formats of the settings have the same numbers as those of fields.
  const locale = currentWriting();
  const day = writeDay(date, { dateFormat: formats.dateFormat as number, locale });
  if (!includeTime) return day;
  return `${day} ${writeTime(date, { timeFormat: formats.timeFormat as number, locale })}`;
}
