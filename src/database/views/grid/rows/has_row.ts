import type { DatabaseController } from '../../../core/database_controller.ts';

/** A filter can keep a new row out of the view. */
const longestWait = 1000;

/** Whether the view has a row, which may not have been reported yet. */
export async function hasRow(database: DatabaseController, rowId: string): Promise<boolean> {
  const isThere = () => database.state.rows.some((row) => row.rowId === rowId);
  if (isThere()) return true;
  const { promise, resolve } = Promise.withResolvers<void>();
  const stop = database.subscribe(() => isThere() && resolve());
  const waiting = setTimeout(resolve, longestWait);
  await promise;
  clearTimeout(waiting);
  stop();
  return isThere();
}
