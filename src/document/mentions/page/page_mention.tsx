/*
 * Draws the mention of a page from what the view cache and the opened view know about it.
 * `useMentionedView` reduces both to three answers: a view, still loading, or gone. `PageMention`
 * draws a link, an empty span or a note for them, and is drawn again when the cache reports a
 * change.
 */
import { type CSSProperties, useSyncExternalStore } from 'react';
import { services } from '~/base/services.ts';
import { givenName } from '~/bridge/protocol/given_name.ts';
import { classes } from '~/ui_kit/elements/classes.ts';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { pageKindOf } from '~/workspace/pages/page_kinds.ts';
import { pushViewPage } from '~/workspace/pages/push_view_page.ts';
import { viewAddress } from '~/workspace/pages/view_address.ts';
import { useOpenView } from '~/workspace/views/use_open_view.ts';
import { type View, viewCacheKey } from '~/workspace/views/view_cache.ts';
import { viewEmoji, viewName } from '~/workspace/views/view_icon.tsx';
import { ErrorCode } from '~proto/envelope_pb.ts';
import css from '../mention.module.css';

/** A page's icon and name in a line. It opens with a tap, also from the trash, where it can be restored. */
export function PageMention({ pageId, style }: { pageId: string; style: CSSProperties | undefined }) {
  const view = useMentionedView(pageId);
  // The place stays empty until the name is known, so a page isn't called gone too early.
  if (view === 'loading') return <span className={css.mention} />;
  // A letter that nobody sees would be a trap for the caret.
  if (!view) {
    return (
      <span className={css.mention} role="img" aria-label={t('document.mention.gone')}>
        <span className={css.icon}>
          <SvgIcon icon="16x/document" size="1.125em" color="var(--text-off)" />
        </span>
        <bdi className={css.gone}>{t('document.mention.gone')}</bdi>
      </span>
    );
  }
  const emoji = viewEmoji(view);
  return (
    <a
      className={css.mention}
      style={style}
      href={viewAddress(view)}
      onClick={(event) => {
        // The link has a real address, but a plain click must not make the browser load it: the
        // page is pushed inside the app.
        event.preventDefault();
        void pushViewPage(view);
      }}
    >
      <span className={css.icon} aria-hidden>
        {emoji ?? <SvgIcon icon={pageKindOf(view).icon} size="1.125em" />}
      </span>
      <bdi className={classes(css.name, !givenName(view) && css.unnamed)}>{viewName(view)}</bdi>
    </a>
  );
}

/** Null for a page that is gone for good. */
function useMentionedView(pageId: string): View | 'loading' | null {
  const cache = services.get(viewCacheKey);
  // Both hooks run before the first return, as React needs the same hooks in each render. A page
  // known to be gone then wins over a view that was found earlier.
  const isGone = useSyncExternalStore(cache.subscribe, () => cache.isGone(pageId));
  const [found] = useOpenView(pageId);
  if (isGone) return null;
  switch (found.type) {
    case 'open':
    case 'inTrash':
      return found.view;
    case 'failed':
      // Only a missing record means that the page is gone. After another failure it may still
      // exist, so the mention stays empty and makes no such claim.
      return found.failure.code === ErrorCode.RecordNotFound ? null : 'loading';
    case 'loading':
      return 'loading';
  }
}
