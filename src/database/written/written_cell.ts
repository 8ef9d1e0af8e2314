import { FieldType } from '~proto/field_pb.ts';
import { textOfData } from '../cells/cell_contents.ts';
import { boxOf } from '../cells/checklist/written_tasks.ts';
import { type CellData, cellValue, type Unread } from '../core/cells/cell_data.ts';
import type { FieldInfo } from '../core/fields/field_info.ts';

/** A cell as it reads outside of the app: on paper, where boxes can be ticked by hand, and in other programs. */
export function writtenCell(data: CellData | Unread, field: FieldInfo): string {
  const { fieldType } = field.field;
  return fieldType === FieldType.Checkbox
    ? boxOf(cellValue(data, [fieldType]) === 'Yes')
    : textOfData(data, field);
}
