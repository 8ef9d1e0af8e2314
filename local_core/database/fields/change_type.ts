import { clarifyColumn } from '~/bridge/protocol/clarify_column.ts';
import { readTypeOption, writeTypeOption } from '~/bridge/protocol/type_options.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { refuse } from '../../engine/refusal.ts';
import { appWriting } from '../../settings/app_language.ts';
import type { Store } from '../../store/store.ts';
import { timeColumns } from '../cells/cells.ts';
import type { Row } from '../rows/row.ts';
import type { DatabaseView } from '../views/database_view.ts';
import type { Field } from './field.ts';
import type { CellForm } from './field_kind.ts';
import { cellsOf, fieldKinds } from './field_kinds.ts';
import { unticked } from './kinds/checkbox.ts';
import { writeDateCell } from './kinds/date_cell.ts';
import { isSelect, newOption, optionsOf, readChoices, writeChoices } from './kinds/select.ts';
import { saveTypeOption } from './new_field.ts';
import {
  allRows,
  type CellOnceHeld,
  type Rows,
  rememberWrittenTypes,
  writtenCells,
} from './written_cells.ts';

/** Every select cell is sent with all options of its field. */
const mostOptions = 300;

/**
 * Gives a field another type, and its cells what comes nearest to what was last written there, whatever type the field
 * had then. Nothing is thrown away: what a cell has held as another type comes back with that type, unless it was
 * written since. Answers with the number of cells that said something and are empty now.
 */
export function changeType(store: Store, view: DatabaseView, field: Field, fieldType: FieldType): number {
  if (isSelect(field.fieldType)) shareOptions(store, field);
  const former = formerOption(store, field, fieldType);
  const open = takeOut(store, view, field, fieldType, former !== undefined, allRows);

  const changed = { ...field, fieldType, typeOptionData: former ?? fieldKinds[fieldType].newOption(store) };
  if (isSelect(fieldType)) {
    changed.typeOptionData =
      optionFor(store, field, changed, open) ??
      refuse(
        ErrorCode.InvalidParams,
        'This field holds more than 300 different texts, too many to choose from.',
      );
  }
  saveTypeOption(store, field.key, fieldType, changed.typeOptionData);
  store.run('UPDATE fields SET type = ? WHERE key = ?', fieldType, field.key);

  fillIn(store, changed, open, (from) => open.flatMap((cell) => (cell.field === from ? cell.content : [])));
  return countEmptied(store, field, fieldType);
}

/** At most so many cells are read to learn how a column writes its dates and numbers. */
const mostAsked = 1000;

/**
 * Converts the cell of a restored row to the type that its field has by now, as if the row had been there all the time.
 * `type` is what the field was when the row was deleted, `hasHadType` whether it had been its present type before.
 * Returns whether the field has got new options.
 */
export function turnCell(
  store: Store,
  view: DatabaseView,
  field: Field,
  { key }: Pick<Row, 'key'>,
  { type, hasHadType }: { type: FieldType; hasHadType: boolean },
): boolean {
  if (isSelect(field.fieldType)) shareOptions(store, field);
  const then = { ...field, fieldType: type, typeOptionData: formerOption(store, field, type)! };
  const cells = takeOut(store, view, then, field.fieldType, hasHadType, [key, key]);
  const option = isSelect(field.fieldType) && !isSelect(type) && optionFor(store, then, field, cells);
  const changed = option ? { ...field, typeOptionData: option } : field;
  const hasNewOptions = optionsOf(changed).length > optionsOf(field).length;
  if (hasNewOptions) saveTypeOption(store, field.key, field.fieldType, changed.typeOptionData);
  fillIn(store, changed, cells, (from) =>
    store.column(
      "SELECT content FROM former_cells WHERE field = ? AND type = ? AND content <> '' LIMIT ?",
      field.key,
      from.fieldType,
      mostAsked,
    ),
  );
  return hasNewOptions;
}

const formerOption = (store: Store, { key }: Field, type: FieldType): Uint8Array | undefined =>
  store.value('SELECT option FROM type_options WHERE field = ? AND type = ?', key, type);

/**
 * Moves cells to `former_cells`, and brings back those that are kept there under the new type. Returns what the others
 * held, to be converted: what was last written comes first.
 */
function takeOut(
  store: Store,
  view: DatabaseView,
  field: Field,
  newType: FieldType,
  hasHadType: boolean,
  rows: Rows,
): CellOnceHeld[] {
  rememberWrittenTypes(store, view, field, rows);
  // Between the select types the chosen options stay. Else a cell is converted from what was last written there, or,
  // where the new type can't read that, from what it shows now.
  const written = isSelect(field.fieldType) && isSelect(newType) ? [] : writtenCells(store, field, rows);
  // The rows' times must not fill cells that were empty as another type, also when the field has further types between.
  const showsTimes = timeColumns[field.fieldType] !== undefined;
  const isRestored = showsTimes && hasHadType;
  if (showsTimes && !isRestored) keepEmptyCells(store, view, field, newType, rows);
  const held = [...written, ...(isRestored ? [] : contentsOf(store, view, field, rows))];
  const restored = new Set(swapCells(store, field, newType, rows));
  return held.filter(({ row }) => !restored.has(row));
}

/**
 * Fills cells with what they held, converted to the field's new type. `contentsAs(from)` gives contents of the whole
 * column from when the field was `from`.
 */
function fillIn(
  store: Store,
  field: Field,
  cells: readonly CellOnceHeld[],
  contentsAs: (from: Field) => readonly string[],
): void {
  const converters = new Map<Field, (content: string) => string>();
  for (const cell of cells) {
    const convert =
      converters.get(cell.field) ?? converter(store, cell.field, field, () => contentsAs(cell.field));
    converters.set(cell.field, convert);
    const converted = convert(cell.content);
    const sql = 'INSERT OR IGNORE INTO cells (field, row, content) VALUES (?, ?, ?)';
    if (converted) store.run(sql, field.key, cell.row, converted);
  }
}

/** How many cells held something and are empty now. The rows' times aren't lost with their column. */
function countEmptied(store: Store, from: Field, to: FieldType): number {
  if (timeColumns[to] || timeColumns[from.fieldType]) return 0;
  const former = store.column<string>(
    `SELECT content FROM former_cells
     WHERE field = ?1 AND type = ?2 AND content NOT IN ('', ?3)
       AND NOT EXISTS (SELECT 1 FROM cells WHERE field = ?1 AND row = former_cells.row)`,
    from.key,
    from.fieldType,
    from.fieldType === FieldType.Checkbox ? unticked : '',
  );
  const { texts } = cellsOf(store, from);
  return former.filter((content) => texts(content).some((text) => text.trim())).length;
}

/** The two select types have the same options, also when the field has had other types between them. */
function shareOptions(store: Store, field: Field): void {
  const { SingleSelect, MultiSelect } = FieldType;
  const { options, disableColor } = readTypeOption(field, SingleSelect, MultiSelect)!;
  const other = field.fieldType === SingleSelect ? MultiSelect : SingleSelect;
  saveTypeOption(store, field.key, other, writeTypeOption(other, { options, disableColor }));
}

function contentsOf(store: Store, view: DatabaseView, field: Field, rows: Rows): CellOnceHeld[] {
  const time = timeColumns[field.fieldType];
  const cells = time
    ? store.rows<{ row: number; content: string }>(
        `SELECT key AS row, CAST(${time} AS TEXT) AS content FROM rows
         WHERE database = ? AND key BETWEEN ? AND ?`,
        view.database,
        ...rows,
      )
    : store.rows<{ row: number; content: string }>(
        'SELECT row, content FROM cells WHERE field = ? AND row BETWEEN ? AND ?',
        field.key,
        ...rows,
      );
  return cells.map((cell) => ({ ...cell, field }));
}

/** Remembers which cells held nothing under the types that the field has had. All get a content now. */
function keepEmptyCells(
  store: Store,
  view: DatabaseView,
  field: Field,
  newType: FieldType,
  rows: Rows,
): void {
  store.run(
    `INSERT OR IGNORE INTO former_cells (field, row, type, content)
     SELECT field, rows.key, type, '' FROM type_options, rows
     WHERE field = ?1 AND type NOT IN (${Object.keys(timeColumns)}) AND type <> ?3
       AND database = ?2 AND rows.key BETWEEN ?4 AND ?5
       AND NOT EXISTS (SELECT 1 FROM former_cells WHERE field = ?1 AND row = rows.key AND content <> '')`,
    field.key,
    view.database,
    newType,
    ...rows,
  );
}

/** Moves cells to `former_cells`, and brings back those kept there under the new type. Returns the rows of these. */
function swapCells(store: Store, { key, fieldType }: Field, newType: FieldType, rows: Rows): number[] {
  const asked = 'field = ? AND row BETWEEN ? AND ?';
  store.run(
    `INSERT OR REPLACE INTO former_cells (field, row, type, content)
     SELECT field, row, ?, content FROM cells WHERE ${asked}`,
    fieldType,
    key,
    ...rows,
  );
  store.run(`DELETE FROM cells WHERE ${asked}`, key, ...rows);
  store.run(
    `INSERT INTO cells (field, row, content)
     SELECT field, row, content FROM former_cells WHERE ${asked} AND type = ? AND content <> ''`,
    key,
    ...rows,
    newType,
  );
  return store.column(`SELECT row FROM former_cells WHERE ${asked} AND type = ?`, key, ...rows, newType);
}

/** The type option of a select field with an option for each text in the cells; undefined when these are too many. */
function optionFor(
  store: Store,
  from: Field,
  to: Field,
  cells: readonly CellOnceHeld[],
): Uint8Array | undefined {
  const source = isSelect(from.fieldType) ? from : to;
  const { options, disableColor } = readTypeOption(source, FieldType.SingleSelect, FieldType.MultiSelect)!;
  if (!isSelect(from.fieldType)) {
    const forms = new Map<Field, CellForm>();
    const names = new Set(options.map(({ name }) => name));
    const read = new Set<number>();
    for (const { row, content, field } of cells) {
      if (read.has(row)) continue;
      const form = forms.get(field) ?? cellsOf(store, field);
      forms.set(field, form);
      for (const text of form.texts(content)) {
        const name = text.trim();
        if (name) read.add(row);
        if (!name || names.has(name)) continue;
        if (options.length >= mostOptions) return undefined;
        names.add(name);
        options.push(newOption(name, options));
      }
    }
  }
  return writeTypeOption(to.fieldType as FieldType.SingleSelect, { options, disableColor });
}

/** Makes the function that converts a cell. The column's `contents` tell what an ambiguous date or number means. */
function converter(
  store: Store,
  from: Field,
  to: Field,
  contents: () => readonly string[],
): (content: string) => string {
  if (isSelect(from.fieldType) && isSelect(to.fieldType)) {
    const known = new Set(optionsOf(from).map(({ id }) => id));
    return to.fieldType === FieldType.MultiSelect
      ? (content) => content
      : (content) =>
          writeChoices(
            readChoices(content)
              .filter((id) => known.has(id))
              .slice(0, 1),
          );
  }
  if (timeColumns[from.fieldType] && to.fieldType === FieldType.DateTime) {
    return (content) => writeDateCell({ start: Number(content), includeTime: true });
  }
  const { texts } = cellsOf(store, from);
  const { fromTexts } = cellsOf(store, to);
  const clarify = clarifyColumn(to, () => contents().flatMap(texts), appWriting(store));
  return (content) =>
    fromTexts(
      texts(content)
        .filter((text) => text.trim())
        .map(clarify),
    );
}
