import type { PageContentProps } from '~/workspace/pages/page_types.tsx';
import { useDatabase } from '../../core/use_database.ts';
import { WhenOpen } from '../when_open.tsx';
import { CalendarMonth } from './calendar_month.tsx';

/** What a page shows of a database whose layout is a calendar. */
export function CalendarPage({ view, isEmbedded = false }: PageContentProps) {
  const database = useDatabase(view.id);
  return (
    <WhenOpen database={database}>
      <CalendarMonth database={database} isEmbedded={isEmbedded} />
    </WhenOpen>
  );
}
