/*
 * Pairs each format of dates and times with the key of its name, for the lists in which people
 * choose one. The names are keys, not texts, so they are translated only when a list is drawn.
 */
import type { TextKey } from '~/ui_kit/translations/index.ts';
import { DateFormatPB, TimeFormatPB } from '~proto/type_option_pb.ts';

/**
 * Pairs in an array, because their order is the order on the screen.
 */
export type Formats<Format> = readonly (readonly [format: Format, name: TextKey])[];

export const dateFormats: Formats<DateFormatPB> = [
  [DateFormatPB.Local, 'grid.field.dateFormatLocal'],
  [DateFormatPB.US, 'grid.field.dateFormatUS'],
  [DateFormatPB.ISO, 'grid.field.dateFormatISO'],
  [DateFormatPB.Friendly, 'grid.field.dateFormatFriendly'],
  [DateFormatPB.DayMonthYear, 'grid.field.dateFormatDayMonthYear'],
];

export const timeFormats: Formats<TimeFormatPB> = [
  [TimeFormatPB.TwelveHour, 'grid.field.timeFormatTwelveHour'],
  [TimeFormatPB.TwentyFourHour, 'grid.field.timeFormatTwentyFourHour'],
];
