import { useStore } from '~/base/react.ts';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import { openRow } from '../row/open_row.ts';
import css from './calendar.module.css';
import { daysOfEvents } from './days_of_events.ts';

/** Lists what waits for a date. A tap opens its page, where it gets one. */
export async function openUnscheduledEvents(database: DatabaseController): Promise<void> {
  const rowId = await openSheet<string>(
    (close) => <UnscheduledEvents database={database} onChosen={close} />,
    {
      title: t('calendar.settings.unscheduledEventsTitle'),
      withDragHandle: true,
      backgroundColor: 'var(--raised)',
    },
  );
  if (rowId) await openRow({ viewId: database.viewId, rowId });
}

function UnscheduledEvents({
  database,
  onChosen,
}: {
  database: DatabaseController;
  onChosen: (rowId: string) => void;
}) {
  const events = useStore(database, (state) => state.events);
  return (
    <div className={css.unscheduled}>
      <StyledText as="h2" fontSize={16} fontWeight={500} maxLines={3} color="var(--text-strong)">
        {t('calendar.settings.unscheduledEventsTitle')}
      </StyledText>
      <ul>
        {daysOfEvents(events).withoutDate.map(({ rowId, title }) => (
          <li key={rowId}>
            <TapArea className={css.unscheduledEvent} pressReach={10} onTap={() => onChosen(rowId)}>
              <StyledText
                fontSize={16}
                color={title ? 'var(--text-strong)' : 'var(--text-2)'}
                overflow="ellipsis"
              >
                {title || t('calendar.defaultNewCalendarTitle')}
              </StyledText>
            </TapArea>
          </li>
        ))}
      </ul>
    </div>
  );
}
