/*
 * Draws one page of the tree as a positioned row that can be tapped, swiped and, where allowed,
 * dragged. `PageTreeItem` subscribes to the page and passes it to `MobileViewItem`, which gathers
 * the handlers and attributes and puts them on a plain element or on `DraggableItem`. The row
 * keeps no state of its own: it reports through `onChosen` and `onHeld` which key has an open
 * sheet or is being dragged, and the tree keeps that row drawn even when it is scrolled out of
 * sight.
 */
import { type HTMLAttributes, memo, type ReactNode } from 'react';
import { services } from '~/base/services.ts';
import { DraggableDropTarget } from '~/ui_kit/drag/draggable_drop_target.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { SwipeRow } from '~/ui_kit/swipe/swipe_row.tsx';
import { createPage } from '~/workspace/pages/create_page.ts';
import { pushViewPage } from '~/workspace/pages/push_view_page.ts';
import { expandedViewsKey } from '~/workspace/tree/expanded_views.ts';
import type { TreeRow } from '~/workspace/tree/tree_rows.ts';
import { findDrop } from '~/workspace/tree/view_drop.ts';
import { deletePage, toggleFavorite } from '~/workspace/views/change_page.ts';
import { NameInLine } from '~/workspace/views/name_in_line.tsx';
import { useView } from '~/workspace/views/use_view.ts';
import { type View, viewCacheKey } from '~/workspace/views/view_cache.ts';
import { nameColor, ViewIcon, viewName, viewNameInSentence } from '~/workspace/views/view_icon.tsx';
import { chooseLayout } from '../page_actions/add_new_view_sheet.tsx';
import { openViewActions } from '../page_actions/view_action_sheet.tsx';
import css from './page_tree.module.css';
import { ViewTreeRow } from './page_tree_row.tsx';
import { type MobilePaneActionType, paneActions } from './pane_actions.ts';
import { takePages } from './take_pages.ts';
import { levelStart, type RowShape } from './use_row_shape.ts';

interface PageTreeItemProps {
  row: TreeRow;
  /** Which line of the tree it is. */
  line: number;
  /** Its place among its siblings, from 1, and their number. */
  place: number;
  siblings: number;
  indent: number;
  shape: RowShape;
  isDraggable: boolean;
  /** What a swipe offers, in this order. */
  actions: readonly MobilePaneActionType[];
  isTabStop: boolean;
  /** Its actions are open. */
  isChosen: boolean;
  /**
   * Gets the row's key when a sheet about it opens, and undefined once it is closed.
   */
  onChosen: (key: string | undefined) => void;
  onHeld: (key: string | undefined) => void;
}

/** One page of the tree. It is drawn again only when its own name, icon, mark or place changes. */
export const PageTreeItem = memo(function PageTreeItem(props: PageTreeItemProps) {
  // `memo` compares only the props, so changes to the page itself arrive through this hook.
  // Callbacks that are new on each draw of the tree would undo the saving.
  const view = useView(props.row.viewId);
  return view && <MobileViewItem {...props} view={view} />;
});

function MobileViewItem({ view, row, isDraggable, ...props }: PageTreeItemProps & { view: View }) {
  // The row is marked first, because the sheet looks for the marked row to scroll it into view.
  // The mark stays until further sheets, such as the one for moving, are closed too.
  const showActions = async () => {
    props.onChosen(row.key);
    // A tree that cannot be dragged counts as a list with an order of its own, so its sheet offers
    // no move.
    await openViewActions(view, { isListed: !isDraggable });
    props.onChosen(undefined);
  };
  const addInside = async () => {
    props.onChosen(row.key);
    const layout = await chooseLayout(viewNameInSentence(view));
    props.onChosen(undefined);
    // Compared with undefined and not tested for truth, because a layout is an enum value and 0
    // can be one.
    if (layout === undefined) return;
    // The new page is in sight when one comes back from it.
    void services.get(expandedViewsKey).setExpanded(view.id, true);
    await createPage({ parentViewId: view.id, layout });
  };
  const paneHandlers: Record<MobilePaneActionType, () => void> = {
    delete: () => void deletePage(view.id),
    favorite: () => void toggleFavorite(view.id),
    more: showActions,
  };

  const content = (
    <SwipeRow actions={paneActions(view, props.actions, paneHandlers)}>
      <ViewTreeRow
        row={row}
        view={view}
        shape={props.shape}
        isTabStop={props.isTabStop}
        onToggle={() => void services.get(expandedViewsKey).setExpanded(view.id, !row.isExpanded)}
        onAdd={addInside}
        onMore={showActions}
      />
    </SwipeRow>
  );
  const attributes: ItemAttributes = {
    role: 'treeitem',
    'aria-label': viewName(view),
    tabIndex: props.isTabStop ? 0 : -1,
    'aria-level': row.level + 1,
    'aria-posinset': props.place,
    'aria-setsize': props.siblings,
    'aria-expanded': row.isNestedDatabase ? undefined : row.isExpanded,
    'data-line': String(props.line),
    'data-chosen': props.isChosen ? '' : undefined,
    className: css.row,
    style: {
      insetBlockStart: `calc(${props.line} * var(--row-height))`,
      '--level-start': levelStart(row.level, props.indent, props.shape),
    } as object,
    onClick: ({ target }) => {
      // Clicks on the buttons inside the row bubble up to here and must not open the page as well.
      // Enter in the tree clicks the row itself and so does open it.
      if (!(target as Element).closest('button')) void pushViewPage(view);
    },
  };
  // A nested database can be neither lifted nor dropped on, even in a tree that can be dragged.
  if (!isDraggable || row.isNestedDatabase) {
    return <div {...attributes}>{content}</div>;
  }
  return (
    <DraggableItem view={view} row={row} attributes={attributes} onHeld={props.onHeld}>
      {content}
    </DraggableItem>
  );
}

/**
 * Object literals typed as `HTMLAttributes` alone would not accept `data-` keys.
 */
type ItemAttributes = HTMLAttributes<HTMLDivElement> & { [data: `data-${string}`]: string | undefined };

interface DraggableItemProps extends Pick<PageTreeItemProps, 'row' | 'onHeld'> {
  view: View;
  attributes: ItemAttributes;
  children: ReactNode;
}

/** A page that can be lifted and put before, into or behind another one. */
function DraggableItem({ view, row, attributes, onHeld, children }: DraggableItemProps) {
  // The whole cache goes to `findDrop`, which works out the new place from the dragged id, this
  // row and the zone under the pointer.
  const cache = services.get(viewCacheKey);
  return (
    <DraggableDropTarget
      id={row.key}
      value={view}
      name={viewName(view)}
      hasBefore={row.hasPlaceBefore}
      {...takePages((draggedId, zone) => findDrop(draggedId, row, zone, cache))}
      feedback={() => <LiftedPage view={view} />}
      onDragging={(isDragging) => onHeld(isDragging ? row.key : undefined)}
      attributes={attributes}
    >
      {children}
    </DraggableDropTarget>
  );
}

const LiftedPage = ({ view }: { view: View }) => (
  <div className={css.lifted}>
    <span className={css.icon}>
      <ViewIcon view={view} size={21} layoutIconSize={24} />
    </span>
    <StyledText fontSize={16} lineHeight={24} fontWeight={500} overflow="ellipsis" color={nameColor(view)}>
      <NameInLine view={view} />
    </StyledText>
  </div>
);
