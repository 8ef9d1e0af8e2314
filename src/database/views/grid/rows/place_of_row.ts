import type { DatabaseController } from '../../../core/database_controller.ts';

/** A filter can keep a new row out of the view. */
const longestWait = 1000;

/** The place of a row that may not have been reported yet. Undefined when it doesn't come. */
export async function placeOfRow(database: DatabaseController, rowId: string): Promise<number | undefined> {
  const find = () => database.state.rows.findIndex((row) => row.rowId === rowId);
  if (find() < 0) {
    await new Promise<void>((finish) => {
      const stop = database.subscribe(() => {
        if (find() >= 0) finish();
      });
      setTimeout(() => {
        stop();
        finish();
      }, longestWait);
    });
  }
  const place = find();
  return place < 0 ? undefined : place;
}
