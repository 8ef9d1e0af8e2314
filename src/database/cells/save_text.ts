import type { CoreResult } from '~/bridge/dispatch.ts';
import { unread } from '../core/cells/cell_data.ts';
import type { CellMemCache } from '../core/cells/cell_mem_cache.ts';
import { textOfData } from './cell_contents.ts';
import type { StoredCell, WrittenText } from './cell_kind.ts';
import { idsOf } from './ids_of_cell.ts';

type Saving = Parameters<CellMemCache['save']>[2];

/** Stores what was typed in a cell. Undefined when the cell holds that already, and no refused words stood over it. */
export async function saveText(
  cell: StoredCell & { readonly written: WrittenText },
  typed: string,
  saving?: Saving,
): Promise<CoreResult<void> | undefined> {
  const { cells } = cell.database;
  const ids = idsOf(cell);
  const text = typed.trim();
  const held = cells.get(ids);
  if (held !== unread && cells.isSettled(ids) && saving?.replaced === undefined) {
    const shown = textOfData(held, cell.field);
    if (text === shown || text === cell.written.plain?.(shown)) return undefined;
  }
  return cells.save(ids, text, saving);
}
