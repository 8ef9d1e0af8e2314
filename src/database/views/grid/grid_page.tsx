import { Waiting } from '~/ui_kit/elements/waiting.tsx';
import { MobileStateContainer } from '~/ui_kit/state_container/mobile_state_container.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import type { PageContentProps } from '~/workspace/pages/page_types.tsx';
import { viewName } from '~/workspace/views/view_icon.tsx';
import { useDatabase, useDatabaseState } from '../../core/use_database.ts';
import { GridTable } from './grid_table.tsx';

/** What a page shows of a database whose layout is a grid. */
export function GridPage({ view, arguments: { rowId } = {}, isEmbedded = false }: PageContentProps) {
  const database = useDatabase(view.id);
  const loadingState = useDatabaseState(database, (state) => state.loadingState);
  if (loadingState.type === 'loading') return <Waiting />;
  const { successOrFail } = loadingState;
  if (successOrFail.kind === 'failure') {
    const { msg, code } = successOrFail.failure;
    return (
      <MobileStateContainer.Error
        emoji="😔"
        title={t('error.weAreSorry')}
        description={msg || t('error.loadingViewError')}
        errorMessage={`${code}`}
        onRetry={() => void database.open()}
      />
    );
  }
  return <GridTable database={database} name={viewName(view)} rowId={rowId} isEmbedded={isEmbedded} />;
}
