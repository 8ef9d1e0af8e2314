import { shorten } from '~/base/short_text.ts';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { ViewIconTypePB } from '~proto/folder_pb.ts';
import { pageKindOf } from '../pages/page_kinds.ts';
import type { View } from './view_cache.ts';

/** Pages used to be stored under this name when nobody had given them one. */
const formerDefaultName = 'Untitled';

/** What somebody has called the page; empty when nobody has. */
export const givenName = ({ name }: Pick<View, 'name'>): string => {
  const given = shorten(name).trim();
  return given === formerDefaultName ? '' : given;
};

/** The name to show: a page without one is called something all the same, in the person's language. */
export const viewName = (view: Pick<View, 'name'>): string =>
  givenName(view) || t('menuAppHeader.defaultNewPageName');

const longestInSentence = 40;

/** A page's name as part of a sentence, whose end must not be cut off for it. */
export function viewNameInSentence(view: Pick<View, 'name'>): string {
  const letters = [...viewName(view)];
  return letters.length > longestInSentence
    ? `${letters.slice(0, longestInSentence).join('').trimEnd()}…`
    : letters.join('');
}

/** The ink of a name as a title. What nobody has named is quieter. */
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
