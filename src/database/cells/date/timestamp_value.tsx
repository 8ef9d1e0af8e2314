import { FieldType } from '~proto/field_pb.ts';
import { useShownCell } from '../../core/use_database.ts';
import type { CellValueProps } from '../cell_kind.ts';

/** When the row was made or last changed. Only the core writes it. */
export function TimestampValue(props: CellValueProps) {
  const data = useShownCell(props, FieldType.CreatedTime, FieldType.LastEditedTime);
  return data?.dateTime && <span data-date>{data.dateTime}</span>;
}
