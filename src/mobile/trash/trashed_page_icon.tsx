import { useEffect, useRef, useSyncExternalStore } from 'react';
import { services } from '~/base/services.ts';
import { useIsNear } from '~/ui_kit/elements/use_is_near.ts';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { viewCacheKey } from '~/workspace/views/view_cache.ts';
import { ViewIcon } from '~/workspace/views/view_icon.tsx';
import css from './trash.module.css';

/** What a page in the trash is known by. The list doesn't say it, so it is asked for once the page is in sight. */
export function TrashedPageIcon({ viewId }: { viewId: string }) {
  const cache = services.get(viewCacheKey);
  const view = useSyncExternalStore(cache.subscribe, () => cache.viewInTrash(viewId));
  const place = useRef<HTMLSpanElement>(null);
  const isNear = useIsNear(place, '100px');
  useEffect(() => {
    if (isNear && !cache.viewInTrash(viewId)) void cache.load(viewId);
  }, [cache, viewId, isNear]);
  return (
    <span ref={place} className={css.icon}>
      {view ? (
        <ViewIcon view={view} size={22} layoutIconSize={24} />
      ) : (
        <SvgIcon icon="16x/document" size={24} color="var(--icon-2)" />
      )}
    </span>
  );
}
