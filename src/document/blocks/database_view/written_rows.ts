import { services } from '~/base/services.ts';
import { readTable } from '~/database/written/read_table.ts';
import type { Node } from '~/editor/core/node.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { viewCacheKey } from '~/workspace/views/view_cache.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { viewIdOf } from './database_view.ts';

type Rows = readonly (readonly string[])[];

/** Puts the rows of the block's table into `written`. Returns a message for the person when some are missing. */
export async function readRows(
  node: Node,
  written: WeakMap<Node, Rows>,
  signal?: AbortSignal,
): Promise<string | undefined> {
  const viewId = viewIdOf(node);
  const lines: string[][] = [];
  const read = async () => {
    const view = await services.get(viewCacheKey).load(viewId);
    return view.kind === 'failure' ? view : readTable(viewId, lines, signal);
  };
  written.delete(node);
  const outcome = await Promise.race([read(), ...(signal ? [endOf(signal)] : [])]);
  if (lines.length > 0) written.set(node, lines);
  if (outcome === 'too late') return t('grid.row.notAllRead');
  // No message about a table that is gone or in the trash: the page doesn't show it either.
  const isTold = outcome.kind === 'failure' && outcome.failure.code !== ErrorCode.RecordNotFound;
  return isTold ? outcome.failure.msg : undefined;
}

const endOf = (signal: AbortSignal): Promise<'too late'> =>
  new Promise((resolve) => {
    if (signal.aborted) resolve('too late');
    else signal.addEventListener('abort', () => resolve('too late'));
  });
