import { TooltipWrapper } from '~/ui_kit/elements/tooltip.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { FieldType } from '~proto/field_pb.ts';
import { useCellData } from '../../core/use_database.ts';
import type { CellValueProps } from '../cell_kind.ts';
import { dateCellText } from './date_cell_text.ts';
import css from './date_value.module.css';

/** On a phone's grid the clock comes first, so that it is seen beside a long range. */
export function DateValue(props: CellValueProps) {
  const { style } = props;
  const data = useCellData(props, FieldType.DateTime);
  const text = dateCellText(data);
  const showsReminder = data?.reminderId && style !== 'mobileRowDetail' && style !== 'card';
  const meaning = t('grid.field.reminderOnDateTooltip');
  const clock = showsReminder && (
    <TooltipWrapper message={meaning}>
      <span className={css.clock}>
        <SvgIcon icon="16x/clock_alarm" color="var(--accent-icon)" label={meaning} />
      </span>
    </TooltipWrapper>
  );
  const isFirst = style === 'mobileGrid';
  return (
    <>
      {isFirst && clock}
      {text && <span data-date>{text}</span>}
      {!isFirst && clock}
    </>
  );
}
