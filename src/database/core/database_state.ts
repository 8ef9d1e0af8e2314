import type { LoadingState } from '~/base/loading_state.ts';
import type { DatabaseLayoutPB, DatabaseLayoutSettingPB } from '~proto/database_pb.ts';
import type { NuvexError } from '~proto/envelope_pb.ts';
import type { Events } from './events/event_list.ts';
import type { FieldInfo, FilterInfo, SortInfo } from './fields/field_info.ts';
import type { Group } from './groups/group_list.ts';
import type { RowInfo } from './rows/row_info.ts';

/**
 * What a view shows, but for its cells. Whatever hasn't changed stays the same object, lists and their
 * records alike.
 */
export interface DatabaseState {
  /** The other members count once this has finished with a success. */
  readonly loadingState: LoadingState<NuvexError>;
  readonly layout: DatabaseLayoutPB | undefined;
  /** All of them in the view's order, the primary one first. `isVisible` tells which have a column. */
  readonly fields: readonly FieldInfo[];
  /** In the view's order. */
  readonly rows: readonly RowInfo[];
  readonly filters: readonly FilterInfo[];
  readonly sorts: readonly SortInfo[];
  /** A board's columns with their rows; empty for other layouts. */
  readonly groups: readonly Group[];
  /** A calendar's rows with their dates; empty for other layouts. */
  readonly events: Events;
  readonly layoutSetting: DatabaseLayoutSettingPB | undefined;
}

export const nothingShown: DatabaseState = {
  loadingState: { type: 'loading' },
  layout: undefined,
  fields: [],
  rows: [],
  filters: [],
  sorts: [],
  groups: [],
  events: new Map(),
  layoutSetting: undefined,
};
