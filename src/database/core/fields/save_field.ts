/*
 * Saves one change of a field to the core: a new name goes first, then either a new type or new
 * settings. Each save waits for its turn, reads the field afresh and sends just what differs from
 * it; the first failure ends it.
 */
import { equals } from '~/base/equals.ts';
import { makeSuccess } from '~/base/result.ts';
import { takeTurns } from '~/base/take_turns.ts';
import { type CoreResult, send } from '~/bridge/dispatch.ts';
import type { FieldPB, FieldTypeResultPB } from '~proto/field_pb.ts';
import {
  type FieldChange,
  type FieldOptionValues,
  fieldOptionsToTypeOptionData,
  fieldOptionValuesFromField,
  withChange,
} from './field_option_values.ts';

export interface FieldPlace {
  readonly viewId: string;
  readonly fieldId: string;
}

/**
 * One queue for the whole module, so saves of different fields wait for each other as well.
 */
const inTurn = takeTurns();

/**
 * Stores what somebody has changed of a field, and nothing else: each change begins with the field as it is by then,
 * after the changes before it. Nothing is sent when nothing differs. Only a change of type returns something.
 */
export const saveField = (place: FieldPlace, change: FieldChange): Promise<CoreResult<Told>> =>
  inTurn(() => save(place, change));

type Told = FieldTypeResultPB | undefined;

async function save(place: FieldPlace, change: FieldChange): Promise<CoreResult<Told>> {
  const { name, type, ...settings } = change;
  // Read within the turn, so that what an earlier save stored isn't overwritten with older
  // settings.
  const field = await readField(place);
  if (field.kind === 'failure') return field;
  const { fieldType, typeOptionData } = field.value;
  if (name !== undefined && name !== field.value.name) {
    // A failure in a later step leaves the new name in place.
    const renamed = await send('UpdateField', { ...place, name });
    if (renamed.kind === 'failure') return renamed;
  }
  if (type !== undefined && type !== fieldType) return send('UpdateFieldType', { ...place, fieldType: type });

  const before = fieldOptionValuesFromField(field.value);
  const write = (values: FieldOptionValues) => fieldOptionsToTypeOptionData(values, typeOptionData);
  const changed = write(withChange(before, settings));
  // Both sides are written by the same function, so data that is merely stored in another form
  // doesn't count as a change.
  if (!changed || equals(changed, write(before))) return makeSuccess(undefined);
  const set = await send('UpdateFieldTypeOption', { ...place, typeOptionData: changed });
  return set.kind === 'failure' ? set : makeSuccess(undefined);
}

async function readField({ viewId, fieldId }: FieldPlace): Promise<CoreResult<FieldPB>> {
  const fields = await send('GetFields', { viewId, fieldIds: { items: [{ fieldId }] } });
  return fields.kind === 'failure' ? fields : makeSuccess(fields.value.items[0]!);
}
