import { momentOfDay, secondsOf } from '~/base/calendar_day.ts';
import { type Address, addressOf } from '~/ui_kit/stack/address.ts';
import { pushForResult } from '~/ui_kit/stack/navigation.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import { openNewRow } from '../row/open_row.ts';

const pad = (number: number, length: number) => String(number).padStart(length, '0');

/** A day as an address has it, such as 2026-09-16: the same day wherever it is read. */
const dayText = (day: Date) =>
  `${pad(day.getFullYear(), 4)}-${pad(day.getMonth() + 1, 2)}-${pad(day.getDate(), 2)}`;

export function readDay(text: string | null): Date | undefined {
  const [, year, month, date] = text?.match(/^(\d{4})-(\d\d)-(\d\d)$/)?.map(Number) ?? [];
  if (year === undefined) return undefined;
  const day = new Date(2000, 0, 1);
  day.setFullYear(year, month! - 1, date);
  return dayText(day) === text ? day : undefined;
}

export const dayAddress = (viewId: string, day: Date): Address =>
  addressOf('/calendar_events', { viewId, date: dayText(day) });

/** Opens the page of a day with all that stands on it. */
export const openDay = (viewId: string, day: Date): Promise<void> =>
  pushForResult<void>(dayAddress(viewId, day));

/** The row that makes an event on a day. */
export function eventOn({ state }: DatabaseController, day: Date) {
  const fieldId = state.layoutSetting?.calendar?.fieldId;
  const date = String(secondsOf(momentOfDay(day)));
  return fieldId ? { data: { cellDataByFieldId: { [fieldId]: date } } } : undefined;
}

/** Makes an event on a day and opens its page. Call it inside the tap's handler. */
export function addEvent(database: DatabaseController, day: Date): void {
  const event = eventOn(database, day);
  if (event) void openNewRow(database, event);
}
