import { shorten } from '~/base/short_text.ts';
import { givenName } from '~/bridge/protocol/given_name.ts';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { ViewIconTypePB } from '~proto/folder_pb.ts';
import { pageKindOf, showsTable } from '../pages/page_kinds.ts';
import type { View } from './view_cache.ts';

/** What says how a page is called. Pages in the trash have it, too. */
export type NamedView = Pick<View, 'name' | 'firstWords' | 'layout'>;

/** The name that somebody has given to the page, or else its first words; empty when it has neither. */
export const ownName = (view: NamedView): string => givenName(view) || shorten(view.firstWords);

/** The name to show: a page without one is called something all the same, in the person's language. */
export const viewName = (view: NamedView): string =>
  ownName(view) || t(showsTable(view) ? pageKindOf(view).name : 'menuAppHeader.defaultNewPageName');

const longestInSentence = 40;

/** A page's name as part of a sentence, whose end must not be cut off for it. */
export function viewNameInSentence(view: NamedView): string {
  const letters = [...viewName(view)];
  return letters.length > longestInSentence
    ? `${letters.slice(0, longestInSentence).join('').trimEnd()}…`
    : letters.join('');
}

/** The ink of a page's name. What nobody has named is quieter. */
export const nameColor = (view: Pick<View, 'name'>): string =>
  givenName(view) ? 'var(--text-strong)' : 'var(--text-2)';

/** The emoji that somebody has given to a page. */
export const viewEmoji = ({ icon }: Pick<View, 'icon'>): string | undefined =>
  icon?.ty === ViewIconTypePB.Emoji && icon.value ? shorten(icon.value) : undefined;

interface ViewIconProps {
  view: Pick<View, 'icon' | 'layout'>;
  /** The emoji's font size. */
  size: number;
  /** Of the drawing that stands for pages without an emoji. */
  layoutIconSize?: number;
}

/** A page's emoji, or the drawing of its kind. The page's name stands beside it and is what is read out. */
export function ViewIcon({ view, size, layoutIconSize = size }: ViewIconProps) {
  const emoji = viewEmoji(view);
  if (!emoji) return <SvgIcon icon={pageKindOf(view).icon} size={layoutIconSize} color="var(--icon-2)" />;
  return (
    <span aria-hidden style={{ font: `${size}px / 1.2 var(--font-emoji)` }}>
      {emoji}
    </span>
  );
}
