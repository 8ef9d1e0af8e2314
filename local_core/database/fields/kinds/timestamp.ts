/*
 * Makes two field kinds from one factory, which differ in their type and default name. `cells`
 * reads the option and the way of writing once, and the functions it returns write each row's
 * seconds with them. The kind offers no `fromTyping`, so a time is shown but not typed.
 */
import { readTypeOption, writeTypeOption } from '~/bridge/protocol/type_options.ts';
import { TimestampCellDataPBSchema } from '~proto/cell_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { encode } from '../../../engine/encoded.ts';
import type { FieldKind } from '../field_kind.ts';
import { type DateWriting, dateText, timeText } from './date_text.ts';
import { dateWriting, outsideOfCells, usualFormats } from './date_time.ts';

type TimestampType = FieldType.LastEditedTime | FieldType.CreatedTime;

/** The cells show a time of their row. Their content is that time in seconds, and nothing is stored. */
function timestamp(fieldType: TimestampType, newName: FieldKind['newName']): FieldKind {
  const read = (typeOptionData: Uint8Array) => readTypeOption({ fieldType, typeOptionData }, fieldType)!;
  return {
    keeps: 'json',
    newName,
    // The option carries its field type inside the message as well, so the type is given twice
    // here.
    newOption: (store) =>
      writeTypeOption(fieldType, { ...usualFormats(store), includeTime: true, fieldType }),
    // Screens name the type wrongly.
    checkOption: (option) => writeTypeOption(fieldType, { ...read(option), fieldType }),
    cells: ({ typeOptionData }, store) => {
      const option = read(typeOptionData);
      const writing = dateWriting(option, store);
      const text = (content: string, writing: DateWriting) => {
        const time = Number(content);
        return dateText(time, writing) + (option.includeTime ? ` ${timeText(time, writing)}` : '');
      };
      return {
        // `BigInt` throws on a text such as "1.5", so the content has to be whole seconds.
        encode: (content) =>
          encode(TimestampCellDataPBSchema, { dateTime: text(content, writing), timestamp: BigInt(content) }),
        texts: (content) => [text(content, outsideOfCells(writing))],
        // What another type held is dropped, as the time comes from the row.
        fromTexts: () => '',
      };
    },
  };
}

export const lastEditedTime = timestamp(FieldType.LastEditedTime, (say) => say('Last edited'));
export const createdTime = timestamp(FieldType.CreatedTime, (say) => say('Created'));
