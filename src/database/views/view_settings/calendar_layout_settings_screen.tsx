import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { NuvexOptionTile } from '~/ui_kit/option_tile/nuvex_option_tile.tsx';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { currentLocale, t } from '~/ui_kit/translations/index.ts';
import { FieldType } from '~proto/field_pb.ts';
import { useDatabase, useDatabaseState } from '../../core/use_database.ts';
import { chooseField } from './field_picker_sheet.tsx';
import { SettingRow } from './setting_row.tsx';
import { useCalendarSetting } from './use_calendar_setting.ts';
import css from './view_settings.module.css';

/** The days with which a week may begin, as the first of January 2023 was a Sunday. */
const firstDays = [0, 1];
const nameOfDay = (day: number) =>
  new Intl.DateTimeFormat(currentLocale(), { weekday: 'long' }).format(new Date(2023, 0, 1 + day));

/** Which date places the rows on a calendar, and how its weeks begin. */
export function CalendarLayoutSettingsScreen({ viewId }: { viewId: string }) {
  const database = useDatabase(viewId);
  const fields = useDatabaseState(database, ({ fields }) => fields);
  const [setting, change] = useCalendarSetting(database);
  if (!setting) return null;
  const { fieldId, firstDayOfWeek } = setting;
  const chooseDate = async () => {
    const chosen = await chooseField({
      title: t('calendar.settings.changeLayoutDateField'),
      fields: fields.filter(({ field }) => field.fieldType === FieldType.DateTime),
      selectedId: fieldId,
    });
    if (chosen !== undefined && chosen !== fieldId) await change({ fieldId: chosen });
  };
  const title = t('calendar.settings.firstDayOfWeek');
  return (
    <>
      <SettingRow
        title={t('calendar.settings.layoutDateField')}
        value={fields.find(({ field }) => field.id === fieldId)?.field.name ?? ''}
        showTopBorder
        onTap={() => void chooseDate()}
      />
      <section aria-label={title}>
        <StyledText as="h3" className={css.caption} fontSize={13} lineHeight={20} color="var(--text-2)">
          {title}
        </StyledText>
        {firstDays.map((day, index) => (
          <NuvexOptionTile.Checkbox
            key={day}
            title={nameOfDay(day)}
            showTopBorder={index === 0}
            isSelected={day === firstDayOfWeek}
            onTap={() => void change({ firstDayOfWeek: day })}
          />
        ))}
      </section>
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
