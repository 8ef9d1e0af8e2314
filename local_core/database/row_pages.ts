import type { Context } from '../engine/context.ts';

/** A row's own page is an orphan view. The folder keeps it; the database only knows its id. */
export interface RowPages {
  /** Copies the page, with all that lies below it, under the new id. A page that was never made is none. */
  copy(context: Context, pageId: string, copyId: string): void;
  /** Deletes the pages for good, with all that lies below them. */
  delete(context: Context, pageIds: readonly string[]): void;
}
