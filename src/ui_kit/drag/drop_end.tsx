import { useDroppable } from '@dnd-kit/core';
import { classes } from '../elements/classes.ts';
import css from './drag.module.css';
import type { DropTargetData } from './drop_area.tsx';
import type { DropZone } from './drop_zone.ts';
import { useDropZone } from './use_drop_zone.ts';

interface DropEndProps<Value> {
  /** The last item of the list, as a screen reader calls it. */
  name: string;
  accepts: (dragged: Value, zone: DropZone) => boolean;
  onDropped: (dragged: Value) => void;
  /** For the line that shows where it lands. */
  className?: string | undefined;
}

/** Stands below all rows of a `DropArea`. What is let go anywhere below them lands behind the last item. */
export function DropEnd<Value>({ name, accepts, onDropped, className }: DropEndProps<Value>) {
  const id = 'end';
  const data: DropTargetData = { value: undefined, name, accepts, onDropped, isEnd: true };
  const { setNodeRef } = useDroppable({ id, data: { ...data } });
  return <div ref={setNodeRef} className={classes(css.target, className)} data-zone={useDropZone(id)} />;
}
