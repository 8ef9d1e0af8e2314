import type { useDraggable } from '@dnd-kit/core';
import { createContext, useContext } from 'react';
import { TapArea, type TapAreaProps } from '../elements/tap_area.tsx';

type Drag = ReturnType<typeof useDraggable>;

export const HandleContext = createContext<Drag | undefined>(undefined);

/** What an item of a `ReorderList` with handles is held by. It can also be tapped. */
export function DragHandle(props: Omit<TapAreaProps, 'ref'>) {
  const drag = useContext(HandleContext);
  return (
    <TapArea
      {...props}
      ref={drag?.setActivatorNodeRef}
      {...drag?.listeners}
      data-is-lifted={!drag || undefined}
      aria-describedby={drag?.attributes['aria-describedby']}
    />
  );
}
