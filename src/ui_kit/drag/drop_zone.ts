export type DropZone = 'before' | 'inside' | 'after';

/**
 * Where a lifted row would land on the one beneath it. `offset` is how far its top edge lies below the
 * other's. Only a row that offers the place before it has one.
 */
export function dropZoneAt(offset: number, height: number, hasBefore = false): DropZone {
  if (hasBefore && offset < -5) return 'before';
  return offset > height / 5 ? 'after' : 'inside';
}
