import { useMemo } from 'react';
import { NuvexAppBar } from '~/ui_kit/app_bar/nuvex_app_bar.tsx';
import { FloatingAddButton, FloatingButtons } from '~/ui_kit/elements/floating_buttons.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { useCloseOnce, usePage } from '~/ui_kit/stack/use_page.ts';
import { dateFormat, t } from '~/ui_kit/translations/index.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import { isVisible } from '../../core/fields/field_info.ts';
import { useDatabase, useDatabaseState } from '../../core/use_database.ts';
import { RowCard } from '../card/row_card.tsx';
import { WhenOpen } from '../when_open.tsx';
import css from './calendar.module.css';
import { daysOfEvents } from './days_of_events.ts';
import { addEvent, readDay } from './open_day.ts';

/** All that stands on one day of a calendar. */
export function MobileCalendarEventsPage() {
  const { parameters } = usePage();
  const database = useDatabase(parameters.get('viewId') ?? '');
  const day = readDay(parameters.get('date'));
  useCloseOnce(day === undefined);
  if (!day) return null;
  const name = dateFormat({ dateStyle: 'long' });
  return (
    <main className={css.dayPage}>
      <NuvexAppBar titleText={name.format(day)} />
      <WhenOpen database={database}>
        <EventsOfDay database={database} day={day} />
      </WhenOpen>
    </main>
  );
}

function EventsOfDay({ database, day }: { database: DatabaseController; day: Date }) {
  const all = useDatabaseState(database, (state) => state.events);
  const rows = useDatabaseState(database, (state) => state.rows);
  const fields = useDatabaseState(database, (state) => state.fields);
  const dateFieldId = useDatabaseState(database, (state) => state.layoutSetting?.calendar?.fieldId);
  const events = daysOfEvents(all).on(day);
  // After the name comes the time, as people read a day.
  const onCards = useMemo(() => {
    const shown = fields.filter(isVisible);
    const rank = ({ field }: (typeof shown)[number]) =>
      field.isPrimary ? 0 : field.id === dateFieldId ? 1 : 2;
    return shown.toSorted((a, b) => rank(a) - rank(b));
  }, [fields, dateFieldId]);
  return (
    <>
      {events.length === 0 ? (
        <div className={css.emptyDay}>
          <StyledText fontWeight={700} color="var(--text-strong)">
            {t('calendar.mobileEventScreen.emptyTitle')}
          </StyledText>
          <StyledText as="p" textAlign="center" maxLines={2}>
            {t('calendar.mobileEventScreen.emptyBody')}
          </StyledText>
        </div>
      ) : (
        <div className={css.events}>
          {events.map(({ rowId }) => {
            const row = rows.find((row) => row.rowId === rowId);
            return (
              row && (
                <RowCard key={rowId} database={database} row={row} fields={onCards} className={css.event} />
              )
            );
          })}
        </div>
      )}
      <FloatingButtons>
        <FloatingAddButton label={t('calendar.addEvent')} onTap={() => addEvent(database, day)} />
      </FloatingButtons>
    </>
  );
}
