import type { Context } from '../engine/context.ts';

/** A row's own page is an orphan view. The folder keeps it; the database only knows its id. */
export interface RowPages {
  /** Copies the page, with all that lies below it, under the new id. A page that was never made is none. */
  copy(context: Context, pageId: string, copyId: string): void;
  /** Puts the page where it waits for its row, with all that lies below it. */
  putAside(context: Context, pageId: string): void;
  /** Gives it back to its row. */
  bringBack(context: Context, pageId: string): void;
  /** Deletes for good what waits for rows that can't come back any more. */
  deleteLost(context: Context): void;
}
