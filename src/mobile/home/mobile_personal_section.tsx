import { useCallback } from 'react';
import { useLoading, useStore } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import type { CoreResult } from '~/bridge/dispatch.ts';
import { ProgressRing } from '~/ui_kit/elements/progress_ring.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { createPage } from '~/workspace/pages/create_page.ts';
import { expandedViewsKey } from '~/workspace/tree/expanded_views.ts';
import { loadPageTree } from '~/workspace/tree/load_page_tree.ts';
import { useChildIds } from '~/workspace/views/use_view.ts';
import { PageTree } from '../page_tree/page_tree.tsx';
import { LoadFailure } from '../shell/load_failure.tsx';
import css from './home.module.css';

/** The workspace's pages. */
export function MobilePersonalSection({ workspaceId }: { workspaceId: string }) {
  const expanded = services.get(expandedViewsKey);
  const isExpanded = useStore(expanded, () => expanded.isSectionExpanded('personal'));
  const viewIds = useChildIds(workspaceId);
  const [loaded, loadAgain] = useLoading(useCallback(() => loadPageTree(workspaceId), [workspaceId]));
  return (
    <section className={css.personal}>
      <div className={css.sectionHeader}>
        <h2>
          <TapArea
            className={css.fold}
            pressReach={10}
            aria-expanded={isExpanded}
            onTap={() => void expanded.setExpanded('personal', !isExpanded)}
          >
            <StyledText fontSize={20} lineHeight={28} fontWeight={600} overflow="ellipsis">
              {t('sideBar.personal')}
            </StyledText>
            <SvgIcon icon="24x/drop_menu_hide" size={20} />
          </TapArea>
        </h2>
        <TapArea
          className={css.newPage}
          label={t('pageTree.newPage')}
          onTap={() => void createPage({ parentViewId: workspaceId, index: 0 })}
        >
          <SvgIcon icon="16x/add" size={26} />
        </TapArea>
      </div>
      {isExpanded && <Pages viewIds={viewIds} loaded={loaded} onRetry={loadAgain} />}
    </section>
  );
}

interface PagesProps {
  viewIds: readonly string[] | undefined;
  loaded: CoreResult<void> | undefined;
  onRetry: () => void;
}

function Pages({ viewIds, loaded, onRetry }: PagesProps) {
  if (!viewIds) {
    if (loaded?.kind === 'failure') return <LoadFailure failure={loaded.failure} onRetry={onRetry} />;
    return (
      <div className={css.waiting}>
        <ProgressRing />
      </div>
    );
  }
  return (
    <PageTree
      rootIds={viewIds}
      label={t('sideBar.personal')}
      indent={16}
      isDraggable
      actions={['delete', 'favorite', 'more']}
    />
  );
}
