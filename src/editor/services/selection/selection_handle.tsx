import type { PointerEvent } from 'react';
import type { HandleType } from '~/editor/core/enumerations.ts';
import { normalized } from '~/editor/core/selection_order.ts';
import { giveHaptic } from '~/platform/haptics.ts';
import { keepMoves } from '~/ui_kit/pull/keep_moves.ts';
import { useEditorView } from '../editor_context.ts';
import { followPointer } from './follow_pointer.ts';
import css from './selection_handle.module.css';

interface SelectionHandleProps {
  type: Exclude<HandleType, 'none'>;
  /** The caret that it stands at, from the document's top left. */
  caret: DOMRect;
  /** It is held, but there is nothing selected at the moment. */
  isHidden?: boolean;
}

const dragModes = {
  left: 'leftSelectionHandle',
  right: 'rightSelectionHandle',
  collapsed: 'cursor',
} as const;

/** What a finger takes hold of to move the caret or one end of the selection. */
export function SelectionHandle({ type, caret, isHidden = false }: SelectionHandleProps) {
  const { state, drawnBlocks, selection, scroll, style } = useEditorView();
  const { dragHandleColor: background, dragHandleWidth, dragHandleBallSize: ball } = style;

  const place = state.selection && normalized(state, state.selection)[type === 'left' ? 'start' : 'end'];
  const node = place && state.getNodeAtPath(place.path);

  const hold = (event: PointerEvent<HTMLElement>) => {
    const handle = event.currentTarget;
    const box = handle.getBoundingClientRect();
    // The finger covers the text, so the caret stays as far above it as it was.
    const away = {
      x: box.left + box.width / 2 - event.clientX,
      y: box.top + caret.height / 2 - event.clientY,
    };
    // Handles come and go with the selection, and their layer stays.
    followPointer(event.nativeEvent, handle.parentElement!, {
      scrollAtEdge: (point) => scroll.scrollAtEdge(point),
      moved: ({ x, y }) => {
        // A mere tap goes to the text that the handle covers.
        if (selection.dragMode === 'none') selection.startDrag(dragModes[type]);
        if (selection.drag({ x: x + away.x, y: y + away.y }) && style.hapticFeedback) giveHaptic('tick');
      },
      ended: () => selection.endDrag(),
    });
  };

  return (
    <div
      ref={keepMoves}
      className={`${css.handle} ${css[type]} ${isHidden ? css.hidden : ''}`}
      style={{ left: caret.left, top: caret.top }}
      dir={node ? drawnBlocks.contentOf(node)?.direction : undefined}
      data-handle={type}
      onPointerDown={hold}
    >
      <div className={css.stem} style={{ background, width: dragHandleWidth, height: caret.height }} />
      <div className={css.grip}>
        <div data-ball className={css.ball} style={{ background, width: ball, height: ball }} />
      </div>
    </div>
  );
}
