import type { PageContentProps } from '~/workspace/pages/page_types.tsx';
import { viewName } from '~/workspace/views/view_icon.tsx';
import { useDatabase } from '../../core/use_database.ts';
import { WhenOpen } from '../when_open.tsx';
import { GridTable } from './grid_table.tsx';

/** What a page shows of a database whose layout is a grid. */
export function GridPage({ view, arguments: { rowId } = {}, isEmbedded = false }: PageContentProps) {
  const database = useDatabase(view.id);
  return (
    <WhenOpen database={database}>
      <GridTable database={database} name={viewName(view)} rowId={rowId} isEmbedded={isEmbedded} />
    </WhenOpen>
  );
}
