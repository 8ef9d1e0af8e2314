import { createContext, useContext } from 'react';
import { TapArea, type TapAreaProps } from '../elements/tap_area.tsx';
import type { useReorderItem } from './use_reorder_item.ts';

export const HandleContext = createContext<ReturnType<typeof useReorderItem> | undefined>(undefined);

/** What an item of a `ReorderList` with handles is held by. It can also be tapped. */
export function DragHandle(props: Omit<TapAreaProps, 'ref'>) {
  const drag = useContext(HandleContext);
  return (
    <TapArea
      {...props}
      ref={drag?.handleRef}
      {...drag?.listeners}
      data-is-lifted={!drag || undefined}
      aria-describedby={drag?.describedBy}
    />
  );
}
