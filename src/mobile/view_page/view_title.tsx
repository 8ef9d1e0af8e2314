import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { NameInLine } from '~/workspace/views/name_in_line.tsx';
import type { View } from '~/workspace/views/view_cache.ts';
import { type NamedView, nameColor, viewEmoji } from '~/workspace/views/view_icon.tsx';
import { openRenameSheet } from '../page_actions/rename_view.tsx';
import css from './view_page.module.css';

/** The open page in its bar. A tap on its name gives it another one. */
export function ViewTitle({ view, isInTrash }: { view: View; isInTrash: boolean }) {
  const emoji = viewEmoji(view);
  const content = (
    <>
      {emoji && (
        <span className={css.emoji} aria-hidden>
          {emoji}
        </span>
      )}
      <Name view={view} />
    </>
  );
  return (
    <h1 data-text-tools>
      {isInTrash ? (
        <span className={css.title}>{content}</span>
      ) : (
        <TapArea className={css.title} aria-haspopup="dialog" onTap={() => void openRenameSheet(view)}>
          {content}
        </TapArea>
      )}
    </h1>
  );
}

/** All that is known of a page that isn't there, or not yet. */
export const NameAsTitle = ({ view }: { view: NamedView }) => (
  <h1>
    <Name view={view} />
  </h1>
);

const Name = ({ view }: { view: NamedView }) => (
  <StyledText fontSize={15} lineHeight={20} fontWeight={500} overflow="ellipsis" color={nameColor(view)}>
    <NameInLine view={view} />
  </StyledText>
);
