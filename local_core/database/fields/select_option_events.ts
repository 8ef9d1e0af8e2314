/*
 * Answers the events that suggest, store and delete options of a select field. Both storing events
 * build the complete new list, let `withOptions` put it into the type option and hand that to
 * `changeTypeOption`, which saves it. The function they get back is called last, after the field
 * and any changed cell are posted.
 */
import { create } from '@bufbuild/protobuf';
import { SelectOptionPBSchema } from '~proto/type_option_pb.ts';
import type { Handlers } from '../../engine/handlers.ts';
import { newId } from '../../engine/ids.ts';
import type { Store } from '../../store/store.ts';
import { postCells, postField } from '../announcements.ts';
import { editContent, readContent } from '../cells/cells.ts';
import { findRow } from '../rows/row.ts';
import { type DatabaseView, findView } from '../views/database_view.ts';
import { type Field, findField, refuseField } from './field.ts';
import {
  changeChoices,
  isSelect,
  newOption,
  optionsOf,
  refuseSameName,
  withOptions,
} from './kinds/select.ts';
import { changeTypeOption, checkName } from './select_options.ts';

export const selectOptionEvents: Handlers = {
  /** Only thinks it up: the screen stores it with the next event. */
  CreateSelectOption({ store }, { viewId, fieldId, optionName }) {
    const { field } = findSelectField(store, viewId, fieldId);
    const options = optionsOf(field);
    // Names are compared exactly, so "Done" and "done" are two options. A name that exists gives
    // the option with its present id.
    return options.find(({ name }) => name === optionName) ?? newOption(checkName(optionName), options);
  },

  InsertOrUpdateSelectOption(context, { viewId, fieldId, rowId, items }) {
    const { store } = context;
    const { view, field } = findSelectField(store, viewId, fieldId);
    const row = rowId ? findRow(store, view, rowId) : undefined;
    // A known id keeps its position in the map when it is set again, and a new one goes to the
    // end, so the order of options survives.
    const options = new Map(optionsOf(field).map((option) => [option.id, option]));
    const inserted: string[] = [];
    for (const { id, name, color } of items) {
      const known = options.get(id);
      const option = create(SelectOptionPBSchema, { id: id || newId(), name: name || known?.name, color });
      if (!known) inserted.push(option.id);
      // An item with neither a name of its own nor a known one has an empty name by now, and is
      // refused here.
      checkName(option.name);
      // Options that keep their name aren't compared, so those that are already alike can still
      // change their colour.
      if (known && known.name !== option.name) refuseSameName(option, options.values());
      options.set(option.id, option);
    }

    const typeOptionData = withOptions(field, [...options.values()]);
    const isChosen = row && inserted.length > 0;
    // The row's key is passed along because its cell changes only below, after the boards' watch
    // has begun.
    const postGroups = changeTypeOption(context, view, field, typeOptionData, isChosen ? row.key : undefined);
    if (isChosen) {
      const present = readContent(store, field, row);
      // `changeChoices` drops ids that the field doesn't know, so it needs the new type option.
      // With "a" and "b" inserted, a multiselect holding "x" gets x, a, b; a single select keeps
      // only "b".
      const content = changeChoices({ ...field, typeOptionData }, present, { chosen: inserted });
      editContent(context, field, row, content);
    }
    postField(context, view, field.id);
    if (isChosen) postCells(context, view, row, [field.id]);
    postGroups();
  },

  DeleteSelectOption(context, { viewId, fieldId, items }) {
    const { view, field } = findSelectField(context.store, viewId, fieldId);
    const deleted = items.map(({ id }) => id);
    const left = optionsOf(field).filter(({ id }) => !deleted.includes(id));
    const postGroups = changeTypeOption(context, view, field, withOptions(field, left));
    postField(context, view, field.id);
    postGroups();
  },
};

function findSelectField(
  store: Store,
  viewId: string,
  fieldId: string,
): { view: DatabaseView; field: Field } {
  const view = findView(store, viewId);
  const field = findField(store, view, fieldId);
  return isSelect(field.fieldType) ? { view, field } : refuseField();
}
