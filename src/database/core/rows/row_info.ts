import type { RowMetaPB } from '~proto/row_pb.ts';

/** A row of a view. It is replaced when its icon, cover or notes change; its cells are kept apart. */
export interface RowInfo {
  readonly rowId: string;
  readonly rowMeta: RowMetaPB;
}
