import type { DatabaseController } from '../../core/database_controller.ts';

/** A filter can keep a new row out of the view. */
const longestWait = 1000;

/** Whether the view has a row, which may not have been reported yet. */
export const hasRow = (database: DatabaseController, rowId: string): Promise<boolean> =>
  comesTrue(database, () => database.state.rows.some((row) => row.rowId === rowId));

/** Waits a moment for something to become true of the view, as the core may not have reported it yet. */
export async function comesTrue(database: DatabaseController, isSo: () => boolean): Promise<boolean> {
  if (isSo()) return true;
  return new Promise((resolve) => {
    const end = () => {
      clearTimeout(waiting);
      stop();
      resolve(isSo());
    };
    const waiting = setTimeout(end, longestWait);
    const stop = database.subscribe(() => isSo() && end());
  });
}
