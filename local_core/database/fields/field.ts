import { ErrorCode } from '~proto/envelope_pb.ts';
import { type FieldPB, type FieldType, FieldVisibilityPB } from '~proto/field_pb.ts';
import { refuse } from '../../engine/refusal.ts';
import type { Store } from '../../store/store.ts';
import type { DatabaseView } from '../views/database_view.ts';

/** A field as one view shows it. */
export interface Field extends Pick<FieldPB, 'id' | 'name' | 'fieldType' | 'typeOptionData' | 'width'> {
  key: number;
  isPrimary: 0 | 1;
  visibility: FieldVisibilityPB;
}

const select = `
  SELECT fields.key, fields.id, name, fields.type AS fieldType, option AS typeOptionData,
    is_primary AS isPrimary, visibility, width
  FROM view_fields
  JOIN fields ON fields.key = view_fields.field
  JOIN type_options ON type_options.field = fields.key AND type_options.type = fields.type
  WHERE view = ?`;

/** All fields in the view's order, the primary one first. */
export function fieldsOf(store: Store, view: DatabaseView): Field[] {
  return store.rows<Field>(`${select} ORDER BY place`, view.key);
}

export function findField(store: Store, view: DatabaseView, id: string): Field {
  return fieldAmong(store.rows<Field>(`${select} AND fields.id = ?`, view.key, id), id);
}

/** Deletes a field with its cells. */
export function removeField(store: Store, { key }: Pick<Field, 'key'>): void {
  store.run('DELETE FROM fields WHERE key = ?', key);
  // SQLite may give the key to a later field, which would then group these boards.
  store.run('UPDATE database_views SET grouping_field = NULL WHERE grouping_field = ?', key);
}

export function fieldAmong(fields: readonly Field[], id: string): Field {
  return (
    fields.find((field) => field.id === id) ?? refuse(ErrorCode.RecordNotFound, "This field can't be found.")
  );
}

/** The first field of the view that has one of the types; earlier types come first. */
export function firstOfType(fields: readonly Field[], types: readonly FieldType[]): Field | undefined {
  for (const type of types) {
    const field = fields.find(({ fieldType }) => fieldType === type);
    if (field) return field;
  }
  return undefined;
}

/** The members of the field's message that aren't default. */
export function fieldMessage({ id, name, fieldType, typeOptionData, width, visibility, isPrimary }: Field) {
  return {
    id,
    name,
    fieldType,
    typeOptionData,
    width,
    visibility: visibility !== FieldVisibilityPB.AlwaysHidden,
    isPrimary: isPrimary === 1,
  };
}

export const refuseField = (): never =>
  refuse(ErrorCode.FieldInvalidOperation, "This can't be done in a field of this type.");
