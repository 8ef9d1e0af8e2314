/*
 * Ties each type of field to the kind that knows its cells and options, so that other code can go
 * by a field's type without knowing the kinds. Type options from screens pass through checkOption
 * here, which turns reading errors into refusals.
 */
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { Refusal, refuse } from '../../engine/refusal.ts';
import type { Store } from '../../store/store.ts';
import type { Field } from './field.ts';
import type { CellForm, FieldKind } from './field_kind.ts';
import { checkbox } from './kinds/checkbox.ts';
import { checklist } from './kinds/checklist.ts';
import { dateTime } from './kinds/date_time.ts';
import { number } from './kinds/number.ts';
import { richText } from './kinds/rich_text.ts';
import { multiSelect, singleSelect } from './kinds/select.ts';
import { createdTime, lastEditedTime } from './kinds/timestamp.ts';
import { url } from './kinds/url.ts';

/**
 * The Record type makes a missing entry a compile error when FieldType gains a member. Object keys
 * are strings, which is why typesKeeping turns them back into numbers.
 */
export const fieldKinds: Record<FieldType, FieldKind> = {
  [FieldType.RichText]: richText,
  [FieldType.Number]: number,
  [FieldType.DateTime]: dateTime,
  [FieldType.SingleSelect]: singleSelect,
  [FieldType.MultiSelect]: multiSelect,
  [FieldType.Checkbox]: checkbox,
  [FieldType.URL]: url,
  [FieldType.Checklist]: checklist,
  [FieldType.LastEditedTime]: lastEditedTime,
  [FieldType.CreatedTime]: createdTime,
};

/** The types of field whose cells keep such contents. */
export const typesKeeping = (...contents: readonly FieldKind['keeps'][]): FieldType[] =>
  Object.keys(fieldKinds)
    .map(Number)
    .filter((type: FieldType) => contents.includes(fieldKinds[type].keeps));

/**
 * Goes by the type that this field object holds, so an object read before a change of type still
 * gives the former ways.
 */
export const cellsOf = (store: Store, field: Field): CellForm =>
  fieldKinds[field.fieldType].cells(field, store);

/** A type option from a screen, made sound. `former` is the one that it replaces. */
export function checkOption(fieldType: FieldType, option: Uint8Array, former?: Uint8Array): Uint8Array {
  try {
    return fieldKinds[fieldType].checkOption(option, former);
  } catch (error) {
    // A kind's own refusal keeps its code and message. Whatever else is thrown counts as an
    // unreadable option.
    if (error instanceof Refusal) throw error;
    return refuse(ErrorCode.ProtobufSerde, "The settings of this field couldn't be read.");
  }
}
