import { useDroppable } from '@dnd-kit/core';
import type { CSSProperties, ReactNode } from 'react';
import { classes } from '../elements/classes.ts';
import css from './drag.module.css';
import type { DropTargetData } from './drop_area.tsx';
import type { DropZone } from './drop_zone.ts';
import { useDropZone } from './use_drop_zone.ts';

interface DropTargetProps<Value> {
  id: string;
  /** The item that things land in or behind, as a screen reader calls it. */
  name: string;
  /** Stands below all rows, and takes what is let go anywhere below them. */
  isEnd?: boolean;
  accepts: (dragged: Value, zone: DropZone) => boolean;
  onDropped: (dragged: Value, zone: DropZone) => void;
  /** Also for the line that shows where it lands. */
  className?: string | undefined;
  style?: CSSProperties;
  children?: ReactNode;
}

/** A place in a `DropArea` that takes what is dragged, and can't be dragged itself. */
export function DropTarget<Value>({
  id,
  name,
  isEnd = false,
  accepts,
  onDropped,
  className,
  style,
  children,
}: DropTargetProps<Value>) {
  const data: DropTargetData = { value: undefined, name, accepts, onDropped, isEnd };
  const { setNodeRef } = useDroppable({ id, data: { ...data } });
  return (
    <div
      ref={setNodeRef}
      className={classes(css.target, className)}
      style={style}
      data-zone={useDropZone(id)}
    >
      {children}
    </div>
  );
}
