import { useRef } from 'react';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { pushViewPage } from '~/workspace/pages/push_view_page.ts';
import { useView } from '~/workspace/views/use_view.ts';
import type { View } from '~/workspace/views/view_cache.ts';
import { nameColor, ViewIcon, viewName } from '~/workspace/views/view_icon.tsx';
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
        <span className={css.cover} style={cover}>
          {!cover && <PlainCover viewId={view.id} />}
        </span>
        <span className={css.icon}>
          <ViewIcon view={view} size={30} layoutIconSize={32} />
        </span>
        <span className={css.name}>
          <StyledText fontSize={13} lineHeight={18} fontWeight={500} maxLines={2} color={nameColor(view)}>
            {viewName(view)}
          </StyledText>
        </span>
      </TapArea>
    </li>
  );
}

/** Sea, wood, heather, corn, rose. */
const hues = [220, 145, 295, 85, 10];

/** A quiet view for pages without a cover. Each page keeps its own colour, by which people know it again. */
const PlainCover = ({ viewId }: { viewId: string }) => (
  <svg
    className={css.plain}
    style={{ '--hue': hues[sumOf(viewId) % hues.length] } as object}
    viewBox="0 0 146 90"
    preserveAspectRatio="xMidYMax slice"
    aria-hidden="true"
  >
    <circle cx="109" cy="27" r="9" />
    <path d="M0 53c9-3 16 3 28 0 14-4 16-9 34-10 18-1 32-7 46-4 15 3 22 14 38 12v39H0Z" />
    <path d="M0 66c14-7 26-12 42-9 18 4 26 13 44 11 22-3 36-10 60-6v28H0Z" />
    <path d="M0 80c16-6 34-9 52-5 22 5 34 8 54 4 16-3 28-4 40-2v13H0Z" />
  </svg>
);

const sumOf = (text: string) => [...text].reduce((sum, letter) => sum + letter.charCodeAt(0), 0);
