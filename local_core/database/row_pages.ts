import type { Context } from '../engine/context.ts';

/** A row's own page is an orphan view. The folder keeps it; the database only knows its id. */
export interface RowPages {
  /** Copies the page, with all that lies below it, under the new id. A page that was never made is none. */
  copy(context: Context, pageId: string, copyId: string): void;
  /** Moves the page of a deleted row, with all that lies below it, to where it can be restored from. */
  putAside(context: Context, pageId: string): void;
  /** Restores the page together with its row. */
  bringBack(context: Context, pageId: string): void;
  /** Deletes the pages of deleted rows that can't be restored any more. */
  deleteLost(context: Context): void;
}
