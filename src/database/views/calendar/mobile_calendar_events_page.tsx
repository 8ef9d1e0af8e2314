import { Fragment } from 'react';
import { useStore } from '~/base/react.ts';
import { NuvexAppBar } from '~/ui_kit/app_bar/nuvex_app_bar.tsx';
import { FloatingAddButton, FloatingButtons } from '~/ui_kit/elements/floating_buttons.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { useCloseOnce, usePage } from '~/ui_kit/stack/use_page.ts';
import { dateFormat, t } from '~/ui_kit/translations/index.ts';
import { useWidePart, WidePart } from '~/ui_kit/wide/use_wide_part.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import { useDatabase } from '../../core/use_database.ts';
import { RowCard } from '../card/row_card.tsx';
import { WhenOpen } from '../when_open.tsx';
import css from './calendar.module.css';
import { daysOfEvents } from './days_of_events.ts';
import { useCardFields } from './event_fields.ts';
import { addEvent, readDay } from './open_day.ts';
import { useNewEvent } from './use_new_event.ts';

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

/** Beside the card of a new event there is room for its editor, in place of its page. */
const editorOpener = new WidePart(async () => (await import('./wide/editor_opener.tsx')).EditorOpener);

function EventsOfDay({ database, day }: { database: DatabaseController; day: Date }) {
  const all = useStore(database, (state) => state.events);
  const rows = useStore(database, (state) => state.rows);
  const events = daysOfEvents(all).on(day);
  const onCards = useCardFields(database);
  const { newEvent, add, forget } = useNewEvent(database);
  const { part: EditorOpener } = useWidePart(editorOpener);
  return (
    <>
      {events.length === 0 ? (
        <div className={css.emptyDay}>
          <StyledText fontWeight={700} color="var(--text-strong)">
            {t('calendar.mobileEventScreen.emptyTitle')}
          </StyledText>
          <StyledText as="p" textAlign="center" maxLines={Infinity}>
            {t('calendar.mobileEventScreen.emptyBody')}
          </StyledText>
        </div>
      ) : (
        <div className={css.events}>
          {events.map(({ rowId }) => {
            const row = rows.find((row) => row.rowId === rowId);
            return (
              row && (
                <Fragment key={rowId}>
                  <RowCard database={database} row={row} fields={onCards} className={css.event} />
                  {EditorOpener && rowId === newEvent && (
                    <EditorOpener database={database} rowId={rowId} block="start" onOpened={forget} />
                  )}
                </Fragment>
              )
            );
          })}
        </div>
      )}
      <FloatingButtons>
        <FloatingAddButton
          label={t('calendar.addEvent')}
          onTap={() => (EditorOpener ? void add(day) : addEvent(database, day))}
        />
      </FloatingButtons>
    </>
  );
}
