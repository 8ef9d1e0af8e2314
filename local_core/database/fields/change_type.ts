import { clarifyColumn } from '~/bridge/protocol/clarify_column.ts';
import { readTypeOption, writeTypeOption } from '~/bridge/protocol/type_options.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { refuse } from '../../engine/refusal.ts';
import { appWriting } from '../../settings/app_language.ts';
import type { Store } from '../../store/store.ts';
import { timeColumns } from '../cells/cells.ts';
import type { DatabaseView } from '../views/database_view.ts';
import type { Field } from './field.ts';
import type { CellForm } from './field_kind.ts';
import { cellsOf, fieldKinds } from './field_kinds.ts';
import { unticked } from './kinds/checkbox.ts';
import { writeDateCell } from './kinds/date_cell.ts';
import { isSelect, newOption, optionsOf, readChoices, writeChoices } from './kinds/select.ts';
import { saveTypeOption } from './new_field.ts';
import { type CellOnceHeld, rememberWrittenTypes, writtenCells } from './written_cells.ts';

/** Every select cell is sent with all options of its field. */
const mostOptions = 300;

/**
 * Gives a field another type, and its cells what comes nearest to what was last written there, whatever type the field
 * had then. Nothing is thrown away: what a cell has held as another type comes back with that type, unless it was
 * written since. Answers with the number of cells that said something and are empty now.
 */
export function changeType(store: Store, view: DatabaseView, field: Field, fieldType: FieldType): number {
  if (isSelect(field.fieldType)) shareOptions(store, field);
  const former = store.value<Uint8Array>(
    'SELECT option FROM type_options WHERE field = ? AND type = ?',
    field.key,
    fieldType,
  );
  rememberWrittenTypes(store, view, field);
  // Between the select types the choices themselves go over. What can't be read as it was written is taken as it shows.
  const written = isSelect(field.fieldType) && isSelect(fieldType) ? [] : writtenCells(store, field);
  // The times of the rows aren't written into cells that were empty before, nor do they stay there by a detour.
  const showsTimes = timeColumns[field.fieldType] !== undefined;
  const isRestored = showsTimes && former !== undefined;
  if (showsTimes && !isRestored) keepEmptyCells(store, view, field);
  const held = [...written, ...(isRestored ? [] : contentsOf(store, view, field))];
  const restored = new Set(swapCells(store, field, fieldType));
  const open = held.filter(({ row }) => !restored.has(row));

  const changed = { ...field, fieldType, typeOptionData: former ?? fieldKinds[fieldType].newOption(store) };
  if (isSelect(fieldType)) changed.typeOptionData = optionFor(store, field, changed, open);
  saveTypeOption(store, field.key, fieldType, changed.typeOptionData);
  store.run('UPDATE fields SET type = ? WHERE key = ?', fieldType, field.key);

  const converters = new Map<Field, (content: string) => string>();
  for (const cell of open) {
    const convert = converters.get(cell.field) ?? converter(store, cell.field, changed, open);
    converters.set(cell.field, convert);
    const converted = convert(cell.content);
    const sql = 'INSERT OR IGNORE INTO cells (field, row, content) VALUES (?, ?, ?)';
    if (converted) store.run(sql, field.key, cell.row, converted);
  }
  return countEmptied(store, field, fieldType);
}

/** A box without a tick says "No", and the times of the rows are no words that could be missed. */
function countEmptied(store: Store, from: Field, to: FieldType): number {
  if (to === FieldType.Checkbox || timeColumns[to] || timeColumns[from.fieldType]) return 0;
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

function contentsOf(store: Store, view: DatabaseView, field: Field): CellOnceHeld[] {
  const time = timeColumns[field.fieldType];
  const cells = time
    ? store.rows<{ row: number; content: string }>(
        `SELECT key AS row, CAST(${time} AS TEXT) AS content FROM rows WHERE database = ?`,
        view.database,
      )
    : store.rows<{ row: number; content: string }>(
        'SELECT row, content FROM cells WHERE field = ?',
        field.key,
      );
  return cells.map((cell) => ({ ...cell, field }));
}

/** Remembers which cells held nothing under the types that the field has had. All get a content now. */
function keepEmptyCells(store: Store, view: DatabaseView, field: Field): void {
  store.run(
    `INSERT OR IGNORE INTO former_cells (field, row, type, content)
     SELECT field, rows.key, type, '' FROM type_options, rows
     WHERE field = ?1 AND type NOT IN (${Object.keys(timeColumns)}) AND database = ?2
       AND NOT EXISTS (SELECT 1 FROM former_cells WHERE field = ?1 AND row = rows.key AND content <> '')`,
    field.key,
    view.database,
  );
}

/** Puts the cells aside, and those back that were put aside under the new type. Gives the rows of these. */
function swapCells(store: Store, { key, fieldType }: Field, newType: FieldType): number[] {
  store.run(
    `INSERT OR REPLACE INTO former_cells (field, row, type, content)
     SELECT field, row, ?, content FROM cells WHERE field = ?`,
    fieldType,
    key,
  );
  store.run('DELETE FROM cells WHERE field = ?', key);
  store.run(
    `INSERT INTO cells (field, row, content)
     SELECT field, row, content FROM former_cells WHERE field = ? AND type = ? AND content <> ''`,
    key,
    newType,
  );
  return store.column('SELECT row FROM former_cells WHERE field = ? AND type = ?', key, newType);
}

/** The type option of a field that becomes a select field, with an option for each text in its cells. */
function optionFor(store: Store, from: Field, to: Field, cells: readonly CellOnceHeld[]): Uint8Array {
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
        if (options.length >= mostOptions) {
          refuse(
            ErrorCode.InvalidParams,
            'This field holds more than 300 different texts, too many to choose from.',
          );
        }
        names.add(name);
        options.push(newOption(name, options));
      }
    }
  }
  return writeTypeOption(to.fieldType as FieldType.SingleSelect, { options, disableColor });
}

/** What one of the cells leaves open, others may tell. */
function converter(
  store: Store,
  from: Field,
  to: Field,
  cells: readonly CellOnceHeld[],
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
  const allTexts = () => cells.flatMap(({ field, content }) => (field === from ? texts(content) : []));
  const clarify = clarifyColumn(to, allTexts, appWriting(store));
  return (content) =>
    fromTexts(
      texts(content)
        .filter((text) => text.trim())
        .map(clarify),
    );
}
