import { useEffect, useState } from 'react';
import { services } from '~/base/services.ts';
import { hasMouse } from '~/ui_kit/wide/is_wide.ts';
import type { View } from '~/workspace/views/view_cache.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { openDatabasesKey } from '../../core/open_databases.ts';
import { historyOf } from './table_history.ts';

/** Whoever looks at another view of a table meanwhile can still undo in its grids what was done there before. */
export function useKeptHistories(shown: View | undefined): void {
  const [kept] = useState(() => new Map<string, () => void>());
  useEffect(
    () => () => {
      for (const end of kept.values()) end();
      kept.clear();
    },
    [kept],
  );
  const gridId = shown?.layout === ViewLayoutPB.Grid ? shown.id : undefined;
  useEffect(() => {
    if (gridId && hasMouse() && !kept.has(gridId))
      kept.set(gridId, historyOf(services.get(openDatabasesKey).get(gridId)).keep());
  }, [kept, gridId]);
}
