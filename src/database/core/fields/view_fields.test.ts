/*
 * Checks that reported changes of filters and sorts turn a view's lists into what screens get.
 * Each step gives a changeset to a function that returns a new view, so several cases can start
 * from the same one without disturbing each other.
 */
import { create } from '@bufbuild/protobuf';
import { expect, test } from 'vitest';
import { FieldPBSchema, FieldType } from '~proto/field_pb.ts';
import {
  FilterChangesetNotificationPBSchema,
  SortChangesetNotificationPBSchema,
} from '~proto/filter_sort_group_pb.ts';
import {
  changeFilters,
  changeSorts,
  fieldInfosOf,
  filterInfosOf,
  noFields,
  sortInfosOf,
  type ViewFields,
} from './view_fields.ts';

const name = create(FieldPBSchema, { id: 'name' });
const cost = create(FieldPBSchema, { id: 'cost', fieldType: FieldType.Number });
const view: ViewFields = { ...noFields, fields: [name, cost] };
/**
 * Neither this nor the name field states a type, so both have the default one and match.
 */
const onName = { id: 'a', fieldId: 'name' };
const onCost = { id: 'b', fieldId: 'cost', fieldType: FieldType.Number };

test('filters come, change and go, and count while their field is there and of their type', () => {
  const change = (changed: ViewFields, changes: object) =>
    changeFilters(changed, create(FilterChangesetNotificationPBSchema, changes));
  const shown = (shownView: ViewFields) => {
    const fields = fieldInfosOf(shownView, []);
    const filters = filterInfosOf(shownView, fields, []).map(({ filter }) => filter.id);
    return [
      filters.join(),
      fields
        .filter(({ hasFilter }) => hasFilter)
        .map(({ field }) => field.id)
        .join(),
    ];
  };
  // The second insert of a finds its id in the list already and is dropped.
  const both = change(view, { insertFilters: [onName, onCost, onName] });
  expect(shown(both)).toEqual(['a,b', 'name,cost']);
  const retyped = { ...onCost, fieldType: FieldType.Checkbox };
  // Filter b stays in the view's list, but it is for a checkbox while cost is a number, so it
  // doesn't count.
  expect(shown(change(both, { updateFilters: [{ filterId: 'b', filter: retyped }] }))).toEqual(['a', 'name']);
  // An update that carries no filter takes out the one with that id.
  expect(shown(change(both, { updateFilters: [{ filterId: 'a' }] }))).toEqual(['b', 'cost']);
  expect(shown(change(both, { deleteFilters: [onCost] }))).toEqual(['a', 'name']);
});

test('sorts keep the order that the core gives them', () => {
  const change = (changed: ViewFields, changes: object) =>
    changeSorts(changed, create(SortChangesetNotificationPBSchema, changes));
  const shown = (shownView: ViewFields) =>
    sortInfosOf(shownView, fieldInfosOf(shownView, []), []).map(({ sort }) => `${sort.id}${sort.condition}`);
  const first = change(view, { insertSorts: [{ sort: onName, index: 0 }] });
  const both = change(first, { insertSorts: [{ sort: onCost, index: 0 }] });
  // Index 0 puts b before a; the 0 after each id is the condition, which isn't set here.
  expect(shown(both)).toEqual(['b0', 'a0']);
  // An updated sort is replaced where it stands, so b stays first.
  expect(shown(change(both, { updateSorts: [{ ...onCost, condition: 1 }] }))).toEqual(['b1', 'a0']);
  expect(shown(change(both, { deleteSorts: [onCost] }))).toEqual(['a0']);
});
