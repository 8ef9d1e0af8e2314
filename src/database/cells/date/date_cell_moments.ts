import type { DateCellDataPB } from '~proto/cell_pb.ts';

/** The moments of a date cell in words, "Sep 16, 2026 10:00": one, or both ends of a range. None without a date. */
export function dateCellMoments(data: DateCellDataPB | undefined): string[] {
  if (!data?.timestamp) return [];
  const { date, time, endDate, endTime, includeTime, isRange } = data;
  const moment = (day: string, clock: string) => (includeTime ? `${day} ${clock}`.trim() : day);
  return isRange ? [moment(date, time), moment(endDate, endTime)] : [moment(date, time)];
}
