/*
 * Draws the cell components on made-up data, so that their looks can be compared without a stored
 * database. One list of cell data feeds the page: the fields are derived from it, each with its
 * index as its id, and databaseOf turns that id back into an index when a cell asks for its data.
 * The same fields are drawn once over the full list and once over an empty one, in each editable
 * style and as cards.
 */
import { create } from '@bufbuild/protobuf';
import { Sample } from '~/ui_kit/gallery/sample.tsx';
import {
  ChecklistCellDataPBSchema,
  DateCellDataPBSchema,
  SelectOptionCellDataPBSchema,
  TimestampCellDataPBSchema,
  URLCellDataPBSchema,
} from '~proto/cell_pb.ts';
import { FieldPBSchema, FieldType } from '~proto/field_pb.ts';
import { RowMetaPBSchema } from '~proto/row_pb.ts';
import { SelectOptionColorPB } from '~proto/type_option_pb.ts';
import type { CellData } from '../core/cells/cell_data.ts';
import type { DatabaseController } from '../core/database_controller.ts';
import type { FieldInfo } from '../core/fields/field_info.ts';
import { rowOf } from '../core/rows/row_list.ts';
import { CardCell } from './card_cell.tsx';
import type { EditableCellStyle } from './cell_kind.ts';
import { EditableCell } from './editable_cell.tsx';
import { MobileRowDetailProperty } from './mobile_row_detail_property.tsx';

/**
 * Names serve as ids, too, so they have to differ. The colours are matched by position: a fourth
 * name needs a fourth colour, or its option gets undefined in spite of the exclamation mark.
 */
const options = ['Studio', 'Light', 'Paint'].map((name, index) => ({
  id: name,
  name,
  color: [SelectOptionColorPB.Aqua, SelectOptionColorPB.Yellow, SelectOptionColorPB.LightPink][index]!,
}));
/**
 * The timestamp is a bigint because that is how protobuf-es holds 64-bit integers.
 */
const date = { date: 'Sep 16, 2026', time: '10:00', timestamp: 1n, includeTime: true, reminderId: 'bell' };
/**
 * The position matters: it becomes the field's id, the first entry becomes the primary field, and
 * the entries 1 to 3 (multi-select, date and number) are those shown as MobileRowDetailProperty. A
 * new entry is best put at the end.
 */
const full: readonly CellData[] = [
  { fieldType: FieldType.RichText, value: 'Order desk lamps' },
  {
    fieldType: FieldType.MultiSelect,
    value: create(SelectOptionCellDataPBSchema, { selectOptions: options.slice(0, 2) }),
  },
  { fieldType: FieldType.DateTime, value: create(DateCellDataPBSchema, date) },
  { fieldType: FieldType.Number, value: '€354.00' },
  {
    fieldType: FieldType.Checklist,
    value: create(ChecklistCellDataPBSchema, {
      options,
      selectedOptions: options.slice(1),
      percentage: 2 / 3,
    }),
  },
  { fieldType: FieldType.Checkbox, value: 'Yes' },
  { fieldType: FieldType.URL, value: create(URLCellDataPBSchema, { content: 'example.com/lamps' }) },
  {
    fieldType: FieldType.CreatedTime,
    value: create(TimestampCellDataPBSchema, { dateTime: 'Sep 1, 2026 09:12' }),
  },
];

/** Holds the samples, and stores nothing. */
const databaseOf = (cells: readonly CellData[]) =>
  ({
    cells: {
      // The data never changes, so no listener is called, and the function that unsubscribes has
      // nothing to undo.
      subscribe: () => () => {},
      // Field '3' reads cells[3], the number. With the empty list the same lookup gives undefined,
      // and that makes the empty samples.
      get: ({ fieldId }: { fieldId: string }) => cells[Number(fieldId)],
      save: () => Promise.resolve({ kind: 'success' }),
    },
  }) as unknown as DatabaseController;

/**
 * FieldType is a numeric enum, so indexing it with a value gives back the member's name, which
 * labels the field.
 */
const fields = full.map(
  ({ fieldType }, index): FieldInfo => ({
    field: create(FieldPBSchema, {
      id: `${index}`,
      name: FieldType[fieldType],
      fieldType,
      isPrimary: index === 0,
    }),
    fieldSettings: undefined,
    isGroupField: false,
    hasFilter: false,
    hasSort: false,
  }),
);
/**
 * One row is enough for the page, since the lookup above goes by the field's id alone.
 */
const row = rowOf(create(RowMetaPBSchema, { id: 'row', icon: '💡' }));

const styles: readonly EditableCellStyle[] = [
  'mobileGrid',
  'mobileRowDetail',
  'desktopGrid',
  'desktopRowDetail',
];

/**
 * A minimum of 0 lets the column be narrower than its content, so a long value can't push it
 * beyond the 156 pixels around it.
 */
const oneColumn = { display: 'grid', gridTemplateColumns: 'minmax(0, 1fr)' };

/**
 * Where full and empty stand side by side, the number of cells is the React key: 8 for the one, 0
 * for the other.
 */
export default function Cells() {
  return (
    <>
      {styles.map((style) => (
        <Sample key={style} name={`EditableCell, ${style}: full and empty`}>
          {[full, []].map((cells) => (
            <div key={cells.length} style={{ ...oneColumn, gap: 8, inlineSize: 156 }}>
              {fields.map((field) => (
                <div key={field.field.id} style={{ ...oneColumn, minBlockSize: 46 }}>
                  <EditableCell database={databaseOf(cells)} row={row} field={field} style={style} />
                </div>
              ))}
            </div>
          ))}
        </Sample>
      ))}
      <Sample name="MobileRowDetailProperty">
        <div style={{ display: 'grid', gap: 22, flex: 1 }}>
          {fields.slice(1, 4).map((field) => (
            <MobileRowDetailProperty
              key={field.field.id}
              database={databaseOf(full)}
              row={row}
              field={field}
            />
          ))}
        </div>
      </Sample>
      <Sample name="CardCell: full and empty">
        {[full, []].map((cells) => (
          <div key={cells.length} style={{ display: 'grid', gap: 6, inlineSize: 156 }}>
            {fields.map((field) => (
              <CardCell key={field.field.id} database={databaseOf(cells)} row={row} field={field} />
            ))}
          </div>
        ))}
      </Sample>
    </>
  );
}
