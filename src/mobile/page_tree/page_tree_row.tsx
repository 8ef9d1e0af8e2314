/*
 * Draws one line of the page tree and passes taps on to its three callbacks, keeping no state of
 * its own. The row decides what stands on the left: a dot for a nested database, otherwise a fold
 * arrow, marked as empty when there are no children. The shape decides how the name is set: a
 * single line goes through NameInLine, two lines take the bare name in smaller type. A view that
 * shows a table gets an empty span of the button's class where the add button would be.
 */
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { showsTable } from '~/workspace/pages/page_kinds.ts';
import type { TreeRow } from '~/workspace/tree/tree_rows.ts';
import { NameInLine } from '~/workspace/views/name_in_line.tsx';
import type { View } from '~/workspace/views/view_cache.ts';
import { nameColor, ViewIcon, viewName } from '~/workspace/views/view_icon.tsx';
import css from './page_tree.module.css';
import type { RowShape } from './use_row_shape.ts';

interface ViewTreeRowProps {
  row: TreeRow;
  view: View;
  /**
   * With the shapes of useRowShape, a window of 360 pixels or more gives one line in size 18, a
   * narrower one two lines in size 16, and below 260 the row is marked as stacked too.
   */
  shape: RowShape;
  /** Only one row of the tree has its buttons among what the tab key reaches. */
  isTabStop: boolean;
  /**
   * Not called for a nested database, whose row has no arrow to tap.
   */
  onToggle: () => void;
  /**
   * Not called for a view that shows a table, as its row has no add button.
   */
  onAdd: () => void;
  onMore: () => void;
}

/** One line of the page tree: fold arrow, icon, name, buttons. */
export function ViewTreeRow({ row, view, shape, isTabStop, onToggle, onAdd, onMore }: ViewTreeRowProps) {
  // With -1 a button can still be tapped, but the tab key passes it by. All buttons of the row
  // share the value, so they enter and leave the tab order together.
  const tabIndex = isTabStop ? 0 : -1;
  return (
    <div className={css.content} data-stacked={shape.isStacked || undefined}>
      {row.isNestedDatabase ? (
        <span className={css.dot} />
      ) : (
        <TapArea
          className={css.toggle}
          label={t(row.isExpanded ? 'pageTree.fold' : 'pageTree.unfold')}
          aria-expanded={row.isExpanded}
          data-empty={!row.hasChildren || undefined}
          tabIndex={tabIndex}
          onTap={onToggle}
        >
          <SvgIcon icon="24x/drop_menu_hide" size={20} />
        </TapArea>
      )}
      <span className={css.icon}>
        <ViewIcon view={view} size={21} layoutIconSize={24} />
      </span>
      <StyledText
        className={css.name}
        fontSize={shape.nameLines > 1 ? 16 : 18}
        lineHeight={shape.nameLines > 1 ? 20 : 26}
        maxLines={shape.nameLines}
        fontWeight={500}
        overflow="ellipsis"
        color={nameColor(view)}
      >
        {shape.nameLines > 1 ? viewName(view) : <NameInLine view={view} />}
      </StyledText>
      <span className={css.buttons}>
        <TapArea className={css.button} label={t('pageTree.moreActions')} tabIndex={tabIndex} onTap={onMore}>
          <SvgIcon icon="16x/three-dots" size={18} />
        </TapArea>
        {showsTable(view) ? (
          <span className={css.button} />
        ) : (
          <TapArea className={css.button} label={t('pageTree.addInside')} tabIndex={tabIndex} onTap={onAdd}>
            <SvgIcon icon="16x/add" size={22} />
          </TapArea>
        )}
      </span>
    </div>
  );
}
