import type { PointerEvent } from 'react';
import type { HandleType } from '~/editor/core/enumerations.ts';
import { normalized } from '~/editor/core/selection_order.ts';
import { giveHaptic } from '~/platform/haptics.ts';
import { keepMoves } from '~/ui_kit/pull/keep_moves.ts';
import { useEditorView } from '../editor_context.ts';
import { followPointer } from './follow_pointer.ts';
import css from './selection_handle.module.css';
import type { HeldEnd } from './shown_selection.ts';

interface SelectionHandleProps {
  type: Exclude<HandleType, 'none'>;
  /** All boxes count from the document's top left. */
  place: HeldEnd;
  /** It is held, but there is nothing selected at the moment. */
  isHidden?: boolean;
}

const dragModes = {
  left: 'leftSelectionHandle',
  right: 'rightSelectionHandle',
  collapsed: 'cursor',
} as const;

/** What a finger takes hold of to move the caret or one end of the selection. */
export function SelectionHandle({ type, place, isHidden = false }: SelectionHandleProps) {
  const { state, drawnBlocks, selection, scroll, style } = useEditorView();
  const { dragHandleColor: background, dragHandleWidth, dragHandleBallSize: ball } = style;
  const { caret } = place;

  const end = state.selection && normalized(state, state.selection)[type === 'left' ? 'start' : 'end'];
  const node = end && state.getNodeAtPath(end.path);
  const direction = node ? drawnBlocks.contentOf(node)?.direction : undefined;

  const hold = (event: PointerEvent<HTMLElement>) => {
    const handle = event.currentTarget;
    const box = handle.getBoundingClientRect();
    // The finger covers the text, so the caret stays as far above it as it was.
    const away = { x: box.left - event.clientX, y: box.top + caret.height / 2 - event.clientY };
    // Handles come and go with the selection, and their layer stays.
    followPointer(event.nativeEvent, handle.parentElement!, {
      scrollAtEdge: (point) => scroll.scrollAtEdge(point),
      moved: ({ x, y }, isDragged) => {
        // A mere tap goes to the text that the handle covers.
        if (selection.dragMode === 'none') {
          if (!isDragged) return;
          selection.startDrag(dragModes[type]);
        }
        if (selection.drag({ x: x + away.x, y: y + away.y }) && style.hapticFeedback) giveHaptic('tick');
      },
      ended: () => selection.endDrag(),
    });
  };

  const side =
    type === 'collapsed' ? 'below' : (type === 'left') === (direction !== 'rtl') ? 'left' : 'right';
  const { left, top, right, bottom } = reachOf(side, place);
  return (
    <div
      ref={keepMoves}
      className={`${css.handle} ${isHidden ? css.hidden : ''}`}
      style={{ left: caret.left, top: caret.top }}
      data-handle={type}
      data-side={side}
      onPointerDown={hold}
    >
      <div className={css.reach} style={{ left, top, width: right - left, height: bottom - top }} />
      <div className={css.stem} style={{ background, width: dragHandleWidth, height: caret.height }} />
      <div
        data-ball
        className={css.ball}
        style={{ background, width: ball, height: ball, top: caret.height }}
      />
    </div>
  );
}

/** As wide as a thumb; what is drawn of it is small. */
const thumb = 44;
const belowCaret = 28;
/** So far the buttons beside a table reach over its cells. */
const overCells = 5;

/**
 * Where a finger takes hold of it, from the caret's top left. The ends of a selection reach outwards only: a short word
 * is narrower than a thumb. In a table, none covers the buttons beside the cells.
 */
function reachOf(side: 'left' | 'right' | 'below', { caret, cells }: HeldEnd) {
  const left = { left: 1 - thumb, right: -1, below: -thumb / 2 }[side];
  const box = {
    left,
    right: left + thumb,
    // The caret's own line stays free: a long press there selects the word.
    top: side === 'below' ? caret.height - 8 : 0,
    bottom: caret.height + belowCaret,
  };
  if (!cells) return box;
  return {
    left: Math.max(box.left, cells.left + overCells - caret.left),
    right: Math.min(box.right, cells.right - overCells - caret.left),
    top: box.top,
    bottom: Math.min(box.bottom, cells.bottom - caret.top),
  };
}
