import { useDraggable } from '@dnd-kit/core';
import { type CSSProperties, type DOMAttributes, type SyntheticEvent, useRef } from 'react';
import { isInOpenText } from '../elements/open_text.ts';
import type { ItemData } from './hand.ts';

type Listeners = ReturnType<typeof useDraggable>['listeners'];

/** What lifts the item: a finger that rests on it, a mouse that drags it, the space bar. */
type Holds = Pick<DOMAttributes<HTMLElement>, 'onTouchStart' | 'onMouseDown' | 'onKeyDown'>;

interface ReorderItem extends Omit<ItemData, 'element'> {
  readonly canMove: boolean;
  /** Selects the part of it by which a mouse lifts it. Fingers and keys take it anywhere. */
  readonly mouseHold?: string | undefined;
}

/**
 * What an item of a `ReorderArea` needs: `ref` and `data-id` go on the item itself, `handleRef`, `listeners` and what
 * `describedBy` names on what it is held by.
 */
export function useReorderItem({ canMove, mouseHold, ...item }: ReorderItem) {
  const element = useRef<HTMLElement>(null);
  const data: ItemData = { ...item, element };
  const drag = useDraggable({
    id: `${item.kind} ${item.list} ${item.id}`,
    data: { ...data },
    disabled: !canMove,
    attributes: { role: 'listitem' },
  });
  const { transform, setNodeRef } = drag;
  /** Where the finger has taken an item that follows it itself. */
  const style: CSSProperties | undefined =
    transform && !item.draw ? { transform: `translate(${transform.x}px, ${transform.y}px)` } : undefined;
  return {
    ref: (node: HTMLElement | null) => {
      element.current = node;
      setNodeRef(node);
    },
    handleRef: drag.setActivatorNodeRef,
    listeners: canMove ? holdsOf(drag.listeners, mouseHold) : undefined,
    attributes: drag.attributes,
    /** Names the text that tells how to move it. */
    describedBy: canMove ? drag.attributes['aria-describedby'] : undefined,
    isLifted: drag.isDragging,
    style,
  };
}

/** In a text that is being edited, fingers select and keys write. */
const holdsOf = (listeners: Listeners, mouseHold: string | undefined): Holds | undefined =>
  listeners &&
  Object.fromEntries(
    Object.entries(listeners).map(([name, listener]) => [
      name,
      (event: SyntheticEvent) => {
        const isBeside = mouseHold && name === 'onMouseDown' && !(event.target as Element).closest(mouseHold);
        if (!isBeside && !isInOpenText(event)) listener(event);
      },
    ]),
  );
