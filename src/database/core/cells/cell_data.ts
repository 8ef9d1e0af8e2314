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

/** What a cell holds, with the type of field that it was read for. Without a value it is empty, and so is an empty text. */
export interface CellData<Type extends FieldType = FieldType> {
  readonly fieldType: Type;
  readonly value: CellDataOf<Type> | undefined;
}

/** Stands for a cell's content until that has been read. A change that depends on the content has to wait for it. */
export const unread = Symbol('unread');
export type Unread = typeof unread;

const text = new TextDecoder('utf-8', { fatal: true });

/** Throws when the bytes are no cell's. */
export function readCellData({ fieldType = FieldType.RichText, data }: CellPB): CellData {
  const schema: Messages[keyof Messages] | undefined = messages[fieldType as keyof Messages];
  if (!schema) return { fieldType, value: text.decode(data) };
  // A link without an address is one, too.
  const isEmpty = data.length === 0 && fieldType !== FieldType.URL;
  return { fieldType, value: isEmpty ? undefined : fromBinary(schema, data) };
}

/** The cell's value, for code that handles these types of field. `unread` when the cell was read for another type. */
export const cellValue = <Type extends FieldType>(
  cell: CellData | Unread,
  types: readonly Type[],
): CellDataOf<Type> | undefined | Unread =>
  cell !== unread && types.includes(cell.fieldType as Type)
    ? (cell.value as CellDataOf<Type> | undefined)
    : unread;

/** For code that only shows the value: there an unread cell looks like an empty one. */
export const ifRead = <Value>(value: Value | Unread): Value | undefined =>
  value === unread ? undefined : value;
