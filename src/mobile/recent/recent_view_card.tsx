/*
 * Draws a tappable card with the cover, icon and name of a page, and opens the page on a tap.
 * useCover watches the list item through its ref and gives the page's cover once that is known;
 * until then, and for a page without one, the plain cover shows. CoverView is rendered, and its
 * module loaded, only for a real cover. While the module is on its way the Suspense has no
 * fallback, so the cover's place stays empty.
 */
import { type ComponentType, lazy, Suspense, useRef } from 'react';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { pushViewPage } from '~/workspace/pages/push_view_page.ts';
import type { CoverViewProps } from '~/workspace/views/cover_view.tsx';
import { useView } from '~/workspace/views/use_view.ts';
import type { View } from '~/workspace/views/view_cache.ts';
import { nameColor, ViewIcon, viewName } from '~/workspace/views/view_icon.tsx';
import { PlainCover } from './plain_cover.tsx';
import { plainCoverOf } from './plain_covers.ts';
import css from './recent_views.module.css';
import { useCover } from './use_cover.ts';

/** Most pages have no cover: what draws them comes with the first one. Should it not come, the plain ones stay. */
const CoverView = lazy<ComponentType<CoverViewProps>>(() =>
  import('~/workspace/views/cover_view.tsx').then(
    ({ CoverView }) => ({ default: CoverView }),
    () => ({ default: ({ missing }: CoverViewProps) => missing }),
  ),
);

/** A page as a small picture of itself. */
export function RecentViewCard({ viewId }: { viewId: string }) {
  const view = useView(viewId);
  // Without a view there is no card. Card is a component of its own because its hooks need the
  // view, and hooks may not follow an early return.
  return view && <Card view={view} />;
}

function Card({ view }: { view: View }) {
  // useCover observes this element as soon as the card is mounted and doesn't check for null, so
  // the ref has to sit on something that Card renders every time.
  const card = useRef<HTMLLIElement>(null);
  const cover = useCover(view, card);
  // Used in two places: directly while no cover is known, and as `missing` for CoverView, so both
  // show the same picture for this page.
  const plain = <PlainCover {...plainCoverOf(view.id)} />;
  return (
    <li ref={card}>
      <TapArea className={css.card} shrinks onTap={() => void pushViewPage(view)}>
        <span className={css.cover}>
          {cover ? (
            <Suspense>
              <CoverView cover={cover} className={css.ownCover} missing={plain} />
            </Suspense>
          ) : (
            plain
          )}
        </span>
        <span className={css.icon} data-on-color={cover?.type === 'color' || undefined}>
          <ViewIcon view={view} size={30} layoutIconSize={32} />
        </span>
        <span className={css.name}>
          <StyledText fontSize={13} lineHeight={17} fontWeight={500} maxLines={2} color={nameColor(view)}>
            {viewName(view)}
          </StyledText>
        </span>
      </TapArea>
    </li>
  );
}
