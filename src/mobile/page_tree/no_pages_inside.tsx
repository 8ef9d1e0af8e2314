import type { CSSProperties } from 'react';
import { services } from '~/base/services.ts';
import { DropTarget } from '~/ui_kit/drag/drop_target.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import type { TreeRow } from '~/workspace/tree/tree_rows.ts';
import { findDrop } from '~/workspace/tree/view_drop.ts';
import { useView } from '~/workspace/views/use_view.ts';
import { viewCacheKey } from '~/workspace/views/view_cache.ts';
import { viewName } from '~/workspace/views/view_icon.tsx';
import css from './page_tree.module.css';
import { takePages } from './take_pages.ts';
import { levelStart, type RowShape } from './use_row_shape.ts';

interface NoPagesInsideProps {
  /** The open page that it speaks of. */
  row: TreeRow;
  line: number;
  indent: number;
  shape: RowShape;
  isDraggable: boolean;
}

/** Stands below an open page that is empty. What is dropped on it goes into that page, or behind it. */
export function NoPagesInside({ row, line, indent, shape, isDraggable }: NoPagesInsideProps) {
  const cache = services.get(viewCacheKey);
  const page = useView(row.viewId);
  const place = {
    className: css.hint,
    style: {
      insetBlockStart: `calc(${line} * var(--row-height))`,
      paddingInlineStart: `min(${(row.level + 2) * indent}px, 50%)`,
      '--level-start': levelStart(row.level, indent, shape),
    } as CSSProperties,
  };
  const words = (
    <StyledText fontWeight={500} overflow="ellipsis">
      {t('pageTree.noPagesInside')}
    </StyledText>
  );
  if (!isDraggable || !page) return <div {...place}>{words}</div>;
  // Behind it the next page begins, as behind a folded one.
  const folded = { ...row, isExpanded: false };
  return (
    <DropTarget
      id={`${row.key} hint`}
      name={viewName(page)}
      {...takePages((draggedId, zone) => findDrop(draggedId, folded, zone, cache))}
      {...place}
    >
      {words}
    </DropTarget>
  );
}
