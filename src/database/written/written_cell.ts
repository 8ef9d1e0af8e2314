import { FieldType } from '~proto/field_pb.ts';
import { textOfData } from '../cells/cell_contents.ts';
import { type CellData, cellValue, ifRead, type Unread } from '../core/cells/cell_data.ts';
import type { FieldInfo } from '../core/fields/field_info.ts';

/** A cell as it reads outside of the app: on paper, where boxes can be ticked by hand, and in other programs. */
export function writtenCell(data: CellData | Unread, field: FieldInfo): string {
  const { fieldType } = field.field;
  if (fieldType === FieldType.Checkbox) return boxOf(cellValue(data, [fieldType]) === 'Yes');
  if (fieldType !== FieldType.Checklist) return textOfData(data, field);
  const { options = [], selectedOptions = [] } = ifRead(cellValue(data, [fieldType])) ?? {};
  const done = new Set(selectedOptions.map(({ id }) => id));
  return options.map(({ id, name }) => `${boxOf(done.has(id))} ${name}`).join('\n');
}

const boxOf = (isTicked: boolean): string => (isTicked ? '☑' : '☐');
