/*
 * Makes date cells out of their stored JSON and back, in the formats of the field and the language
 * of the app. The formats are read once for a batch of cells, and then serve what is shown, what
 * is copied out and what is read in. Texts that leave a cell name the month, while those that come
 * in are read with the field's own format. A range is two such texts with an arrow between them.
 * Text from elsewhere that isn't a date leaves the cell empty, but typed text is refused.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import { readDayOfYear, readTypedDay } from '~/base/writing/read_typed_day.ts';
import { readTypeOption, writeTypeOption } from '~/bridge/protocol/type_options.ts';
import { DateCellDataPBSchema } from '~proto/cell_pb.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { DateFormatPB, type DateTypeOptionPB, type TimeFormatPB } from '~proto/type_option_pb.ts';
import { encode } from '../../../engine/encoded.ts';
import { refuse } from '../../../engine/refusal.ts';
import { appWriting } from '../../../settings/app_language.ts';
import { dateTimeSettings } from '../../../settings/settings.ts';
import type { Store } from '../../../store/store.ts';
import { type FieldKind, onlyText } from '../field_kind.ts';
import { checkTime, type DateCell, readDateCell, writeDateCell } from './date_cell.ts';
import { type DateWriting, dateText, readDateText, timeText } from './date_text.ts';

/** The content is a `DateCell` as JSON. */
export const dateTime: FieldKind = {
  keeps: 'json',
  newName: (say) => say('Date'),
  newOption: (store) => writeTypeOption(FieldType.DateTime, { ...usualFormats(store), timezoneId: '' }),
  // Reading is the whole check: its result is dropped, and the bytes go on unchanged.
  checkOption: (option) => {
    read(option);
    return option;
  },
  cells: ({ typeOptionData }, store) => {
    const writing = dateWriting(read(typeOptionData), store);
    return {
      encode: (content) => encode(DateCellDataPBSchema, dateCellMessage(readDateCell(content), writing)),
      texts: (content) => [shownText(readDateCell(content), outsideOfCells(writing))],
      // `writeDateCell` turns the empty cell into the empty string, so one unreadable text doesn't
      // stop the others of a paste.
      fromTexts: (texts) => writeDateCell(readShownText(onlyText(texts), writing) ?? {}),
      fromTyping: (text, former = '') => {
        // A typed text can't name a reminder, so the one of the former content is carried over.
        // Without this, correcting a date would lose it.
        const { reminderId } = readDateCell(former);
        const typed = readShownText(text, writing, readTypedDay);
        return typed
          ? writeDateCell({ ...typed, reminderId })
          : refuse(ErrorCode.InvalidDateTimeFormat, "This can't be read as a date.");
      },
    };
  },
  // Or a change in the copy would move or remove the reminder of the original.
  copiedContent: "json_remove(content, '$.reminderId')",
};

/** The content for a date that came as decimal seconds. */
export function dateFromSeconds(text: string): string {
  // `Number` alone would take too much: a blank text as 0, and "1e3" as 1000. "86400" gives a cell
  // with this start and neither a time nor an end.
  if (!/^\s*-?\d+\s*$/.test(text)) refuse(ErrorCode.InvalidDateTimeFormat, "This can't be read as a date.");
  return writeDateCell({ start: checkTime(text) });
}

/**
 * The type asked for is the one handed in, so there is always an option to return.
 */
const read = (typeOptionData: Uint8Array): DateTypeOptionPB =>
  readTypeOption({ fieldType: FieldType.DateTime, typeOptionData }, FieldType.DateTime)!;

/** The date and time formats of the settings. Their enums have the same numbers as those of fields. */
export function usualFormats(store: Store): { dateFormat: DateFormatPB; timeFormat: TimeFormatPB } {
  const { dateFormat, timeFormat } = dateTimeSettings(store);
  return { dateFormat: dateFormat as number, timeFormat: timeFormat as number };
}

export function dateWriting(
  { dateFormat, timeFormat }: Pick<DateTypeOptionPB, 'dateFormat' | 'timeFormat'>,
  store: Store,
): DateWriting {
  return { dateFormat, timeFormat, locale: appWriting(store) };
}

/** A day that leaves its cell as a text names its month: whoever reads "5/4/2027" elsewhere may take it for another. */
export const outsideOfCells = (writing: DateWriting): DateWriting => ({
  ...writing,
  dateFormat: DateFormatPB.Friendly,
});

function dateCellMessage(
  { start, end, includeTime = false, isRange = false, reminderId }: DateCell,
  writing: DateWriting,
): MessageInitShape<typeof DateCellDataPBSchema> {
  // Without times the text is empty but there, while a missing start or end leaves its members
  // undefined.
  const texts = (time: number) => [dateText(time, writing), includeTime ? timeText(time, writing) : ''];
  const [date, time] = start === undefined ? [] : texts(start);
  const [endDate, endTime] = end === undefined ? [] : texts(end);
  return {
    date,
    time,
    timestamp: start === undefined ? undefined : BigInt(start),
    endDate,
    endTime,
    endTimestamp: end === undefined ? undefined : BigInt(end),
    includeTime,
    isRange,
    reminderId,
  };
}

function shownText({ start, end, includeTime }: DateCell, writing: DateWriting): string {
  const text = (time: number) => dateText(time, writing) + (includeTime ? ` ${timeText(time, writing)}` : '');
  // Compared with undefined, because 0 is a time, too: the beginning of 1970.
  return [start, end].flatMap((time) => (time === undefined ? [] : text(time))).join(arrow);
}

const arrow = ' → ';

/**
 * Either the whole text is read or nothing. An arrow needs a date on both sides, and a second
 * arrow is refused. Whether the cell has times is decided by the start alone.
 */
function readShownText(text: string, writing: DateWriting, readDay = readDayOfYear): DateCell | undefined {
  const [start, end, ...more] = text.split(arrow).map((part) => readDateText(part, writing, readDay));
  if (!start || more.length > 0 || (text.includes(arrow) && !end)) return undefined;
  return { start: start.time, end: end?.time, includeTime: start.hasTime, isRange: end !== undefined };
}
