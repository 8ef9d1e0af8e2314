import { type ReactNode, useRef } from 'react';
import type { CellHandle, EditableCellProps } from './cell_kind.ts';
import { EditableCell } from './editable_cell.tsx';

interface CellPlaceProps extends Omit<EditableCellProps, 'ref'> {
  readonly className?: string | undefined;
  /** Stands in the cell's place, too, and keeps its own taps. */
  readonly children?: ReactNode;
}

/** The place of a cell on a row's page. All of it takes taps, as in a grid. */
export function CellPlace({ className, children, ...cell }: CellPlaceProps) {
  const handle = useRef<CellHandle>(null);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: keys go to what stands in the cell
    // biome-ignore lint/a11y/useKeyWithClickEvents: keys go to what stands in the cell
    <div
      className={className}
      onClick={({ currentTarget, target }) => {
        const tapped = (target as Element).closest('input, textarea, button, a');
        // What opens from a cell lies elsewhere on the page, and keeps its taps.
        if (!tapped && currentTarget.contains(target as Node)) handle.current?.requestFocus();
      }}
    >
      <EditableCell ref={handle} {...cell} />
      {children}
    </div>
  );
}
