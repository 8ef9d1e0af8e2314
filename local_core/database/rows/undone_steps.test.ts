/*
 * Runs random creations, deletions and moves in two views of one table, then undoes, redoes and
 * undoes them all. Every step answers with its own reverse, which takes its place in the list, so
 * the same list serves both directions. The order of both views is noted before the first step and
 * after each one, and every turn must lead back to the noted order.
 */
import { expect, test } from 'vitest';
import { fc } from '~/base/testing/chance.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { TestTable } from '../testing/test_table.ts';

/** Does a step, and answers with the one that turns it back. */
type Step = () => Promise<Step>;

test('steps that are undone and redone lead back to the same order in every view', async () => {
  // Moves are listed twice to come up twice as often. The two numbers are taken modulo the count
  // of rows, so any of them picks a row.
  const step = fc.record({
    kind: fc.constantFrom('create', 'delete', 'move', 'move'),
    viewId: fc.constantFrom('grid', 'board'),
    row: fc.nat(20),
    other: fc.nat(20),
  });
  await fc.assert(
    fc.asyncProperty(fc.array(step, { minLength: 4, maxLength: 12 }), async (chosen) => {
      const { core, ...table } = await openTable();
      const remove = (viewId: string, rowId: string): Step => {
        return async () => {
          await core.send('DeleteRow', { viewId, rowId });
          return async () => {
            await core.send('RestoreRow', { viewId, rowId });
            return remove(viewId, rowId);
          };
        };
      };
      const move = (viewId: string, fromRowId: string, toRowId: string): Step => {
        return async () => {
          const rows = await table.rows(viewId);
          const [from, to] = [rows.indexOf(fromRowId), rows.indexOf(toRowId)];
          await core.send('MoveRow', { viewId, fromRowId, toRowId });
          // The way back is named by the neighbour on the side the row left towards, taken from
          // the order before the move. If A goes to C in A B C, that is B: in B C A it stands at
          // index 0, so moving A to B gives A B C.
          return move(viewId, fromRowId, rows[from + Math.sign(to - from)]!);
        };
      };

      // One entry longer than the steps: orders[i] is the order before step i, orders[i + 1] the
      // one after it.
      const orders = [await table.orders()];
      const steps: Step[] = [];
      for (const { kind, viewId, row, other } of chosen) {
        const rows = await table.rows(viewId);
        const [rowId, otherId] = [rows[row % rows.length]!, rows[other % rows.length]!];
        // The row is created here and now, so what is stored is its removal, not yet run. Redoing
        // it later restores that same row, with the same id.
        if (kind === 'create') steps.push(remove(viewId, (await core.send('CreateRow', { viewId })).id));
        else if (rows.length < 2) continue;
        else steps.push(await (kind === 'delete' ? remove(viewId, rowId) : move(viewId, rowId, otherId))());
        orders.push(await table.orders());
      }
      for (const isUndone of [true, false, true]) {
        for (let turned = 0; turned < steps.length; turned++) {
          // Undoing starts from the last step, redoing from the first: with three steps 2, 1, 0
          // and then 0, 1, 2.
          const at = isUndone ? steps.length - 1 - turned : turned;
          steps[at] = await steps[at]!();
          expect(await table.orders()).toEqual(orders[isUndone ? at : at + 1]);
        }
      }
      await core.core.stop();
    }),
    { numRuns: 40, examples: [[movedAround]] },
  );
});

/** The second of three rows goes to the top and then to the end, while the third is deleted and a new one there. */
const movedAround = [
  { kind: 'delete', row: 2 },
  { kind: 'move', row: 1 },
  { kind: 'create' },
  { kind: 'move', other: 2 },
].map((step) => ({ viewId: 'grid', row: 0, other: 0, ...step }));

async function openTable() {
  const table = await TestTable.open();
  await table.addView('board', ViewLayoutPB.Board);
  const { core } = table;
  const rows = async (viewId: string) =>
    (await core.send('GetDatabase', { value: viewId })).rows.map(({ id }) => id);
  return { core, rows, orders: () => Promise.all(['grid', 'board'].map(rows)) };
}
