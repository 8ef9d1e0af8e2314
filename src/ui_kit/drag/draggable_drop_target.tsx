import { useDraggable, useDroppable } from '@dnd-kit/core';
import type { HTMLAttributes, ReactNode } from 'react';
import { classes } from '../elements/classes.ts';
import css from './drag.module.css';
import type { DropTargetData } from './drop_area.tsx';
import type { DropZone } from './drop_zone.ts';
import { useDropZone } from './use_drop_zone.ts';

interface DraggableDropTargetProps<Value> {
  id: string;
  /** What is dragged, and what others are dropped on. */
  value: Value;
  /** What a screen reader calls it. */
  name: string;
  /** Others can also land before this one; usually only the first of its siblings. */
  hasBefore?: boolean;
  /** Whether the dragged value may land here. A refused place is neither shown nor taken. */
  accepts: (dragged: Value, zone: DropZone) => boolean;
  onDropped: (dragged: Value, zone: DropZone) => void;
  /** What follows the finger; by default the row as it is. */
  feedback?: () => ReactNode;
  onDragging?: (isDragging: boolean) => void;
  /** What else the row is, such as an item of a tree. The space bar stays the drag's. */
  attributes?: HTMLAttributes<HTMLDivElement> & { [data: `data-${string}`]: string | undefined };
  children: ReactNode;
}

/** A row that can be dragged, and on, before or behind which others can be dropped. Lies in a `DropArea`. */
export function DraggableDropTarget<Value>({
  id,
  value,
  name,
  hasBefore = false,
  accepts,
  onDropped,
  onDragging,
  attributes,
  children,
  feedback = () => children,
}: DraggableDropTargetProps<Value>) {
  const zone = useDropZone(id);
  const data: DropTargetData = { value, name, hasBefore, accepts, onDropped, onDragging, feedback };
  const drag = useDraggable({ id, data: { ...data }, attributes: { role: 'group' } });
  const drop = useDroppable({ id, data: { ...data } });
  return (
    // biome-ignore lint/a11y/useAriaPropsSupportedByRole: its role, group, is among the attributes
    <div
      ref={(element) => {
        drag.setNodeRef(element);
        drag.setActivatorNodeRef(element);
        drop.setNodeRef(element);
      }}
      aria-label={name}
      {...drag.attributes}
      {...attributes}
      {...drag.listeners}
      className={classes(css.item, css.target, attributes?.className)}
      data-zone={zone}
    >
      {children}
    </div>
  );
}
