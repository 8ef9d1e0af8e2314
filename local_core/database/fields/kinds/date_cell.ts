import { momentOfDay, movedAlong, movedByDays } from '~/base/calendar_day.ts';
import type { DateChangesetPB } from '~proto/cell_pb.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { refuse } from '../../../engine/refusal.ts';
import { atTimeOfDay, dateOf, isTime, timeOf } from './date_text.ts';

/** What a date cell holds. Times are seconds since 1970. Only a range has an end. */
export interface DateCell {
  start?: number;
  end?: number;
  includeTime?: boolean;
  isRange?: boolean;
  reminderId?: string;
}

export const readDateCell = (content: string): DateCell => (content ? JSON.parse(content) : {});

export function writeDateCell({ start, end, includeTime, isRange, reminderId }: DateCell): string {
  const held = {
    start,
    end,
    includeTime: includeTime || undefined,
    isRange: isRange || undefined,
    reminderId: reminderId || undefined,
  };
  const content = JSON.stringify(held);
  return content === '{}' ? '' : content;
}

/** The cell after a change, of which only the present members count. Its times may be written as in this language. */
export function changeDate(cell: DateCell, change: DateChangesetPB, locale: string): DateCell {
  const { includeTime = cell.includeTime, isRange = cell.isRange, reminderId = cell.reminderId } = change;
  if (change.clearFlag) return { includeTime: cell.includeTime, isRange: cell.isRange };
  const moment = (former: number | undefined, date: bigint | undefined, time: string | undefined) => {
    const day = date === undefined ? former : checkTime(date);
    if (day === undefined || !time || !includeTime) return day;
    return (
      atTimeOfDay(day, time, locale) ??
      refuse(ErrorCode.InvalidDateTimeFormat, "This can't be read as a time of day.")
    );
  };
  const start = moment(cell.start, change.date, change.time);
  // The editor of a range waits for an end.
  const end = isRange ? (moment(cell.end, change.endDate, change.endTime) ?? start) : undefined;
  return { start, end, includeTime, isRange, reminderId };
}

/**
 * The cell moved to a new start. A range's end goes along by as much as a clock on the wall would show, and without
 * times by whole days.
 */
export function moveDate(cell: DateCell, to: bigint): DateCell {
  const start = checkTime(to);
  if (cell.start === undefined || cell.end === undefined) return { ...cell, start };
  const moments = [dateOf(cell.end), dateOf(cell.start), dateOf(start)] as const;
  const end = cell.includeTime ? movedAlong(...moments) : momentOfDay(movedByDays(...moments));
  return { ...cell, start, end: checkTime(timeOf(end)) };
}

/** The number of a time that can be shown; refuses others. */
export function checkTime(time: bigint | number | string): number {
  const number = Number(time);
  return isTime(number) ? number : refuse(ErrorCode.InvalidParams, 'This date lies too far away.');
}
