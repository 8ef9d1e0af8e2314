/*
 * Lists the recent pages as cards under a heading, which also names the section for screen readers
 * through its id. The ids come from a store, so the section follows the list as it changes, and
 * each card looks up its own page.
 */
import { useStore } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { recentViewsKey } from '~/workspace/lists/recent_views.ts';
import { RecentViewCard } from './recent_view_card.tsx';
import css from './recent_views.module.css';

/** The pages that were opened last, the newest first. Takes no room while there are none. */
export function RecentViewsSection() {
  // Each id is also the React key of its card, so the list must not hold a page twice.
  const viewIds = useStore(services.get(recentViewsKey));
  if (viewIds.length === 0) return null;
  return (
    <section className={css.section} aria-labelledby="recent-pages">
      <StyledText
        as="h2"
        id="recent-pages"
        className={css.title}
        fontSize={20}
        lineHeight={28}
        fontWeight={600}
      >
        {t('sideBar.recent')}
      </StyledText>
      <ul className={css.cards}>
        {viewIds.map((viewId) => (
          <RecentViewCard key={viewId} viewId={viewId} />
        ))}
      </ul>
    </section>
  );
}
