import { type RefObject, useContext, useLayoutEffect, useState } from 'react';
import { HandContext, useMove } from './reorder_area.tsx';
import type { Move, ReorderLine } from './reorder_move.ts';

/** Lets the area know a list, as it is now, and answers with what is being moved. */
export function useReorderLine(
  line: Omit<ReorderLine, 'element'>,
  element: RefObject<HTMLElement | null>,
): Move | undefined {
  const hand = useContext(HandContext)!;
  const [entry] = useState(() => ({ current: line as ReorderLine }));
  useLayoutEffect(() => {
    entry.current = { ...line, element: element.current! };
  });
  useLayoutEffect(() => hand.enter(entry), [hand, entry]);
  return useMove(line.kind);
}
