/*
 * Puts a drop target behind the last root page, so that a page can be dropped below all rows.
 * `findDropAtEnd` turns the dragged id and the roots into the new place.
 */
import { memo } from 'react';
import { services } from '~/base/services.ts';
import { DropTarget } from '~/ui_kit/drag/drop_target.tsx';
import { findDropAtEnd } from '~/workspace/tree/view_drop.ts';
import { useView } from '~/workspace/views/use_view.ts';
import { viewCacheKey } from '~/workspace/views/view_cache.ts';
import { viewName } from '~/workspace/views/view_icon.tsx';
import css from './page_tree.module.css';
import { takePages } from './take_pages.ts';

/** A page that is let go below the tree becomes the last one. */
export const EndOfTree = memo(function EndOfTree({ rootIds }: { rootIds: readonly string[] }) {
  const { view } = services.get(viewCacheKey);
  // With no root pages nothing is found, and the target gets an empty name.
  const last = useView(rootIds.at(-1) ?? '');
  return (
    <DropTarget
      id="end"
      isEnd
      name={last ? viewName(last) : ''}
      {...takePages((draggedId) => findDropAtEnd(draggedId, rootIds, view))}
      className={css.end}
    />
  );
});
