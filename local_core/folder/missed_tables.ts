import { isTableMissed } from '../document/shown_tables.ts';
import type { Context } from '../engine/context.ts';
import { keepShownTables } from './table_homes.ts';
import { trashedTops } from './trash_items.ts';
import { viewsBelow } from './tree.ts';

/** Takes tables out of the trash that went there with the page of one text while another one shows them. */
export function takeTablesFromTrash(context: Context): void {
  const { store } = context;
  if (!isTableMissed(store)) return;
  for (const page of trashedTops(store)) keepShownTables(context, () => viewsBelow(store, page), [page]);
}
