import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { FieldType } from '~proto/field_pb.ts';
import { useCellData } from '../../core/use_database.ts';
import type { CellValueProps } from '../cell_kind.ts';
import { dateCellText } from './date_cell_text.ts';
import css from './date_value.module.css';

export function DateValue(props: CellValueProps) {
  const data = useCellData(props, FieldType.DateTime);
  const text = dateCellText(data);
  const showsReminder = data?.reminderId && props.style !== 'mobileRowDetail' && props.style !== 'card';
  return (
    (text || showsReminder) && (
      <span>
        {showsReminder && (
          <SvgIcon
            icon="16x/clock_alarm"
            color="var(--accent-icon)"
            className={css.reminder}
            label={t('grid.field.reminderOnDateTooltip')}
          />
        )}
        {text}
      </span>
    )
  );
}
