import { PrimaryTextButton } from '~/ui_kit/elements/dialog_buttons.tsx';
import { ErrorView } from '~/ui_kit/elements/error_view.tsx';
import { ProgressRing } from '~/ui_kit/elements/progress_ring.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import type { PageContentProps } from '~/workspace/pages/page_types.tsx';
import { viewName } from '~/workspace/views/view_icon.tsx';
import { useDatabase, useDatabaseState } from '../../core/use_database.ts';
import css from './grid_page.module.css';
import { GridTable } from './grid_table.tsx';

/** What a page shows of a database whose layout is a grid. */
export function GridPage({ view, arguments: { rowId } = {}, isEmbedded = false }: PageContentProps) {
  const database = useDatabase(view.id);
  const loadingState = useDatabaseState(database, (state) => state.loadingState);
  if (loadingState.type === 'loading') {
    return (
      <div className={css.waiting}>
        <ProgressRing />
      </div>
    );
  }
  const { successOrFail } = loadingState;
  if (successOrFail.kind === 'failure') {
    return (
      <div className={css.failed}>
        <ErrorView message={successOrFail.failure.msg} />
        <PrimaryTextButton label={t('button.tryAgain')} onPressed={() => void database.open()} />
      </div>
    );
  }
  return <GridTable database={database} name={viewName(view)} rowId={rowId} isEmbedded={isEmbedded} />;
}
