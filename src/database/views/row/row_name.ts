import { t } from '~/ui_kit/translations/index.ts';
import { FieldType } from '~proto/field_pb.ts';
import { cellValue, ifRead } from '../../core/cells/cell_data.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import type { RowInfo } from '../../core/rows/row_info.ts';

/** What a row on the screen is called, as far as its name has been read. */
export function rowName({ cells, state }: DatabaseController, { rowId }: RowInfo): string {
  const fieldId = state.fields.find(({ field }) => field.isPrimary)?.field.id ?? '';
  const name = ifRead(cellValue(cells.get({ rowId, fieldId }), [FieldType.RichText]));
  return name || t('grid.row.titlePlaceholder');
}
