import type { RowInfo } from '../../core/rows/row_info.ts';

type Rows = readonly RowInfo[];

/** Of the rows that are left, the one that stood nearest behind a row that is gone, or else before it. */
export function rowBesides(goneId: string, before: Rows, left: Rows): RowInfo | undefined {
  const byId = new Map(left.map((row) => [row.rowId, row]));
  const place = before.findIndex(({ rowId }) => rowId === goneId);
  const isLeft = ({ rowId }: RowInfo) => byId.has(rowId);
  const next = before.slice(place + 1).find(isLeft) ?? before.slice(0, place).findLast(isLeft);
  return next && byId.get(next.rowId);
}
