import { send } from '~/bridge/dispatch.ts';
import type { CellPB } from '~proto/cell_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import type { DatabaseController } from '../../core/database_controller.ts';

/** A row's name, and whether anything would be lost with the row. What can't be read may hold something. */
export async function readRow(
  { viewId, state }: DatabaseController,
  rowId: string,
): Promise<{ name: string; isEmpty: boolean }> {
  const fieldIds = state.fields.map(({ field }) => field.id);
  const [meta, ...cells] = await Promise.all([
    send('GetRowMeta', { viewId, rowId }),
    ...fieldIds.map((fieldId) => send('GetCell', { viewId, rowId, fieldId })),
  ]);
  const title = cells[state.fields.findIndex(({ field }) => field.isPrimary)];
  return {
    name: title?.kind === 'success' ? textOf(title.value) : '',
    isEmpty:
      meta.kind === 'success' &&
      meta.value.isDocumentEmpty &&
      cells.every((cell) => cell.kind === 'success' && isEmpty(cell.value)),
  };
}

/** The core writes the times itself, and an open tick says no more than none. */
function isEmpty(cell: CellPB): boolean {
  const { fieldType } = cell;
  if (fieldType === FieldType.CreatedTime || fieldType === FieldType.LastEditedTime) return true;
  return cell.data.length === 0 || (fieldType === FieldType.Checkbox && textOf(cell) === 'No');
}

const textOf = ({ data }: CellPB) => new TextDecoder().decode(data);
