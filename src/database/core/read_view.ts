import { makeSuccess } from '~/base/result.ts';
import { type CoreResult, send, sendAndRead } from '~/bridge/dispatch.ts';
import { logRefusal } from '~/bridge/log_refusal.ts';
import { DatabaseLayoutPB } from '~proto/database_pb.ts';
import type { ChangeQueue } from './change_queue.ts';
import { eventsOf } from './events/event_list.ts';
import { readGroups } from './groups/group_list.ts';
import { readDatabase } from './rows/packed_rows.ts';
import { type ViewData, withFields } from './view_data.ts';

/**
 * Reads all that a view shows. An answer holds whatever was reported before it, so it takes the place of
 * what was there; what is reported later is then applied to it.
 */
export async function readView(viewId: string, queue: ChangeQueue<ViewData>): Promise<CoreResult<void>> {
  const view = { value: viewId };
  const take = async <Answer>(
    sent: Promise<CoreResult<Answer>>,
    put: (data: ViewData, answer: Answer) => ViewData,
  ) => {
    const answer = await sent;
    if (answer.kind === 'failure') logRefusal(answer.failure);
    else queue.add(() => (data) => put(data, answer.value));
    return answer;
  };

  const database = await take(
    sendAndRead(readDatabase, 'GetDatabase', view),
    (data, { database: { layoutType: layout }, rows }) => ({ ...data, layout, rows }),
  );
  if (database.kind === 'failure') return database;
  const { layoutType: layout } = database.value.database;
  // All there are by now: one may have come since the database was read.
  const fields = await take(send('GetFields', { viewId }), (data, { items }) =>
    withFields(data, { fields: items }),
  );
  if (fields.kind === 'failure') return fields;
  const [, , settings] = await Promise.all([
    take(send('GetAllFilters', view), (data, { items }) => withFields(data, { filters: items })),
    take(send('GetAllSorts', view), (data, { items }) => withFields(data, { sorts: items })),
    take(send('GetAllFieldSettings', view), (data, { items }) => withFields(data, { settings: items })),
    take(send('GetDatabaseSetting', view), (data, { groupSettings }) =>
      withFields(data, { groupSettings: groupSettings?.items ?? [] }),
    ),
    take(sendAndRead(readGroups, 'GetGroups', view), (data, groups) => ({ ...data, groups })),
    layout === DatabaseLayoutPB.Calendar &&
      take(send('GetAllCalendarEvents', { viewId }), (data, { items }) => ({
        ...data,
        events: eventsOf(items),
      })),
    take(send('GetLayoutSetting', { viewId, layout }), (data, layoutSetting) => ({ ...data, layoutSetting })),
  ]);
  // The view can be shown without the others. Without the settings it would show what is hidden.
  return settings.kind === 'failure' ? settings : makeSuccess(undefined);
}
