import { useEffect } from 'react';
import { failureOf, type LoadingState } from '~/base/loading_state.ts';
import { useBlocSelector, useOwnBloc } from '~/base/react.ts';
import { ProgressRing } from '~/ui_kit/elements/progress_ring.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { FolderBloc } from '~/workspace/tree/folder_bloc.ts';
import type { MenuBloc } from '~/workspace/tree/menu_bloc.ts';
import type { NuvexError } from '~proto/envelope_pb.ts';
import { PageTree } from '../page_tree/page_tree.tsx';
import { LoadFailure } from '../shell/load_failure.tsx';
import css from './home.module.css';

interface MobilePersonalSectionProps {
  viewIds: readonly string[];
  loading: LoadingState<NuvexError>;
  menu: MenuBloc;
}

/** The workspace's pages. */
export function MobilePersonalSection({ viewIds, loading, menu }: MobilePersonalSectionProps) {
  const folder = useOwnBloc(() => new FolderBloc('personal'), []);
  useEffect(() => folder.add({ type: 'initial' }), [folder]);
  const isExpanded = useBlocSelector(folder, (state) => state.isExpanded);
  return (
    <section className={css.personal}>
      <div className={css.sectionHeader}>
        <h2>
          <TapArea
            className={css.fold}
            pressReach={10}
            aria-expanded={isExpanded}
            onTap={() => folder.add({ type: 'expandOrUnExpand' })}
          >
            <StyledText fontSize={20} lineHeight={28} fontWeight={600}>
              {t('sideBar.personal')}
            </StyledText>
            <SvgIcon icon="24x/drop_menu_hide" size={20} />
          </TapArea>
        </h2>
        <TapArea
          className={css.newPage}
          label={t('pageTree.newPage')}
          onTap={() => menu.add({ type: 'createApp' })}
        >
          <SvgIcon icon="16x/add" size={26} />
        </TapArea>
      </div>
      {isExpanded && (
        <Pages viewIds={viewIds} loading={loading} onRetry={() => menu.add({ type: 'loadAgain' })} />
      )}
    </section>
  );
}

interface PagesProps extends Omit<MobilePersonalSectionProps, 'menu'> {
  onRetry: () => void;
}

function Pages({ viewIds, loading, onRetry }: PagesProps) {
  const failure = failureOf(loading);
  const isEmpty = viewIds.length === 0;
  if (isEmpty && failure) return <LoadFailure failure={failure} onRetry={onRetry} />;
  if (isEmpty && loading.type === 'loading') {
    return (
      <div className={css.waiting}>
        <ProgressRing />
      </div>
    );
  }
  // What is known already shows, whatever becomes of the loading.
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
