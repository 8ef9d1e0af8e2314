/*
 * Answers requests to read or change a single cell. Each handler first resolves the ids with
 * `findCell`, and those made for one kind of field then refuse the others before they touch the
 * content. Changes go through `changeCell`, which passes the present content to a function and
 * stores what it returns, so the functions here only compute text.
 */
import type { CellIdPB } from '~proto/cell_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import type { Handlers } from '../../engine/handlers.ts';
import { appWriting } from '../../settings/app_language.ts';
import type { Store } from '../../store/store.ts';
import { findField, refuseField } from '../fields/field.ts';
import { cellsOf } from '../fields/field_kinds.ts';
import { changeTasks, readTasks, writeTasks } from '../fields/kinds/checklist.ts';
import { changeDate, readDateCell, writeDateCell } from '../fields/kinds/date_cell.ts';
import { changeChoices, choicesOf, isSelect, optionsOf } from '../fields/kinds/select.ts';
import { findRow } from '../rows/row.ts';
import { findView } from '../views/database_view.ts';
import { changeCell, readContent } from './cells.ts';

export const cellEvents: Handlers = {
  GetCell({ store }, id) {
    const { field, row } = findCell(store, id);
    const content = readContent(store, field, row);
    // A cell without content sends no data at all, rather than an encoded empty value.
    return {
      fieldId: field.id,
      rowId: row.id,
      fieldType: field.fieldType,
      data: content ? cellsOf(store, field).encode(content) : undefined,
    };
  },

  GetSelectOptionCellData({ store }, id) {
    const { field, row } = findCell(store, id);
    if (!isSelect(field.fieldType)) refuseField();
    return {
      options: [...optionsOf(field)],
      selectOptions: choicesOf(field)(readContent(store, field, row)),
    };
  },

  UpdateCell(context, { cellChangeset: text, ...id }) {
    const { view, field, row } = findCell(context.store, id);
    // A kind of field without `fromTyping` refuses typed text. Empty text never gets that far: it
    // becomes empty content, which removes the stored cell.
    const { fromTyping = refuseField } = cellsOf(context.store, field);
    changeCell(context, view, field, row, (former) => (text ? fromTyping(text, former) : ''));
  },

  UpdateDateCell(context, change) {
    const { view, field, row } = findCell(context.store, change.cellId);
    if (field.fieldType !== FieldType.DateTime) refuseField();
    changeCell(context, view, field, row, (content) =>
      writeDateCell(changeDate(readDateCell(content), change, appWriting(context.store))),
    );
  },

  UpdateChecklistCell(context, change) {
    const { view, field, row } = findCell(context.store, change);
    if (field.fieldType !== FieldType.Checklist) refuseField();
    changeCell(context, view, field, row, (content) => writeTasks(changeTasks(readTasks(content), change)));
  },

  UpdateSelectOptionCell(context, { cellIdentifier, insertOptionIds, deleteOptionIds }) {
    const { view, field, row } = findCell(context.store, cellIdentifier);
    if (!isSelect(field.fieldType)) refuseField();
    const change = { chosen: insertOptionIds, unchosen: deleteOptionIds };
    // Both lists are applied in one write, so a request that adds and removes choices is stored
    // and told of once.
    changeCell(context, view, field, row, (content) => changeChoices(field, content, change));
  },
};

/**
 * The field and the row are looked up with the view that was found, so the view comes first. A
 * request without a cell id takes the same path and ends in RecordNotFound instead of a crash.
 */
export function findCell(store: Store, id: Pick<CellIdPB, 'viewId' | 'fieldId' | 'rowId'> | undefined) {
  const view = findView(store, id?.viewId ?? '');
  const field = findField(store, view, id?.fieldId ?? '');
  const row = findRow(store, view, id?.rowId ?? '');
  return { view, field, row };
}
