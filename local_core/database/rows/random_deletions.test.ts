/*
 * Plays random steps on two tables and checks that restored rows come back as if they had never
 * been away. Each row that may be deleted has a twin with the same cells that stays, so the twin
 * goes through all changes of fields and types and shows what the restored row must show. The
 * order of rows is compared with the one noted at the deletion, less the rows moved since. At the
 * end the pages, documents and board cards are checked, once in the running core and once after it
 * was opened again.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fc } from '~/base/testing/chance.ts';
import { BlockActionTypePB } from '~proto/document_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { TestCore } from '../../testing/test_core.ts';
import { cellText } from '../testing/test_table.ts';

// Only the date is faked and stands still. Timers stay real, so that waiting still works.
beforeEach(() => {
  // Both rows of a pair then show the same times.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2027-05-04T15:05:00') });
});
afterEach(() => {
  vi.useRealTimers();
});

/**
 * For an empty list this gives undefined, whatever the type says. Steps whose list can be empty
 * check the result before they use it.
 */
type Pick = <Item>(items: readonly Item[]) => Item;

/** A row with notes, and another one with the same cells that always stays: it shows what the first one is to hold. */
interface Pair {
  rowId: string;
  /**
   * This row is never handed to DeleteRow. It gets no page either, which is why checkPages counts
   * one page for each pair.
   */
  twinId: string;
  documentId: string;
}

interface DeletedPair extends Pair {
  /** The rows of each view as they stood before, but for those that were moved since. */
  orders: Map<string, string[]>;
}

/** A table with the rows that come and go in it. */
class Table {
  /**
   * The first one serves for reading and writing cells. It can change, as views come and go, but
   * one is always left.
   */
  readonly viewIds: string[];
  pairs: Pair[] = [];
  deleted: DeletedPair[] = [];

  private constructor(
    readonly core: TestCore,
    readonly parentViewId: string,
    viewId: string,
  ) {
    this.viewIds = [viewId];
  }

  static async make(core: TestCore, parentViewId: string): Promise<Table> {
    const { id } = await core.send('CreateView', { parentViewId, name: 'Table', layout: ViewLayoutPB.Grid });
    const table = new Table(core, parentViewId, id);
    // With a second view from the start, each row has more than one place to come back to, and
    // groups to stand in.
    await table.addView(ViewLayoutPB.Board);
    return table;
  }

  get viewId(): string {
    return this.viewIds[0]!;
  }

  async addView(layout: ViewLayoutPB): Promise<void> {
    const { value: database_id } = await this.core.send('GetDatabaseId', { value: this.viewId });
    // The id of the database in `meta` makes this another view of the same table.
    const view = { parentViewId: this.parentViewId, name: 'View', layout, meta: { database_id } };
    const { id } = await this.core.send('CreateView', view);
    await this.core.send('GetDatabase', { value: id });
    this.viewIds.push(id);
  }

  async rows(viewId = this.viewId): Promise<string[]> {
    return (await this.core.send('GetDatabase', { value: viewId })).rows.map(({ id }) => id);
  }

  async fields() {
    return (await this.core.send('GetFields', { viewId: this.viewId })).items;
  }

  /** What a row shows, by its fields. */
  async shown(rowId: string): Promise<Record<string, string>> {
    const { viewId } = this;
    const shown: Record<string, string> = {};
    for (const { id: fieldId } of await this.fields()) {
      shown[fieldId] = cellText(await this.core.send('GetCell', { viewId, fieldId, rowId }));
    }
    return shown;
  }

  /** Writes the same into both rows of a pair. */
  async write({ rowId, twinId }: Pair, pick: Pick): Promise<void> {
    // Field and text are picked once, before the loop, so that both rows get the same.
    const { viewId, core } = this;
    const { id: fieldId, fieldType } = pick(await this.fields());
    const text = pick(['', 'Hall', '250', '3.50', '13/4/2027', '3/4/2027', 'Yes', 'May 5, 2027', 'a, b']);
    const texts = [
      FieldType.RichText,
      FieldType.Number,
      FieldType.Checkbox,
      FieldType.URL,
      FieldType.DateTime,
    ];
    for (const row of [rowId, twinId]) {
      const cell = { viewId, fieldId, rowId: row };
      if (texts.includes(fieldType)) {
        // A field may refuse a text that it can't read. That does no harm here, because the twin
        // is sent the same text.
        await core.send('UpdateCell', { ...cell, cellChangeset: text }).catch(() => {});
      } else if (fieldType === FieldType.Checklist) {
        await core.send('UpdateChecklistCell', { ...cell, insertOptions: [text || 'Task'] });
      } else if (fieldType === FieldType.SingleSelect || fieldType === FieldType.MultiSelect) {
        const { options } = await core.send('GetSelectOptionCellData', cell);
        // The length of the text decides how many options are chosen: none for '250', one for
        // 'Hall', two for '3/4/2027'.
        const insertOptionIds = options.slice(0, text.length % 3).map(({ id }) => id);
        await core.send('UpdateSelectOptionCell', { cellIdentifier: cell, insertOptionIds });
      }
    }
  }
}

type Step = (table: Table, pick: Pick) => Promise<unknown> | undefined;

const timeTypes = [FieldType.CreatedTime, FieldType.LastEditedTime];
/**
 * An enum of numbers lists its names among its values, too; only the numbers are wanted.
 */
const types = Object.values(FieldType).filter((type) => typeof type === 'number');

const steps: Record<string, Step> = {
  async create(table, pick) {
    const { viewId, core } = table;
    // In a table without rows there is no `objectId`, and the row is then made without a position.
    const rowPosition = { position: pick([0, 1, 2, 3]), objectId: pick(await table.rows()) };
    const position = rowPosition.objectId ? { rowPosition } : {};
    const { id: rowId, documentId } = await core.send('CreateRow', { viewId, ...position });
    const { id: twinId } = await core.send('CreateRow', { viewId: pick(table.viewIds) });
    const pair = { rowId, twinId, documentId };
    table.pairs.push(pair);
    for (let times = 0; times < 3; times++) await table.write(pair, pick);
    // The row's page gets notes and a page below it. The restore step looks for both, so it
    // notices a page that came back empty or alone.
    await core.send('CreateOrphanView', { viewId: documentId, name: rowId });
    const { pageId } = await core.send('OpenDocument', { documentId });
    const data = JSON.stringify({ delta: [{ insert: `Notes of ${rowId}` }] });
    const payload = { block: { id: 'notes', ty: 'paragraph', data, childrenId: 'c' }, parentId: pageId };
    await core.send('ApplyAction', { documentId, actions: [{ action: BlockActionTypePB.Insert, payload }] });
    await core.send('CreateView', { parentViewId: documentId, name: 'Below' });
  },

  async write(table, pick) {
    if (table.pairs.length > 0) await table.write(pick(table.pairs), pick);
  },

  async move(table, pick) {
    const viewId = pick(table.viewIds);
    const rows = await table.rows(viewId);
    if (rows.length === 0) return;
    const moved = pick(rows);
    await table.core.send('MoveRow', { viewId, fromRowId: moved, toRowId: pick(rows) });
    // Where the moved row belongs among the deleted ones is open from now on, so it is taken out
    // of their noted orders. After a move of c, the order a, b, c is only checked as a, b. A view
    // made since the deletion gets an empty order, which demands nothing.
    for (const { orders } of table.deleted) {
      orders.set(viewId, orders.get(viewId)?.filter((id) => id !== moved) ?? []);
    }
  },

  async delete(table, pick) {
    const pair = pick(table.pairs);
    if (!pair) return;
    const orders = new Map<string, string[]>();
    // Noted before the deletion, so that each order holds the row itself and its old place can be
    // checked.
    for (const viewId of table.viewIds) orders.set(viewId, await table.rows(viewId));
    await table.core.send('DeleteRow', { viewId: pick(table.viewIds), rowId: pair.rowId });
    table.pairs = table.pairs.filter((each) => each !== pair);
    table.deleted.push({ ...pair, orders });
  },

  async restore(table, pick) {
    const pair = pick(table.deleted);
    if (!pair) return;
    const { core } = table;
    const { rowId, twinId, documentId, orders } = pair;
    const meta = await core.send('RestoreRow', { viewId: pick(table.viewIds), rowId });
    expect(meta).toMatchObject({ id: rowId, documentId });
    // Fields may have been added, deleted or turned into other types in the meantime. The twin has
    // lived through that, so no expected values have to be worked out here.
    expect(await table.shown(rowId)).toEqual(await table.shown(twinId));
    const { blocks } = await core.send('OpenDocument', { documentId });
    expect(blocks.notes!.data).toContain(`Notes of ${rowId}`);
    expect((await core.send('GetView', { value: documentId })).childViews).toMatchObject([{ name: 'Below' }]);
    for (const [viewId, before] of orders) {
      // Views deleted in the meantime have no rows to compare.
      if (!table.viewIds.includes(viewId)) continue;
      const now = await table.rows(viewId);
      // Only rows found in both lists count. With a, b, c before and a, d, b now, both sides come
      // to a, b.
      expect(now.filter((id) => before.includes(id))).toEqual(before.filter((id) => now.includes(id)));
    }
    table.deleted = table.deleted.filter((each) => each !== pair);
    table.pairs.push(pair);
  },

  async changeType(table, pick) {
    // The first field is left out here and in deleteField, so it keeps its type and stays.
    const { id: fieldId, fieldType } = pick((await table.fields()).slice(1));
    const change = { viewId: table.viewId, fieldId, fieldType: pick(types) };
    // Columns of the rows' times keep their type: another one would have these times in the cells of the rows that are
    // there, but not of deleted ones.
    if (!timeTypes.includes(fieldType)) await table.core.send('UpdateFieldType', change);
  },

  async createField(table, pick) {
    const { length } = await table.fields();
    const field = { viewId: table.viewId, fieldType: pick(types), fieldName: `Field ${length}` };
    if (length < 8) await table.core.send('CreateField', field);
  },

  async deleteField(table, pick) {
    const fields = await table.fields();
    const field = { viewId: table.viewId, fieldId: pick(fields.slice(1)).id };
    // Fields are deleted only while there are more than three, so that some remain behind the
    // first one for changeType to pick.
    if (fields.length > 3) await table.core.send('DeleteField', field);
  },

  addView: (table, pick) =>
    table.viewIds.length < 4
      ? table.addView(pick([ViewLayoutPB.Grid, ViewLayoutPB.Board, ViewLayoutPB.Calendar]))
      : undefined,

  async deleteView(table, pick) {
    if (table.viewIds.length < 2) return;
    const id = pick(table.viewIds);
    await table.core.send('DeleteView', { items: [id] });
    await table.core.send('PermanentlyDeleteTrashItem', { items: [{ id }] });
    // The noted orders of deleted rows keep this view; the restore step skips it.
    table.viewIds.splice(table.viewIds.indexOf(id), 1);
  },

  // Neither of these may touch the pages of deleted rows: a later restore still needs them, and
  // until then they must not turn up among the others.
  emptyTrash: ({ core }) => core.send('PermanentlyDeleteAllTrashItem'),
  recoverTrash: ({ core }) => core.send('RecoverAllTrashItems'),
};

/** Each page without a parent belongs to a row, and each row of the tables has its own. */
async function checkPages(core: TestCore, tables: readonly Table[]): Promise<void> {
  const store = core.core.store!;
  const pages = store.column('SELECT id FROM views WHERE parent_id IS NULL AND trash_item IS NULL');
  expect(pages.sort()).toEqual(tables.flatMap(({ pairs }) => pairs.map((pair) => pair.documentId)).sort());
  const documents = store.column('SELECT id FROM documents ORDER BY id');
  expect(documents).toEqual(store.column('SELECT id FROM views WHERE layout = 0 ORDER BY id'));
  for (const { viewIds } of tables) {
    for (const value of viewIds) {
      const { rows } = await core.send('GetDatabase', { value });
      const { items: groups } = await core.send('GetGroups', { value });
      if (groups.length === 0) continue;
      // A row can have cards in several groups, so the ids are gathered in a set. Together the
      // groups must show each row of the view, and no other.
      const cards = new Set(groups.flatMap((group) => group.rows.map(({ id }) => id)));
      expect([...cards].sort()).toEqual(rows.map(({ id }) => id).sort());
    }
  }
}

test('brings rows back whole, whatever has become of their table', async () => {
  // The twelve steps are listed once and eight names again, so that 'delete' and 'restore' each
  // stand for three in twenty. The stream of choices has no end, because a step may pick as often
  // as it likes.
  const step = fc.record({
    // Most of the steps are about rows.
    name: fc.constantFrom(
      ...Object.keys(steps),
      ...['create', 'write', 'move', 'delete', 'delete', 'restore', 'restore', 'changeType'],
    ),
    table: fc.nat(4),
    choices: fc.infiniteStream(fc.nat(1000)),
  });
  await fc.assert(
    fc.asyncProperty(fc.array(step, { minLength: 30, maxLength: 80 }), async (chosen) => {
      let core = await TestCore.withGuest();
      const { id, views } = await core.send('ReadCurrentWorkspace');
      // Takes away the views that a new workspace has, so that checkPages finds only the pages of
      // the rows made here.
      await core.send('DeleteView', { items: views.map((view) => view.id) });
      await core.send('PermanentlyDeleteAllTrashItem');
      // Most happens in the first one.
      const tables = [await Table.make(core, id), await Table.make(core, id)];
      for (const { name, table, choices } of chosen) {
        // The remainder keeps the number within the list: 7 picks index 1 out of three items.
        const pick: Pick = (items) => items[choices.next().value! % Math.max(items.length, 1)]!;
        await steps[name]!(tables[table === 0 ? 1 : 0]!, pick);
      }
      await checkPages(core, tables);
      // The temporary tables end with the connection, so rows still deleted now are gone for good,
      // and nothing of their pages may be left. The check is repeated until it passes, as clearing
      // up can take a moment.
      core = await core.reopen();
      await core.send('GetUserProfile');
      await vi.waitFor(() => checkPages(core, tables));
      expect(core.core.store!.column('SELECT id FROM views WHERE trash_item IS NOT NULL')).toEqual([]);
      await core.core.stop();
    }),
    { numRuns: 25, endOnFailure: true },
  );
});
