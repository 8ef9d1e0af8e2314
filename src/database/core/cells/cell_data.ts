import { fromBinary, type MessageShape } from '@bufbuild/protobuf';
import {
  type CellPB,
  ChecklistCellDataPBSchema,
  DateCellDataPBSchema,
  SelectOptionCellDataPBSchema,
  TimestampCellDataPBSchema,
  URLCellDataPBSchema,
} from '~proto/cell_pb.ts';
import { FieldType } from '~proto/field_pb.ts';

/** The message that a cell holds. Types that aren't listed hold a plain text. */
const messages = {
  [FieldType.DateTime]: DateCellDataPBSchema,
  [FieldType.SingleSelect]: SelectOptionCellDataPBSchema,
  [FieldType.MultiSelect]: SelectOptionCellDataPBSchema,
  [FieldType.URL]: URLCellDataPBSchema,
  [FieldType.Checklist]: ChecklistCellDataPBSchema,
  [FieldType.LastEditedTime]: TimestampCellDataPBSchema,
  [FieldType.CreatedTime]: TimestampCellDataPBSchema,
} as const;

type Messages = typeof messages;
export type CellDataOf<Type extends FieldType> = Type extends keyof Messages
  ? MessageShape<Messages[Type]>
  : string;

/** What a cell holds, with the type of field that it was read for. */
export interface CellData {
  readonly fieldType: FieldType;
  readonly value: CellDataOf<FieldType>;
}

const text = new TextDecoder('utf-8', { fatal: true });

/**
 * An empty cell holds an empty text, a link without any, or no message at all. Throws when the bytes are none such.
 */
export function readCellData({ fieldType = FieldType.RichText, data }: CellPB): CellData | undefined {
  const schema: Messages[keyof Messages] | undefined = messages[fieldType as keyof Messages];
  if (!schema) return { fieldType, value: text.decode(data) };
  return data.length === 0 && fieldType !== FieldType.URL
    ? undefined
    : { fieldType, value: fromBinary(schema, data) };
}

/** The cell's value for an element that shows these types of field; a value of another type is none. */
export const cellValue = <Type extends FieldType>(
  cell: CellData | undefined,
  types: readonly Type[],
): CellDataOf<Type> | undefined =>
  cell && types.includes(cell.fieldType as Type) ? (cell.value as CellDataOf<Type>) : undefined;
