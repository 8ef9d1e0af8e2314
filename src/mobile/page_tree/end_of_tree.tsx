import { memo } from 'react';
import { services } from '~/base/services.ts';
import { DropEnd } from '~/ui_kit/drag/drop_end.tsx';
import { findDropAtEnd } from '~/workspace/tree/view_drop.ts';
import { movePage } from '~/workspace/views/change_page.ts';
import { useView } from '~/workspace/views/use_view.ts';
import { type View, viewCacheKey } from '~/workspace/views/view_cache.ts';
import { viewName } from '~/workspace/views/view_icon.tsx';
import css from './page_tree.module.css';

/** A page that is let go below the tree becomes the last one. */
export const EndOfTree = memo(function EndOfTree({ rootIds }: { rootIds: readonly string[] }) {
  const { view } = services.get(viewCacheKey);
  const last = useView(rootIds.at(-1) ?? '');
  const findPlace = (dragged: View) => findDropAtEnd(dragged.id, rootIds, view);
  const take = (dragged: View) => {
    const place = findPlace(dragged);
    if (place) void movePage(dragged.id, place);
  };
  return (
    <DropEnd
      name={last ? viewName(last) : ''}
      accepts={(dragged: View) => findPlace(dragged) !== undefined}
      onDropped={take}
      className={css.end}
    />
  );
});
