/*
 * Turns what the core reports of one view into changes of its data and adds them to a queue. Many
 * are plain functions from old data to new. Where a report doesn't hold enough, as with the events
 * of a calendar or the settings of new fields, the missing part is read first and the change comes
 * as a promise. When a board or calendar has lost its field, the view is also read again.
 */
import { type CoreResult, send, sendAndRead } from '~/bridge/dispatch.ts';
import { logRefusal } from '~/bridge/log_refusal.ts';
import { listen, listenToAll } from '~/bridge/notifications.ts';
import { DatabaseLayoutPB } from '~proto/database_pb.ts';
import type { DatabaseFieldChangesetPB, FieldSettingsPB } from '~proto/field_pb.ts';
import type { Change, ChangeQueue } from './change_queue.ts';
import { type Events, readAllEvents, readChangedEvents } from './events/event_list.ts';
import {
  changeFieldSettings,
  changeFields,
  changeFilters,
  changeSorts,
  viewSettingOf,
} from './fields/view_fields.ts';
import { changeGroupRows, changeGroups, groupOf } from './groups/group_list.ts';
import { changeRows, deleteRows, insertRows, moveRow, orderRows } from './rows/row_list.ts';
import { type ViewData, withFields, withMoveReported } from './view_data.ts';

/** Puts all that is reported of a view into its queue, until the function that it returns is called. */
export function followView(
  viewId: string,
  queue: ChangeQueue<ViewData>,
  layout: () => DatabaseLayoutPB | undefined,
): () => void {
  // Asked at each report, since the layout can change while the view is followed. As long as it is
  // unknown, the view doesn't count as a calendar.
  const isCalendar = () => layout() === DatabaseLayoutPB.Calendar;
  // Makes a listener of a function that prepares a change. A failed result is logged and adds
  // nothing to the queue.
  const on =
    <Payload>(prepare: (payload: Payload) => Change<ViewData> | Promise<Change<ViewData>>) =>
    (result: CoreResult<Payload>) => {
      if (result.kind === 'failure') logRefusal(result.failure);
      else queue.add(() => prepare(result.value));
    };
  const stopListening = listen(viewId, {
    DidUpdateFields: on((changes) => prepareFields(viewId, changes)),
    DidUpdateFieldSettings: on(
      (settings) => (data) => withFields(data, changeFieldSettings(data.fields, settings)),
    ),
    DidUpdateFilter: on((filters) => (data) => withFields(data, changeFilters(data.fields, filters))),
    DidUpdateSort: on((sorts) => (data) => withFields(data, changeSorts(data.fields, sorts))),
    DidUpdateSettings: on((setting) => (data) => withFields(data, viewSettingOf(setting))),
    DidUpdateViewRows: on((changes) => {
      const change: Change<ViewData> = (data) => ({ ...data, rows: changeRows(data.rows, changes) });
      // Only a calendar needs its events brought up to date with the rows; both then change in one
      // step.
      return isCalendar() ? withEvents(change, readChangedEvents(viewId, changes)) : change;
    }),
    DidUpdateViewRowsVisibility: on(({ invisibleRows, visibleRows }) => (data) => ({
      ...data,
      rows: insertRows(deleteRows(data.rows, invisibleRows), visibleRows),
    })),
    DidReorderRows: on(({ rowOrders }) => (data) => ({ ...data, rows: orderRows(data.rows, rowOrders) })),
    DidReorderSingleRow: on(
      (moved) => (data) => withMoveReported({ ...data, rows: moveRow(data.rows, moved) }, moved.rowId),
    ),
    DidGroupByField: on(({ initialGroups }) => {
      // The request isn't awaited, so it doesn't hold up this change, which leaves the view
      // without groups for now.
      if (initialGroups.length === 0) void askForField(viewId);
      return (data) => ({ ...data, groups: initialGroups.map(groupOf) });
    }),
    DidUpdateNumOfGroups: on((changes) => (data) => ({
      ...data,
      groups: changeGroups(data.groups, changes),
    })),
    // A view keeps settings for the layouts that it doesn't have at present, too.
    DidUpdateLayoutSettings: on((layoutSetting) => {
      // A setting of another layout leaves the data as it is, down to the same object.
      if (layoutSetting.layoutType !== layout()) return (data) => data;
      if (layoutSetting.calendar?.fieldId === '') void askForField(viewId);
      const change: Change<ViewData> = (data) => ({ ...data, layoutSetting });
      // Another field may tell the dates.
      return isCalendar() ? withEvents(change, readAllEvents(viewId)) : change;
    }),
  });
  // A group's rows are reported under the group's own id.
  const stopListeningToGroups = listenToAll({
    DidUpdateGroupRow: on((changes) => (data) => ({
      ...data,
      groups: changeGroupRows(data.groups, changes),
    })),
  });
  // Both have to stop, as groups are listened to apart from the view.
  return () => {
    stopListening();
    stopListeningToGroups();
  };
}

/** Reads an open view again: the core then gives it another field in place of the lost one that arranged it. */
async function askForField(viewId: string): Promise<void> {
  // What the answer holds is dropped here; only a refusal is logged.
  const answer = await sendAndRead(() => {}, 'GetDatabase', { value: viewId });
  if (answer.kind === 'failure') logRefusal(answer.failure);
}

/**
 * Makes one change of two, so that rows or settings never go in without their events. What was
 * read is applied to the events that the data has when the change runs, not to those at the time
 * of reading.
 */
const withEvents = async (
  change: Change<ViewData>,
  reading: Promise<(events: Events) => Events>,
): Promise<Change<ViewData>> => {
  const changeEvents = await reading;
  return (data) => change({ ...data, events: changeEvents(data.events) });
};

/** The settings of new fields are read first: a hidden one would else show for a moment. */
function prepareFields(
  viewId: string,
  changes: DatabaseFieldChangesetPB,
): Change<ViewData> | Promise<Change<ViewData>> {
  // An insertion without a field is left out, as in changeFields.
  const inserted = changes.insertedFields.flatMap(({ field }) => (field ? [{ fieldId: field.id }] : []));
  // The fields go in first; then withMoveReported is called for each new one, as it is for a
  // single row that moved.
  const changeWith =
    (newSettings: readonly FieldSettingsPB[]): Change<ViewData> =>
    (data) =>
      inserted.reduce(
        (changed, { fieldId }) => withMoveReported(changed, fieldId),
        withFields(data, changeFields(data.fields, changes, newSettings)),
      );
  if (inserted.length === 0) return changeWith([]);
  return send('GetFieldSettings', { viewId, fieldIds: { items: inserted } }).then((answer) => {
    // After a refusal the fields go in all the same, just without settings of their own.
    if (answer.kind === 'failure') logRefusal(answer.failure);
    return changeWith(answer.kind === 'success' ? answer.value.items : []);
  });
}
