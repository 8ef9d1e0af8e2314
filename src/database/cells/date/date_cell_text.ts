import type { DateCellDataPB } from '~proto/cell_pb.ts';

/** A date cell in words: "Sep 16, 2026 10:00 → Sep 18, 2026 12:00". Empty without a date. */
export function dateCellText(data: DateCellDataPB | undefined): string {
  if (!data?.timestamp) return '';
  const { date, time, endDate, endTime, includeTime, isRange } = data;
  const moment = (day: string, clock: string) => (includeTime ? `${day} ${clock}`.trim() : day);
  return isRange ? `${moment(date, time)} → ${moment(endDate, endTime)}`.trim() : moment(date, time);
}
