import { useEffect } from 'react';
import { failureOf } from '~/base/loading_state.ts';
import { useBloc, useOwnBloc } from '~/base/react.ts';
import { MobileStateContainer } from '~/ui_kit/state_container/mobile_state_container.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { FavoriteBloc } from '~/workspace/lists/favorite_bloc.ts';
import { MobileHomeHeader } from '../home/mobile_home_header.tsx';
import { PageTree } from '../page_tree/page_tree.tsx';
import { LoadFailure } from '../shell/load_failure.tsx';
import css from './favorites.module.css';

/** The second tab: the pages that somebody has marked, each with what lies below it. */
export function MobileFavoritesPage() {
  const favorites = useOwnBloc(() => new FavoriteBloc(), []);
  useEffect(() => favorites.add({ type: 'initial' }), [favorites]);
  const { viewIds, loading } = useBloc(favorites);
  const isEmpty = viewIds.length === 0 && loading.type === 'finish';
  const failure = failureOf(loading);
  return (
    <div className={css.page}>
      <MobileHomeHeader />
      {viewIds.length > 0 && (
        <div className={css.content}>
          <PageTree
            rootIds={viewIds}
            label={t('tabs.favorites')}
            indent={10}
            actions={['favorite', 'more']}
          />
        </div>
      )}
      {isEmpty && failure && (
        <LoadFailure failure={failure} onRetry={() => favorites.add({ type: 'loadAgain' })} />
      )}
      {isEmpty && !failure && (
        <MobileStateContainer.Info
          emoji="😁"
          title={t('favorite.noFavorite')}
          description={t('favorite.noFavoriteHintText')}
        />
      )}
    </div>
  );
}
