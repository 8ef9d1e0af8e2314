import { type RefObject, useEffect, useRef, useState } from 'react';
import { useStore } from '~/base/react.ts';
import { listen } from '~/bridge/notifications.ts';
import { useIsOnTop } from '~/ui_kit/stack/use_page.ts';
import { showsTable } from '~/workspace/pages/page_kinds.ts';
import { type PageCover, readPageCover, rememberCover, seenCovers } from '~/workspace/views/page_cover.ts';
import type { View } from '~/workspace/views/view_cache.ts';

/**
 * The cover of a page; undefined for one that has none. A whole document has to be read for it, so
 * that waits until the card is in sight, and is done again only when the person comes back from writing.
 */
export function useCover(view: View, card: RefObject<HTMLElement | null>): PageCover | undefined {
  const [isInSight, setIsInSight] = useState(false);
  /** How often the document has changed, and how often it had when its cover was read. */
  const [changes, setChanges] = useState(0);
  const readAt = useRef(showsTable(view) ? Infinity : -1);
  const isOnTop = useIsOnTop();

  useEffect(() => {
    const watch = new IntersectionObserver(([entry]) => setIsInSight(entry!.isIntersecting));
    watch.observe(card.current!);
    return () => watch.disconnect();
  }, [card]);
  useEffect(() => listen(view.id, { DidReceiveUpdate: () => setChanges((count) => count + 1) }), [view.id]);
  useEffect(() => {
    if (!isInSight || !isOnTop || readAt.current >= changes) return;
    // A long document takes a while to read: first the page that lay on top glides away.
    const timer = setTimeout(() => {
      readAt.current = changes;
      void readPageCover(view.id).then((cover) => rememberCover(view.id, cover));
    }, 300);
    return () => clearTimeout(timer);
  }, [view.id, changes, isInSight, isOnTop]);

  return useStore(seenCovers, (covers) => covers.get(view.id));
}
