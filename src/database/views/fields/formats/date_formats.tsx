/*
 * Draws the choices for how dates and times are written, as one list for the date, one for the
 * time and, for timestamps, a toggle for the time of day. The current choice comes in through
 * values, and a tap reports only the one property that changed through onChanged. No state is kept
 * here, so a tick moves only when new values arrive. An includeTime that isn't set counts as on.
 */
import { ChoiceGroup } from '~/ui_kit/option_tile/choice_group.tsx';
import { NuvexOptionTile } from '~/ui_kit/option_tile/nuvex_option_tile.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { Captioned } from '../captioned.tsx';
import type { TypeSectionsProps } from '../type_sections.tsx';
import { dateFormats, type Formats, timeFormats } from './date_format_names.ts';

/** How a date is written, and its time. */
export const DateFormats = ({ values, onChanged }: TypeSectionsProps) => (
  <>
    <FormatList
      title={t('grid.field.dateFormat')}
      formats={dateFormats}
      selected={values.dateFormat}
      onChosen={(dateFormat) => void onChanged({ dateFormat })}
    />
    <FormatList
      title={t('grid.field.timeFormat')}
      formats={timeFormats}
      selected={values.timeFormat}
      onChosen={(timeFormat) => void onChanged({ timeFormat })}
    />
  </>
);

/** The same for the times of a row, which can also do without the time of day. */
export const TimestampFormats = (props: TypeSectionsProps) => (
  <>
    <DateFormats {...props} />
    <NuvexOptionTile.Toggle
      title={t('grid.field.includeTime')}
      value={props.values.includeTime ?? true}
      onChanged={(includeTime) => void props.onChanged({ includeTime })}
    />
  </>
);

interface FormatListProps<Format> {
  readonly title: string;
  readonly formats: Formats<Format>;
  /**
   * When undefined, no format in the list is ticked.
   */
  readonly selected: Format | undefined;
  readonly onChosen: (format: Format) => void;
}

/**
 * Shared by dates and times. The constraint to number lets a format serve as a React key, and in a
 * .tsx file it also keeps the type parameter from being read as a tag.
 */
const FormatList = <Format extends number>({
  title,
  formats,
  selected,
  onChosen,
}: FormatListProps<Format>) => (
  <Captioned title={title}>
    <ChoiceGroup label={title}>
      {formats.map(([format, name], index) => (
        <NuvexOptionTile.Checkbox
          key={format}
          title={t(name)}
          showTopBorder={index === 0}
          isSelected={format === selected}
          onTap={() => onChosen(format)}
        />
      ))}
    </ChoiceGroup>
  </Captioned>
);
