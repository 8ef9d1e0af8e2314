import type { PageContentProps } from '~/workspace/pages/page_types.tsx';
import { useDatabase } from '../../core/use_database.ts';
import { WhenOpen } from '../when_open.tsx';
import { MobileBoardContent } from './mobile_board_content.tsx';

/** What a page shows of a database whose layout is a board. */
export function BoardPage({ view, isEmbedded = false }: PageContentProps) {
  const database = useDatabase(view.id);
  return (
    <WhenOpen database={database}>
      <MobileBoardContent database={database} isEmbedded={isEmbedded} />
    </WhenOpen>
  );
}
