import { useLayoutEffect, useRef } from 'react';
import type { KeyedCell } from '../keyboard/grid_keys.ts';
import type { CellKeys } from '../keyboard/use_grid_keys.ts';

interface SelectedCellProps extends KeyedCell {
  readonly keys: CellKeys;
}

/** Tells the keys what the cell around it can do. */
export function SelectedCell({ keys, ...cell }: SelectedCellProps) {
  const place = useRef<HTMLElement>(null);
  useLayoutEffect(() => keys.enter(place.current!.closest('td')!, cell));
  return <i ref={place} hidden />;
}
