/*
 * Builds a grid whose fields, options and cells are given as plain texts. The fields are stored
 * first and then read back, so that the texts of each row can be turned into the stored form of
 * their field's type. Each row is made, filled and only then placed in the view.
 */
import { writeTypeOption } from '~/bridge/protocol/type_options.ts';
import { DatabaseLayoutPB } from '~proto/database_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import type { SelectOptionPB } from '~proto/type_option_pb.ts';
import type { Context } from '../engine/context.ts';
import { newId } from '../engine/ids.ts';
import { writeContent } from './cells/cells.ts';
import { fieldsOf } from './fields/field.ts';
import { fieldKinds } from './fields/field_kinds.ts';
import { addField } from './fields/new_field.ts';
import { addDatabase, addView } from './new_database.ts';
import { makeRow } from './rows/new_row.ts';
import { placeNewRow } from './rows/row_order.ts';

/** A table that comes with contents. */
export interface NewTable {
  /** The first one is the primary field. */
  readonly fields: readonly NewTableField[];
  /** What the cells of each row show, in the order of the fields. */
  readonly rows: readonly (readonly string[])[];
}

type NewTableField =
  | { readonly name: string; readonly fieldType: FieldType.RichText | FieldType.Checkbox }
  | {
      readonly name: string;
      readonly fieldType: FieldType.SingleSelect;
      readonly options: readonly Pick<SelectOptionPB, 'name' | 'color'>[];
    };

export function makeTable(context: Context, viewId: string, { fields, rows }: NewTable): void {
  const { store } = context;
  const database = addDatabase(store);
  const view = addView(store, database, viewId, DatabaseLayoutPB.Grid);
  for (const [index, { name, fieldType, ...more }] of fields.entries()) {
    const option = 'options' in more ? optionOf(more.options) : undefined;
    // The first field becomes the primary one, and an option is passed on only where there is one.
    addField(store, database, { name, fieldType, isPrimary: index === 0, ...(option && { option }) });
  }
  // Prepared once for all rows. Texts are matched to these columns by index alone, so the fields
  // have to come back in the order in which they were added.
  const columns = fieldsOf(store, view).map((field) => ({
    field,
    cells: fieldKinds[field.fieldType].cells(field, store),
  }));
  for (const texts of rows) {
    const row = makeRow(context, database);
    for (const [index, { field, cells }] of columns.entries()) {
      // A short row leaves its last cells empty: one text for three fields gives two empty texts.
      // Texts beyond the last field are ignored.
      writeContent(store, field, row, cells.fromTexts([texts[index] ?? '']));
    }
    placeNewRow(store, view, row.key, undefined);
  }
}

/**
 * Callers give names and colours only, so each option gets its id here.
 */
const optionOf = (options: readonly Pick<SelectOptionPB, 'name' | 'color'>[]) =>
  writeTypeOption(FieldType.SingleSelect, { options: options.map((option) => ({ id: newId(), ...option })) });
