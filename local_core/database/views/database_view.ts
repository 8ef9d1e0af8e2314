import type { DatabaseLayoutPB } from '~proto/database_pb.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { refuse } from '../../engine/refusal.ts';
import type { Store } from '../../store/store.ts';

/** A view of a database: its own order of fields and rows, and its layout. */
export interface DatabaseView {
  key: number;
  id: string;
  /** The key of its database. */
  database: number;
  layout: DatabaseLayoutPB;
  groupingField: number | null;
  boardSetting: Uint8Array | null;
  calendarSetting: Uint8Array | null;
}

const select = `
  SELECT key, id, database, layout, grouping_field AS groupingField, board_setting AS boardSetting,
    calendar_setting AS calendarSetting
  FROM database_views`;

export function findView(store: Store, id: string): DatabaseView {
  return (
    store.row<DatabaseView>(`${select} WHERE id = ?`, id) ??
    refuse(ErrorCode.RecordNotFound, "This table can't be found.")
  );
}

/** All views of a database, the first one in front. */
export function viewsOf(store: Store, database: number): DatabaseView[] {
  return store.rows<DatabaseView>(`${select} WHERE database = ? ORDER BY key`, database);
}

export const isInTrash = (store: Store, { id }: DatabaseView): boolean =>
  store.value('SELECT 1 FROM views WHERE id = ? AND trash_item IS NOT NULL', id) !== undefined;

/** The views that are told of changes. */
export function openViewsOf(store: Store, database: number): DatabaseView[] {
  const open = `${select} WHERE database = ? AND id IN (SELECT id FROM open_database_views) ORDER BY key`;
  return store.rows<DatabaseView>(open, database);
}
