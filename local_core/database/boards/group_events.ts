/*
 * Answers the requests that read and change the columns of a board. Creating, renaming and
 * deleting a column change the options of the select field behind it, while order and visibility
 * are stored for one view alone. Handlers find the view first, then its grouping field and groups,
 * and refuse bad input before they write what it concerns. Messages go out after the change, the
 * field's before those of the groups.
 */
import { moveTo as moveInList } from '~/base/move_to.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import type { Context } from '../../engine/context.ts';
import type { Handlers } from '../../engine/handlers.ts';
import { refuse } from '../../engine/refusal.ts';
import type { Store } from '../../store/store.ts';
import { postCells, postField, postRowMove } from '../announcements.ts';
import { editContent, readContent } from '../cells/cells.ts';
import type { Field } from '../fields/field.ts';
import { isSelect, newOption, optionsOf, withOptions } from '../fields/kinds/select.ts';
import { changeTypeOption, checkName } from '../fields/select_options.ts';
import { findRow, type Row } from '../rows/row.ts';
import { moveBeside, moveTo } from '../rows/row_order.ts';
import { type DatabaseView, findView } from '../views/database_view.ts';
import { openBoards, watchBoards } from './board_watch.ts';
import {
  contentInGroup,
  findGroup,
  type Group,
  groupingFieldOf,
  groupMessages,
  groupsOf,
  saveGroups,
} from './groups.ts';
import { lastInGroup } from './places.ts';

/** The groups of a select field are its options. */
export const groupEvents: Handlers = {
  // A view without a grouping field gets an empty list, not a refusal. Hidden groups are in the
  // list with their flag.
  GetGroups({ store }, { value }) {
    const view = findView(store, value);
    const field = groupingFieldOf(store, view);
    return { items: field ? groupMessages(store, view, field, groupsOf(store, view, field)) : [] };
  },

  CreateGroup(context, { viewId, name }) {
    const { store } = context;
    const view = findView(store, viewId);
    const field = groupingFieldOf(store, view);
    // The two groups of a checkbox are fixed, so only select fields get further. The return also
    // narrows the field for the lines below.
    if (!field || !isSelect(field.fieldType)) return refuseGroup();
    // The default group is among those compared, so a new option can't be called Ungrouped either.
    checkNewName(groupsOf(store, view, field), name);
    const options = optionsOf(field);
    const typeOption = withOptions(field, [...options, newOption(name, options)]);
    const postGroups = changeTypeOption(context, view, field, typeOption);
    postField(context, view, field.id);
    postGroups();
  },

  UpdateGroup(context, { viewId, groupId, name, visible }) {
    const { store } = context;
    const view = findView(store, viewId);
    const { field, group } = findGroup(store, view, groupId);
    const groups = groupsOf(store, view, field);
    if (visible !== undefined) {
      // The layout setting hides the default group.
      if (groupId === field.id) refuseGroup();
      // Saving replaces all stored groups of the view and takes their places from the list, so the
      // whole list goes in, not just the changed group.
      saveGroups(
        store,
        view,
        groups.map((each) => (each.id === groupId ? { ...each, isVisible: visible } : each)),
      );
    }
    if (name !== undefined) {
      checkIsOption(field, group);
      // The group itself is left out, so sending its present name again isn't refused as a
      // duplicate.
      checkNewName(
        groups.filter(({ id }) => id !== groupId),
        name,
      );
      const options = optionsOf(field).map((option) =>
        option.id === groupId ? { ...option, name } : option,
      );
      changeTypeOption(context, view, field, withOptions(field, options));
      postField(context, view, field.id);
      // The name belongs to the option, so every open board grouped by this field is told.
      // Visibility belongs to one view, which is why a change of that alone is posted to this view
      // only.
      for (const board of openBoards(store, view.database)) {
        if (board.field.key === field.key) postGroup(context, board.view, groupId);
      }
    } else if (visible !== undefined) postGroup(context, view, groupId);
  },

  DeleteGroup(context, { viewId, groupId }) {
    const view = findView(context.store, viewId);
    const { field, group } = findGroup(context.store, view, groupId);
    checkIsOption(field, group);
    const left = optionsOf(field).filter(({ id }) => id !== groupId);
    const postGroups = changeTypeOption(context, view, field, withOptions(field, left));
    postField(context, view, field.id);
    postGroups();
  },

  /** Posts nothing: the sender has already moved the column, and all others keep their own order. */
  MoveGroup({ store }, { viewId, fromGroupId, toGroupId }) {
    const view = findView(store, viewId);
    const { field } = findGroup(store, view, fromGroupId);
    // Called only for its refusal: an unknown target would otherwise give the index -1 below.
    findGroup(store, view, toGroupId);
    const groups = groupsOf(store, view, field);
    const indexOf = (groupId: string) => groups.findIndex(({ id }) => id === groupId);
    saveGroups(store, view, moveInList(groups, indexOf(fromGroupId), indexOf(toGroupId)));
  },

  MoveGroupRow(context, { viewId, fromRowId, fromGroupId, toRowId, toGroupId }) {
    const { store } = context;
    const view = findView(store, viewId);
    const { field, group: to } = findGroup(store, view, toGroupId);
    const { group: from } = findGroup(store, view, fromGroupId);
    const row = findRow(store, view, fromRowId);
    const target = toRowId === undefined ? undefined : findRow(store, view, toRowId);
    // Watching starts before the cell or the order changes, and the function it returns is called
    // once both are done.
    const postGroups = watchBoards(context, view, ({ key }) => (key === field.key ? [row.key] : []), true);
    const postMove = () =>
      postRowMove(context, view, row, () => {
        // Without a target the row goes behind the last one of the group, not of the whole view.
        if (!target) moveToEnd(store, view, row, to);
        else if (from.id === to.id) moveTo(store, view, row, target);
        else moveBeside(store, view, row, target, 'before');
      });
    if (from.id === to.id) postMove();
    else {
      // With several choices, a cell holding A and C that goes from A to B ends up with C and B.
      // Going to the default group empties a select cell altogether.
      editContent(context, field, row, contentInGroup(field, readContent(store, field, row), from, to));
      postCells(context, view, row, [field.id], postMove);
    }
    postGroups();
  },
};

/** Puts a row behind all others of a group. */
function moveToEnd(store: Store, view: DatabaseView, row: Row, group: Group): void {
  // An empty group gives undefined, and the row then keeps its place in the view.
  const last = lastInGroup(store, view, group.id);
  if (last !== undefined) moveBeside(store, view, row, { key: last }, 'after');
}

/**
 * Reads the group again, so the message carries the name and visibility as saved for the given
 * view.
 */
function postGroup(context: Context, view: DatabaseView, groupId: string): void {
  const { field, group } = findGroup(context.store, view, groupId);
  const updateGroups = groupMessages(context.store, view, field, [group]);
  context.post('DidUpdateNumOfGroups', view.id, { viewId: view.id, updateGroups });
}

/** Refuses the groups that aren't options: the default one, and those of a checkbox. */
function checkIsOption(field: Field, { choice }: Group): void {
  if (!choice || !isSelect(field.fieldType)) refuseGroup();
}

/**
 * Names are compared exactly, so two that differ only in case can stand side by side.
 */
function checkNewName(others: readonly Group[], name: string): void {
  checkName(name);
  if (others.some((group) => group.name === name)) {
    refuse(ErrorCode.RecordAlreadyExists, 'There is a group with this name already.');
  }
}

const refuseGroup = (): never => refuse(ErrorCode.InvalidParams, "This can't be done with this group.");
