/*
 * Shows and changes two settings of a calendar view: the date field that places its rows and the
 * first day of its weeks. Both are read from one setting and changed through the same hook, each
 * change naming just the part that differs. The date is chosen in a further sheet, the day
 * directly on this one. A day's number is added to 1 January 2023 to get its name, so 1 gives 2
 * January, a Monday.
 */
import { useStore } from '~/base/react.ts';
import { VerticalSpace } from '~/ui_kit/elements/spaces.tsx';
import { ChoiceGroup } from '~/ui_kit/option_tile/choice_group.tsx';
import { NuvexOptionTile } from '~/ui_kit/option_tile/nuvex_option_tile.tsx';
import { OpeningTile } from '~/ui_kit/option_tile/opening_tile.tsx';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { dateFormat, t } from '~/ui_kit/translations/index.ts';
import { FieldType } from '~proto/field_pb.ts';
import { useDatabase } from '../../core/use_database.ts';
import { Captioned } from '../fields/captioned.tsx';
import { chooseField } from './field_picker_sheet.tsx';
import { useCalendarSetting } from './use_calendar_setting.ts';

/** The days with which a week may begin, as the first of January 2023 was a Sunday. */
const firstDays = [0, 1];
/** Many languages write weekdays small, yet not at the start of a row. */
const nameOfDay = (day: number) =>
  dateFormat({ weekday: 'long' })
    .format(new Date(2023, 0, 1 + day))
    .replace(/^\p{Ll}/u, (letter) => letter.toUpperCase());

/** Which date places the rows on a calendar, and how its weeks begin. */
export function CalendarLayoutSettingsScreen({ viewId }: { viewId: string }) {
  const database = useDatabase(viewId);
  const fields = useStore(database, ({ fields }) => fields);
  const [setting, change] = useCalendarSetting(database);
  // While the database has no calendar setting there is nothing to show or change. The hooks stand
  // above this line, as React needs them in the same order at each drawing.
  if (!setting) return null;
  const { fieldId, firstDayOfWeek } = setting;
  const chooseDate = async () => {
    // Only fields of the type DateTime are offered, and the present one is marked.
    const chosen = await chooseField({
      title: t('calendar.settings.changeLayoutDateField'),
      fields: fields.filter(({ field }) => field.fieldType === FieldType.DateTime),
      selectedId: fieldId,
    });
    // Undefined means that the sheet closed without an answer. Choosing the present field again
    // sends nothing.
    if (chosen !== undefined && chosen !== fieldId) await change({ fieldId: chosen });
  };
  return (
    <>
      <OpeningTile
        title={t('calendar.settings.layoutDateField')}
        value={fields.find(({ field }) => field.id === fieldId)?.field.name ?? ''}
        onTap={() => void chooseDate()}
      />
      <VerticalSpace height={20} />
      <Captioned title={t('calendar.settings.firstDayOfWeek')}>
        <ChoiceGroup label={t('calendar.settings.firstDayOfWeek')}>
          {firstDays.map((day, index) => (
            <NuvexOptionTile.Checkbox
              key={day}
              title={nameOfDay(day)}
              showTopBorder={index === 0}
              isSelected={day === firstDayOfWeek}
              onTap={() => void change({ firstDayOfWeek: day })}
            />
          ))}
        </ChoiceGroup>
      </Captioned>
    </>
  );
}

export const openCalendarSettings = (viewId: string): Promise<void> =>
  openSheet(() => <CalendarLayoutSettingsScreen viewId={viewId} />, {
    title: t('calendar.settings.name'),
    withDragHandle: true,
    withHeader: true,
    withCloseButton: true,
    withDivider: false,
  });
