/*
 * Shows the favourite pages as trees below the home header, or in their place a sign of waiting, a
 * failure or a hint that there are none. The ids come from the favourites store, while the result
 * of loading is used only to choose what an empty list shows.
 */
import { useLoading, useStore } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import { Waiting } from '~/ui_kit/elements/waiting.tsx';
import { useWindowTitle } from '~/ui_kit/stack/use_page.ts';
import { LoadFailure } from '~/ui_kit/state_container/load_failure.tsx';
import { MobileStateContainer } from '~/ui_kit/state_container/mobile_state_container.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { favoritesKey } from '~/workspace/lists/favorites.ts';
import { MobileHomeHeader } from '../home/mobile_home_header.tsx';
import { PageTree } from '../page_tree/page_tree.tsx';
import css from './favorites.module.css';

/** The second tab: the pages that somebody has marked, each with what lies below it. */
export function MobileFavoritesPage() {
  const favorites = services.get(favoritesKey);
  const viewIds = useStore(favorites);
  const [loaded, loadAgain] = useLoading(favorites.load);
  useWindowTitle(t('tabs.favorites'));
  // Ids that are already in the store come before the state of loading: with three of them and a
  // failed load, the three trees stay and no failure is drawn. If the last one is removed after a
  // successful load, the hint appears.
  const isEmpty = viewIds.length === 0;
  return (
    <div className={css.page}>
      <MobileHomeHeader />
      {!isEmpty && (
        <div className={css.content}>
          <PageTree
            rootIds={viewIds}
            label={t('tabs.favorites')}
            indent={10}
            actions={['favorite', 'more']}
          />
        </div>
      )}
      {isEmpty && !loaded && <Waiting />}
      {isEmpty && loaded?.kind === 'failure' && <LoadFailure failure={loaded.failure} onRetry={loadAgain} />}
      {isEmpty && loaded?.kind === 'success' && (
        <MobileStateContainer.Info
          emoji="😁"
          title={t('favorite.noFavorite')}
          description={t('favorite.noFavoriteHintText')}
        />
      )}
    </div>
  );
}
