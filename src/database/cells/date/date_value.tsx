import { classes } from '~/ui_kit/elements/classes.ts';
import { TooltipWrapper } from '~/ui_kit/elements/tooltip.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { FieldType } from '~proto/field_pb.ts';
import { useShownCell } from '../../core/use_database.ts';
import type { CellValueProps } from '../cell_kind.ts';
import { dateCellMoments } from './date_cell_moments.ts';
import css from './date_value.module.css';

/** On a phone's grid the clock comes first, so that it is seen beside a long range. */
export function DateValue(props: CellValueProps) {
  const { style } = props;
  const data = useShownCell(props, FieldType.DateTime);
  const [start, end] = dateCellMoments(data);
  const showsReminder = data?.reminderId && style !== 'card';
  const meaning = t('grid.field.reminderOnDateTooltip');
  const clock = showsReminder && (
    <TooltipWrapper message={meaning}>
      <span className={css.clock}>
        <SvgIcon icon="16x/clock_alarm" color="var(--accent-icon)" label={meaning} />
      </span>
    </TooltipWrapper>
  );
  const isFirst = style === 'mobileGrid';
  const isFitted = (isFirst || style === 'desktopGrid') && (data?.includeTime || end !== undefined);
  return (
    <>
      {isFirst && clock}
      {start && data && (
        <span
          data-date
          className={classes(isFitted && css.fitted, end !== undefined && css.range)}
          data-timed={data.includeTime || undefined}
        >
          {isFitted ? (
            <>
              <FittedMoment day={data.date} time={data.time} />
              {end !== undefined && <FittedMoment isEnd day={data.endDate} time={data.endTime} />}
            </>
          ) : end === undefined ? (
            start
          ) : (
            <DateRange start={start} end={end} />
          )}
        </span>
      )}
      {!isFirst && clock}
    </>
  );
}

const beginsWithYear = /^\d{4}/;

/** In a column's width. The end of a range stands below its start where one line doesn't hold both. */
const FittedMoment = ({ isEnd = false, day, time }: { isEnd?: boolean; day: string; time: string }) => (
  <span className={css.moment}>
    {isEnd && (
      <>
        {' '}
        <span className={css.arrow}>→</span>{' '}
      </>
    )}
    {beginsWithYear.test(day) ? (
      <bdi className={classes(css.day, css.fromYear)}>
        <span dir="ltr">{day}</span>
      </bdi>
    ) : (
      <bdi className={css.day}>{day}</bdi>
    )}
    {time && (
      <>
        {' '}
        <bdi className={css.time}>{time}</bdi>
      </>
    )}
  </span>
);

/** Where lines run from right to left, a range does so, too, whatever letters its two ends have. */
const DateRange = ({ start, end }: { start: string; end: string }) => (
  <>
    <bdi className={css.end}>{start}</bdi> <span className={css.arrow}>→</span>{' '}
    <bdi className={css.end}>{end}</bdi>
  </>
);
