import { services } from '~/base/services.ts';
import { readTable } from '~/database/written/read_table.ts';
import type { Node } from '~/editor/core/node.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { viewCacheKey } from '~/workspace/views/view_cache.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { viewIdOf } from './database_view.ts';

type Rows = readonly (readonly string[])[];

/** Puts what the block's table reads into `written`. Answers with what the person has to know when rows are missing. */
export async function readRows(
  node: Node,
  written: WeakMap<Node, Rows>,
  signal?: AbortSignal,
): Promise<string | undefined> {
  const viewId = viewIdOf(node);
  written.delete(node);
  const view = await services.get(viewCacheKey).load(viewId);
  const table = view.kind === 'failure' ? view : await readTable(viewId, signal);
  if (table.kind === 'failure') {
    // One that is gone, or in the trash, shows nothing on the page either.
    return table.failure.code === ErrorCode.RecordNotFound ? undefined : table.failure.msg;
  }
  const { lines, isWhole } = table.value;
  written.set(node, lines);
  return isWhole ? undefined : t('grid.row.notAllRead');
}
