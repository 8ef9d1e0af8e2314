/*
 * Checks by chance that notifications alone keep two open views, a board and a grid, equal to what
 * a fresh reading gives. A Mirror holds the state of one view and changes it by each notification
 * it hears. The table of edits turns random choices into requests to the core, built from what the
 * mirrors show at that moment. After each edit the test hands the posted notifications to both
 * mirrors in their order, then compares each with a new reading. An error in one step would
 * therefore show before the next one begins.
 */
import { expect, it } from 'vitest';
import { moveTo } from '~/base/move_to.ts';
import { fc } from '~/base/testing/chance.ts';
import { writeTypeOption } from '~/bridge/protocol/type_options.ts';
import { type FieldPB, FieldType } from '~proto/field_pb.ts';
import type { GroupPB } from '~proto/filter_sort_group_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import type { RowMetaPB } from '~proto/row_pb.ts';
import type { Notification } from '../testing/core_client.ts';
import type { TestCore } from '../testing/test_core.ts';
import { TestTable } from './testing/test_table.ts';

/** What a screen keeps of a view. After its first reading it learns of changes by notifications alone. */
class Mirror {
  readonly viewId: string;
  fields: FieldPB[] = [];
  rows: RowMetaPB[] = [];
  groups: GroupPB[] = [];

  constructor(viewId: string) {
    this.viewId = viewId;
  }

  /**
   * The database is read first, because that can give a board another field to group by, and the
   * fields and groups read after it must include this field.
   */
  static async read(core: TestCore, viewId: string): Promise<Mirror> {
    const mirror = new Mirror(viewId);
    mirror.rows = (await core.send('GetDatabase', { value: viewId })).rows;
    mirror.fields = (await core.send('GetFields', { viewId })).items;
    mirror.groups = (await core.send('GetGroups', { value: viewId })).items;
    return mirror;
  }

  hear({ kind, id, payload }: Notification): void {
    // Changes within a group come under the id of the group and not of the view, so the group is
    // looked up before the view's own id is compared.
    const group = this.groups.find(({ groupId }) => groupId === id);
    if (kind === 'DidUpdateGroupRow' && group) {
      const { deletedRows, insertedRows, updatedRows } = payload as Notification<typeof kind>['payload'];
      // Deletions go first, then insertions one by one, then replacements: each index counts in
      // the list as the steps before have left it. With A, B, C, a deleted A and an X inserted at
      // 1, the rows become B, C and then B, X, C. Inserting first would give X another neighbour.
      group.rows = group.rows.filter((row) => !deletedRows.includes(row.id));
      for (const { rowMeta, index } of insertedRows) group.rows.splice(index!, 0, rowMeta!);
      group.rows = replaced(group.rows, updatedRows, (row) => row.id);
    }
    // Both mirrors hear every notification, so each has to pass over those that belong to the
    // other view.
    if (id !== this.viewId) return;
    switch (kind) {
      case 'DidUpdateFields': {
        const { deletedFields, insertedFields, updatedFields } = payload as Notification<
          typeof kind
        >['payload'];
        const deleted = deletedFields.map(({ fieldId }) => fieldId);
        this.fields = this.fields.filter((field) => !deleted.includes(field.id));
        for (const { field, index } of insertedFields) this.fields.splice(index, 0, field!);
        this.fields = replaced(this.fields, updatedFields, (field) => field.id);
        break;
      }
      case 'DidUpdateViewRows': {
        const { deletedRows, insertedRows, updatedRows } = payload as Notification<typeof kind>['payload'];
        this.rows = this.rows.filter((row) => !deletedRows.includes(row.id));
        for (const { rowMeta, index } of insertedRows) this.rows.splice(index!, 0, rowMeta!);
        // An update without a meta changes nothing that is kept here and drops out.
        const metas = updatedRows.flatMap(({ rowMeta }) => rowMeta ?? []);
        this.rows = replaced(this.rows, metas, (row) => row.id);
        break;
      }
      case 'DidReorderSingleRow': {
        const { rowId, oldIndex, newIndex } = payload as Notification<typeof kind>['payload'];
        // The old index must point to the moved row already. A mirror that is out of step fails
        // here, at the cause, and not only in the comparison afterwards.
        expect(this.rows[oldIndex]!.id).toBe(rowId);
        this.rows = moveTo(this.rows, oldIndex, newIndex);
        break;
      }
      case 'DidUpdateNumOfGroups': {
        const { deletedGroups, insertedGroups, updateGroups } = payload as Notification<
          typeof kind
        >['payload'];
        this.groups = this.groups.filter((each) => !deletedGroups.includes(each.groupId));
        for (const { group, index } of insertedGroups) this.groups.splice(index, 0, group!);
        // A changed group is replaced as a whole, with its rows, but keeps its place among the
        // columns.
        this.groups = replaced(this.groups, updateGroups, (each) => each.groupId);
        break;
      }
      case 'DidGroupByField':
        this.groups = (payload as Notification<typeof kind>['payload']).initialGroups;
        break;
    }
  }
}

/**
 * Keeps the order and the length of the list. A changed item whose id isn't in the list is
 * ignored, so an update can't bring in what was never inserted.
 */
const replaced = <Item>(items: Item[], changed: readonly Item[], idOf: (item: Item) => string) =>
  items.map((item) => changed.find((each) => idOf(each) === idOf(item)) ?? item);

/**
 * Hides TypeScript's own Pick within this module. An empty list gives undefined in spite of the
 * type, which is why edits test the result or the length of the list.
 */
type Pick = <Item>(items: readonly Item[]) => Item;
/**
 * Undefined stands for an edit that has nothing to work on. The step then sends nothing, and the
 * comparison still follows.
 */
type Edit = (core: TestCore, board: Mirror, grid: Mirror, pick: Pick) => Promise<unknown> | undefined;

const viewIdOf = (pick: Pick) => pick(['board', 'grid']);
/** The field that groups the board. */
const groupingField = ({ fields, groups }: Mirror) => fields.find(({ id }) => id === groups[0]!.fieldId)!;
/**
 * Without the default group, the ids of the groups serve as the ids of the options in the requests
 * below.
 */
const optionsOf = ({ groups }: Mirror) => groups.filter(({ isDefault }) => !isDefault);

/**
 * The test draws the names from the keys, so a new entry takes part without further changes.
 */
const edits: Record<string, Edit> = {
  createRow: (core, board, grid, pick) => {
    const viewId = viewIdOf(pick);
    const rowPosition = { position: pick([0, 1, 2, 3]), objectId: pick(grid.rows)?.id };
    // Positions 2 and 3 need a row to refer to, which an empty table doesn't have.
    if (!rowPosition.objectId && rowPosition.position > 1) return undefined;
    const groupId = viewId === 'board' ? pick([undefined, ...board.groups])?.groupId : undefined;
    return core.send('CreateRow', { viewId, rowPosition, groupId });
  },
  // The limit keeps the table small, as every step reads both views again.
  duplicateRow: (core, _, { rows }, pick) =>
    rows.length && rows.length < 30
      ? core.send('DuplicateRow', { viewId: viewIdOf(pick), rowId: pick(rows).id })
      : undefined,
  deleteRow: (core, _, { rows }, pick) =>
    rows.length ? core.send('DeleteRow', { viewId: viewIdOf(pick), rowId: pick(rows).id }) : undefined,
  restoreRow: (core, _board, _grid, pick) => {
    // Asks the core's own temporary table, since no view shows which rows can still come back.
    const rowId = pick(core.core.store!.column('SELECT id FROM deleted_rows'));
    return rowId ? core.send('RestoreRow', { viewId: viewIdOf(pick), rowId }) : undefined;
  },
  // Both rows are drawn independently, so a row may also be moved onto itself.
  moveRow: (core, _, { rows }, pick) =>
    rows.length
      ? core.send('MoveRow', { viewId: viewIdOf(pick), fromRowId: pick(rows).id, toRowId: pick(rows).id })
      : undefined,
  moveCard: (core, { groups }, _, pick) => {
    const from = pick(groups.filter(({ rows }) => rows.length > 0));
    if (!from) return undefined;
    // The target may be an empty group or the one that the card is in already. Without a target
    // row the request names the group alone.
    const to = pick(groups);
    return core.send('MoveGroupRow', {
      viewId: 'board',
      fromRowId: pick(from.rows).id,
      fromGroupId: from.groupId,
      toGroupId: to.groupId,
      toRowId: pick([undefined, ...to.rows])?.id,
    });
  },
  changeMeta: (core, _, { rows }, pick) =>
    rows.length
      ? core.send('UpdateRowMeta', { viewId: viewIdOf(pick), id: pick(rows).id, iconUrl: pick(['', '🐈']) })
      : undefined,
  choose: (core, board, { rows }, pick) => {
    const { id: fieldId, fieldType } = groupingField(board);
    if (!rows.length || fieldType === FieldType.Checkbox) return undefined;
    const ids = optionsOf(board).map(({ groupId }) => groupId);
    return core.send('UpdateSelectOptionCell', {
      cellIdentifier: { viewId: viewIdOf(pick), fieldId, rowId: pick(rows).id },
      insertOptionIds: ids.filter(() => pick([true, false])),
      deleteOptionIds: ids.filter(() => pick([true, false])),
    });
  },
  changeOptions: (core, board, _, pick) => {
    const { id: fieldId, fieldType } = groupingField(board);
    if (fieldType !== FieldType.SingleSelect && fieldType !== FieldType.MultiSelect) return undefined;
    // Options may come back that were deleted before.
    const ids = ['a', 'b', 'c', ...optionsOf(board).map(({ groupId }) => groupId)];
    // An id that is a current option too stands twice in the list, as in a, b, c, a. Both may be
    // sent, even with different names: a and a!.
    const options = ids.filter(() => pick([true, false])).map((id) => ({ id, name: pick([id, `${id}!`]) }));
    const typeOptionData = writeTypeOption(fieldType, { options });
    return core.send('UpdateFieldTypeOption', { viewId: viewIdOf(pick), fieldId, typeOptionData });
  },
  insertOption: (core, board, { rows }, pick) => {
    const { id: fieldId, fieldType } = groupingField(board);
    if (fieldType === FieldType.Checkbox) return undefined;
    // An id that is in use changes its option, and another one adds an option. With no row drawn,
    // the request concerns the options alone.
    const id = pick(['a', 'b', 'c']);
    const items = [{ id, name: id + pick(['x', 'y']) }];
    const rowId = pick([undefined, ...rows])?.id;
    return core.send('InsertOrUpdateSelectOption', { viewId: viewIdOf(pick), fieldId, rowId, items });
  },
  deleteGroup: (core, board, _, pick) => {
    const isOption = groupingField(board).fieldType !== FieldType.Checkbox && optionsOf(board).length > 0;
    return isOption
      ? core.send('DeleteGroup', { viewId: 'board', groupId: pick(optionsOf(board)).groupId })
      : undefined;
  },
  hideGroup: (core, board, _, pick) =>
    optionsOf(board).length
      ? core.send('UpdateGroup', {
          viewId: 'board',
          groupId: pick(optionsOf(board)).groupId,
          visible: pick([true, false]),
        })
      : undefined,
  moveGroup: (core, board, _, pick) => {
    const [from, to] = [pick(board.groups), pick(board.groups)];
    // Nothing is posted: the sender moves the column itself.
    board.groups = moveTo(board.groups, board.groups.indexOf(from), board.groups.indexOf(to));
    return core.send('MoveGroup', { viewId: 'board', fromGroupId: from.groupId, toGroupId: to.groupId });
  },
  createField: (core, _, { fields }, pick) => {
    const fieldType = pick([FieldType.SingleSelect, FieldType.Checkbox, FieldType.RichText]);
    const fieldPosition = { position: pick([0, 1, 2, 3]), objectId: pick(fields).id };
    return fields.length < 8
      ? core.send('CreateField', { viewId: viewIdOf(pick), fieldType, fieldPosition })
      : undefined;
  },
  duplicateField: (core, _, { fields }, pick) =>
    fields.length < 8
      ? core.send('DuplicateField', { viewId: viewIdOf(pick), fieldId: pick(fields).id })
      : undefined,
  // The first field is not moved, deleted or given another type by these edits, but others may be
  // moved to its place.
  moveField: (core, _, { fields }, pick) =>
    core.send('MoveField', {
      viewId: viewIdOf(pick),
      fromFieldId: pick(fields.slice(1)).id,
      toFieldId: pick(fields).id,
    }),
  // Leaves at least three fields, while the edits that add some stop at eight.
  deleteField: (core, _, { fields }, pick) =>
    fields.length > 3
      ? core.send('DeleteField', { viewId: viewIdOf(pick), fieldId: pick(fields.slice(1)).id })
      : undefined,
  changeType: (core, _, { fields }, pick) =>
    core.send('UpdateFieldType', {
      viewId: viewIdOf(pick),
      fieldId: pick(fields.slice(1)).id,
      fieldType: pick([
        FieldType.SingleSelect,
        FieldType.MultiSelect,
        FieldType.Checkbox,
        FieldType.RichText,
      ]),
    }),
};

it('tells two views of one database all that a fresh reading would show', async () => {
  const edit = fc.record({
    name: fc.constantFrom(...Object.keys(edits)),
    choices: fc.infiniteStream(fc.nat(1000)),
  });
  await fc.assert(
    fc.asyncProperty(fc.array(edit, { minLength: 20, maxLength: 60 }), async (steps) => {
      const table = await TestTable.open();
      await table.addView('board', ViewLayoutPB.Board);
      const { core } = table;
      const [board, grid] = [await Mirror.read(core, 'board'), await Mirror.read(core, 'grid')];
      // What was posted while the views were made is in the first readings already. Hearing it as
      // well would insert things twice.
      core.takeNotifications();
      for (const { name, choices } of steps) {
        // The remainder makes any number an index: 7 chooses index 1 of three items. The divisor
        // is at least 1, so that an empty list gives undefined and not an index of NaN.
        const pick: Pick = (items) => items[choices.next().value! % Math.max(items.length, 1)]!;
        await edits[name]!(core, board, grid, pick);
        const hear = () => {
          for (const notification of core.takeNotifications()) {
            for (const mirror of [board, grid]) mirror.hear(notification);
          }
        };
        hear();
        // An open board whose field is gone reads the database again, and gets a new field by that.
        if (board.groups.length === 0) {
          await core.send('GetDatabase', { value: 'board' });
          hear();
        }
        // Compares fields, rows and groups in full, with their order, after every single step.
        for (const mirror of [board, grid]) expect(mirror).toEqual(await Mirror.read(core, mirror.viewId));
      }
      await core.core.stop();
    }),
    { numRuns: 25 },
  );
});
