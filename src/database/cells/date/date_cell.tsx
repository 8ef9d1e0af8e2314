import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { FieldType } from '~proto/field_pb.ts';
import { useCellData } from '../../core/use_database.ts';
import { CellFrame } from '../cell_frame.tsx';
import type { EditableCellProps } from '../cell_kind.ts';
import css from './date_cell.module.css';
import { dateCellText } from './date_cell_text.ts';

export function EditableDateCell({ database, field, row, style }: EditableCellProps) {
  const date = useCellData(database, { rowId: row.rowId, fieldId: field.field.id }, FieldType.DateTime);
  const text = dateCellText(date);
  const hasReminder = !!date?.reminderId && style !== 'mobileRowDetail';
  return (
    <CellFrame style={style}>
      {(text || hasReminder) && (
        <span className={css.date}>
          {hasReminder && (
            <SvgIcon
              icon="16x/clock_alarm"
              color="var(--accent-icon)"
              label={t('grid.field.reminderOnDateTooltip')}
            />
          )}
          {text}
        </span>
      )}
    </CellFrame>
  );
}
