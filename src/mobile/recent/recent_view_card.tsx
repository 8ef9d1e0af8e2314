import { useRef } from 'react';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { pushViewPage } from '~/workspace/pages/push_view_page.ts';
import { useView } from '~/workspace/views/use_view.ts';
import type { View } from '~/workspace/views/view_cache.ts';
import { ViewIcon, viewName } from '~/workspace/views/view_icon.tsx';
import css from './recent_views.module.css';
import { useCover } from './use_cover.ts';

/** A page as a small picture of itself. */
export function RecentViewCard({ viewId }: { viewId: string }) {
  const view = useView(viewId);
  return view && <Card view={view} />;
}

function Card({ view }: { view: View }) {
  const card = useRef<HTMLLIElement>(null);
  const cover = useCover(view, card);
  return (
    <li ref={card}>
      <TapArea className={css.card} shrinks onTap={() => void pushViewPage(view)}>
        <span className={css.cover} style={cover} data-plain={!cover || undefined} />
        <span className={css.icon}>
          <ViewIcon view={view} size={30} layoutIconSize={32} />
        </span>
        <StyledText className={css.name} fontSize={14} lineHeight={18} fontWeight={500} maxLines={2}>
          {viewName(view)}
        </StyledText>
      </TapArea>
    </li>
  );
}
