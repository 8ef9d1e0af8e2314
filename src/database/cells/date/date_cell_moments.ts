import { dateOfSeconds } from '~/base/calendar_day.ts';
import { writeDay } from '~/base/writing/write_day.ts';
import { currentWriting } from '~/ui_kit/translations/index.ts';
import type { DateCellDataPB } from '~proto/cell_pb.ts';
import { DateFormatPB } from '~proto/type_option_pb.ts';

/** The moments of a date cell in words, "Sep 16, 2026 10:00": one, or both ends of a range. None without a date. */
export function dateCellMoments(data: DateCellDataPB | undefined): string[] {
  if (!data?.timestamp) return [];
  const { date, time, endDate, endTime, includeTime, isRange } = data;
  const moment = (day: string, clock: string) => (includeTime ? `${day} ${clock}`.trim() : day);
  return isRange ? [moment(date, time), moment(endDate, endTime)] : [moment(date, time)];
}

/** The same as a text that leaves its cell. It names the month: elsewhere "5/4/2027" may be another day. */
export function copiedDate(data: DateCellDataPB): string {
  const day = (seconds: bigint) =>
    writeDay(dateOfSeconds(seconds), { dateFormat: DateFormatPB.Friendly, locale: currentWriting() });
  const { timestamp, endTimestamp } = data;
  return dateCellMoments({ ...data, date: day(timestamp), endDate: day(endTimestamp) }).join(' → ');
}
