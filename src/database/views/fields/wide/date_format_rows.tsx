/*
 * Offers the date and time formats of a field as rows that open a menu, and for timestamps also a
 * switch for the time of day. Each choice is reported as a change of that one setting, and the
 * rows keep no state of their own. An includeTime that isn't set is shown as on.
 */
import { t } from '~/ui_kit/translations/index.ts';
import { MenuChoices } from '~/ui_kit/wide/menu_choices.tsx';
import { OpeningRow } from '~/ui_kit/wide/opening_row.tsx';
import { ToggleRow } from '~/ui_kit/wide/toggle_row.tsx';
import { dateFormats, type Formats, timeFormats } from '../formats/date_format_names.ts';
import type { TypeRowsProps } from './type_rows.tsx';

/** How a date is written, and its time. */
export const DateFormatRows = ({ values, onChanged }: TypeRowsProps) => (
  <>
    <FormatRow
      title={t('grid.field.dateFormat')}
      width={180}
      formats={dateFormats}
      chosen={values.dateFormat}
      onChosen={(dateFormat) => void onChanged({ dateFormat })}
    />
    <FormatRow
      title={t('grid.field.timeFormat')}
      width={120}
      formats={timeFormats}
      chosen={values.timeFormat}
      onChosen={(timeFormat) => void onChanged({ timeFormat })}
    />
  </>
);

/** The same for the times of a row, which can also do without the time of day. */
export const TimestampFormatRows = (props: TypeRowsProps) => (
  <>
    <DateFormatRows {...props} />
    <ToggleRow
      icon="16x/clock_alarm"
      title={t('grid.field.includeTime')}
      value={props.values.includeTime ?? true}
      onChanged={(includeTime) => void props.onChanged({ includeTime })}
    />
  </>
);

/**
 * The type parameter ties the list, the chosen value and the callback together, so a time format
 * can't end up among the date formats.
 */
interface FormatRowProps<Format> {
  readonly title: string;
  readonly width: number;
  readonly formats: Formats<Format>;
  readonly chosen: Format | undefined;
  readonly onChosen: (format: Format) => void;
}

/**
 * What is left in choice, the chosen format and its callback, goes to the menu as it is. The names
 * are translation keys, turned into words on each render.
 */
const FormatRow = <Format extends number>({ title, width, formats, ...choice }: FormatRowProps<Format>) => (
  <OpeningRow title={title} label={title} width={width} maxHeight={440}>
    <MenuChoices
      {...choice}
      label={title}
      choices={formats.map(([value, name]) => ({ value, title: t(name) }))}
    />
  </OpeningRow>
);
