/*
 * Runs the reminders service against a core in memory and checks that stored reminders follow the
 * dates in cells and texts. A test sets a date and its reminder, changes something, and polls
 * until the core or the service agrees, since the service follows on its own time.
 * `services.reset()` plays the end of the app; the next call of `reminders()` starts the service
 * again, and `isInStep` tells when it has compared its reminders with their dates. The dates lie
 * in 2087 so that they are still to come when the tests run.
 */
import { fromBinary } from '@bufbuild/protobuf';
import { beforeEach, expect, test, vi } from 'vitest';
import { momentOfDay, secondsOf } from '~/base/calendar_day.ts';
import { makeSuccess } from '~/base/result.ts';
import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import {
  changeCellDate,
  chooseCellReminder,
  clearCellDate,
  takeReminderFromCell,
} from '~/database/cells/date/change_cell_date.ts';
import { answerOf, DatabaseInMemory } from '~/database/testing/database_in_memory.ts';
import { nameRowInReminders } from '~/database/views/row/use_row_in_reminders.ts';
import { DateCellDataPBSchema } from '~proto/cell_pb.ts';
import { BlockActionTypePB } from '~proto/document_pb.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { storedDateMention } from './date_mention.ts';
import { comingReminders, dueReminders } from './due_reminders.ts';
import { makeReminder, timeOfReminder, withOption } from './reminder.ts';
import { remindersKey } from './reminders.ts';

/**
 * Both are made anew before each test, so no reminder is carried from one to the next.
 */
let database: DatabaseInMemory;
let cellId: { viewId: string; rowId: string; fieldId: string };
beforeEach(async () => {
  database = await DatabaseInMemory.start();
  const { viewId, state } = database.grid;
  const { field } = state.fields.find(({ field }) => field.fieldType === FieldType.DateTime)!;
  cellId = { viewId, rowId: state.rows[0]!.rowId, fieldId: field.id };
  // The day from which the expected times are counted: one day before it is "2087-03-11 09:00".
  await setDay('2087-03-12');
});

/**
 * Noon without a zone is local time. A bare "2087-03-12" would be midnight in UTC, which is still
 * the day before in the Americas.
 */
const setDay = (text: string) =>
  changeCellDate(cellId, () => ({ start: momentOfDay(new Date(`${text}T12:00`)) }));
/**
 * Asks for the service each time instead of keeping it, as `services.reset()` replaces it. The
 * first call after a reset starts it.
 */
const reminders = () => services.get(remindersKey);
/** What the core has: "2087-03-11 09:00". */
const stored = async () =>
  answerOf(await send('GetAllReminders')).items.map((reminder) =>
    timeOfReminder(reminder).toLocaleString('sv').slice(0, 16),
  );
/**
 * Counts what the service would still show, whereas `stored` asks the core. A quiet reminder is
 * missing here but remains there.
 */
const coming = () => comingReminders(reminders().state, new Date()).length;
/**
 * After a reset this also starts the service, through `reminders()`.
 */
const inStep = () => expect.poll(() => reminders().state.isInStep).toBe(true);

test('a reminder comes with its date, follows it and goes with it', async () => {
  await chooseCellReminder(cellId, 'oneDayBefore');
  expect(await stored()).toEqual(['2087-03-11 09:00']);
  await chooseCellReminder(cellId, 'twoDaysBefore');
  await setDay('2087-03-31');
  // Two days before March 31. The option stays with the reminder when the date moves, and the time
  // is worked out anew.
  await expect.poll(stored).toEqual(['2087-03-29 09:00']);

  await changeCellDate(cellId, () => ({ includeTime: true, start: new Date('2087-03-31T14:00') }));
  await chooseCellReminder(cellId, 'thirtyMinsBefore');
  const timestamp = secondsOf(new Date('2087-04-02T08:15'));
  // Moves the date by a request to the core, past the functions for cells: the reminder must
  // follow this way, too. Thirty minutes before 08:15 is 07:45.
  await send('MoveCalendarEvent', { cellPath: cellId, timestamp });
  await expect.poll(stored).toEqual(['2087-04-02 07:45']);
  // Without a time of day, "thirty minutes before" has nothing to count from. The reminder then
  // comes at nine on the day itself.
  await changeCellDate(cellId, () => ({ includeTime: false }));
  await expect.poll(stored).toEqual(['2087-04-02 09:00']);

  await clearCellDate(cellId);
  await expect.poll(stored).toEqual([]);
  // The service's own list must be empty as well, not only the core's.
  expect(reminders().state.reminders).toEqual([]);
});

test('a reminder that is deleted leaves no clock on its date, and a new one comes again', async () => {
  await chooseCellReminder(cellId, 'oneDayBefore');
  const [{ id } = { id: '' }] = reminders().state.reminders;
  // The cell names a different reminder, so this request must leave its own in place.
  answerOf(await takeReminderFromCell(cellId, 'another'));
  expect(await stored()).toHaveLength(1);
  answerOf(await takeReminderFromCell(cellId, id));
  await expect.poll(stored).toEqual([]);
  // The date must stop naming the reminder, or it would still show a clock for one that no longer
  // exists.
  const { data } = answerOf(await send('GetCell', cellId));
  expect(fromBinary(DateCellDataPBSchema, data).reminderId).toBe('');
  await chooseCellReminder(cellId, 'twoDaysBefore');
  expect(await stored()).toEqual(['2087-03-10 09:00']);
});

test('a date without a reminder has none, and one that is refused leaves none behind', async () => {
  await chooseCellReminder(cellId, 'onDayOfEvent');
  await chooseCellReminder(cellId, 'none');
  await expect.poll(stored).toEqual([]);

  // The core refuses to write the reminder into the cell. What was added for it must then be taken
  // back both in the core and in the service.
  database.core.refuse('UpdateDateCell', ErrorCode.Internal);
  expect(await chooseCellReminder(cellId, 'onDayOfEvent')).toMatchObject({ kind: 'failure' });
  expect([await stored(), reminders().state.reminders]).toEqual([[], []]);
});

/**
 * The first request only moves the view to the trash, from where it could be restored. The second
 * removes it from there.
 */
const deleteForGood = async (id: string) => {
  await send('DeleteView', { items: [id] });
  await send('PermanentlyDeleteTrashItem', { items: [{ id }] });
};
/**
 * Each row has a name, a change and what the core should hold afterwards. The rows serve twice:
 * with the service running, and with the change made while it is stopped.
 */
const changes: [string, () => Promise<unknown>, string[]][] = [
  ['the date moves', () => setDay('2087-04-30'), ['2087-04-29 09:00']],
  ['the date is cleared', () => clearCellDate(cellId), []],
  ['the field is deleted', () => send('DeleteField', cellId), []],
  ['the table is deleted for good', () => deleteForGood(cellId.viewId), []],
];
test.each(changes)('when %s, the reminder follows', async (_what, change, outcome) => {
  await chooseCellReminder(cellId, 'oneDayBefore');
  await change();
  await expect.poll(stored).toEqual(outcome);
});
test.each(changes)(
  'when %s and the app ends at that moment, the next start finds it',
  async (_, change, outcome) => {
    await chooseCellReminder(cellId, 'oneDayBefore');
    // With the service stopped before the change, nobody follows it. The old time found in the
    // core below proves that the next start does the work.
    await services.reset();
    await change();
    expect(await stored()).toEqual(['2087-03-11 09:00']);
    await inStep();
    // Needs no polling: once the service is in step, its corrections have reached the core.
    expect(await stored()).toEqual(outcome);
  },
);

test('a reminder keeps quiet while its date can’t be seen', async () => {
  await chooseCellReminder(cellId, 'oneDayBefore');
  await inStep();
  // A view in the trash can come back, so its reminder is silenced and not removed. The deleted
  // row and the changed field type below are the same case.
  await send('DeleteView', { items: [cellId.viewId] });
  await expect.poll(coming).toBe(0);
  // By April the reminder of March 11 would be due, but a quiet one mustn't be shown either.
  expect(dueReminders(reminders().state, new Date('2087-04-01'))).toEqual([]);
  await send('RestoreTrashItem', { id: cellId.viewId });
  await expect.poll(coming).toBe(1);
  await send('DeleteRow', cellId);
  await expect.poll(coming).toBe(0);
  await send('RestoreRow', cellId);
  await expect.poll(coming).toBe(1);
  // The cell can still be read, but no longer as a date. `DateFinder` calls that hidden, not gone.
  await send('UpdateFieldType', { ...cellId, fieldType: FieldType.RichText });
  await expect.poll(coming).toBe(0);
  await send('UpdateFieldType', { ...cellId, fieldType: FieldType.DateTime });
  await expect.poll(coming).toBe(1);
  // The core has kept the reminder through all of this, with its time unchanged.
  expect(await stored()).toEqual(['2087-03-11 09:00']);
});

const reminded = { moment: new Date('2087-03-12T12:00'), includeTime: false };
const reminderOption = 'oneDayBefore';
/** A block's data with a date that names this reminder. */
function textWithDate(reminderId: string, date = reminded.moment): string {
  // `date` may differ from `reminded`, by which `addBlock` sets the reminder's time. The text and
  // its reminder then disagree, and the next start has to bring them together.
  const mention = storedDateMention({ date, includeTime: false, reminderOption, reminderId });
  return JSON.stringify({ delta: [{ insert: '$', attributes: { mention } }] });
}

/** Adds a block to a stored document, and the reminders that it names. */
async function addBlock(documentId: string, id: string, data: string, names: readonly string[], more = {}) {
  const { pageId } = answerOf(await send('OpenDocument', { documentId }));
  const block = { id, ty: 'paragraph', data, childrenId: `children of ${id}` };
  const payload = { block, parentId: pageId, prevId: '', textId: '' };
  const actions = [{ action: BlockActionTypePB.Insert, payload }];
  answerOf(await send('ApplyAction', { documentId, actions }));
  for (const name of names) {
    // `more` adds to the reminder's `meta`, such as the table and row that a text belongs to.
    const made = makeReminder(name, documentId, { block_id: id, ...more });
    const reminder = withOption(made, reminded, reminderOption, new Date());
    // The block that names the reminder is stored already, so the callback has nothing left to
    // write and only reports success.
    await reminders().add(reminder, async () => makeSuccess(undefined));
  }
}

/**
 * The page's id also serves as its document's id, so it can go straight to `addBlock`.
 */
async function addPage(): Promise<string> {
  const page = { parentViewId: database.workspaceId, layout: ViewLayoutPB.Document };
  return answerOf(await send('CreateView', page)).id;
}

test('a reminder in the notes of a row keeps quiet while their table lies in the trash', async () => {
  const { viewId, rowId } = cellId;
  const { documentId } = answerOf(await send('GetRowMeta', { viewId, rowId }));
  await send('CreateOrphanView', { viewId: documentId });
  const { value: databaseId } = answerOf(await send('GetDatabaseId', { value: viewId }));
  const calendar = await database.addView(ViewLayoutPB.Calendar);
  // Names the calendar and not the grid, although both show the same table. Deleting the calendar
  // then forces a search for another view of it.
  const place = { view_id: calendar.viewId, row_id: rowId, database_id: databaseId };
  await addBlock(documentId, 'b', textWithDate('call'), ['call'], place);
  await inStep();

  await deleteForGood(calendar.viewId);
  // The search compares database ids, finds the grid, and the reminder names that from now on.
  await expect.poll(() => reminders().state.reminders[0]?.meta.view_id).toBe(viewId);
  expect(coming()).toBe(1);
  await send('DeleteView', { items: [viewId] });
  await expect.poll(coming).toBe(0);
  await send('RestoreTrashItem', { id: viewId });
  await expect.poll(coming).toBe(1);
  // Now no view of the table is left, not even in the trash, so the reminder itself has to go.
  await deleteForGood(viewId);
  await expect.poll(stored).toEqual([]);
});

test('the reminders of a deleted row and its notes wait for it, and go when it can’t come back any more', async () => {
  const { viewId, rowId } = cellId;
  const { documentId } = answerOf(await send('GetRowMeta', { viewId, rowId }));
  await send('CreateOrphanView', { viewId: documentId });
  const { id: below } = answerOf(await send('CreateView', { parentViewId: documentId }));
  // Writes the row's place into the reminders of its notes and of the pages below them. Without it
  // they couldn't be silenced along with the row.
  const leaveRow = nameRowInReminders(documentId, { viewId, rowId });
  await chooseCellReminder(cellId, 'oneDayBefore');
  await addBlock(documentId, 'b', textWithDate('call'), ['call']);
  await addBlock(below, 'b', textWithDate('write'), ['write']);
  const named = () => reminders().state.reminders.filter(({ meta }) => meta.database_id).length;
  // Waits for the cell's reminder, the one in the notes and the one on the page below. Leaving
  // earlier could keep some without their table.
  await expect.poll(named).toBe(3);
  leaveRow();
  await inStep();

  // The second round begins with reminders that have already been silenced, looked up by a new
  // start and woken again.
  for (let times = 0; times < 2; times++) {
    await send('DeleteRow', cellId);
    await expect.poll(coming).toBe(0);
    await startAgain();
    // None is coming, yet the core still has all three: the row is hidden, not gone.
    expect([coming(), (await stored()).length]).toEqual([0, 3]);
    await send('RestoreRow', cellId);
    await expect.poll(coming).toBe(3);
  }
  await send('DeleteRow', cellId);
  await expect.poll(coming).toBe(0);
  // Once the core has been started anew, the deleted row can't be restored, and the next look
  // finds its dates gone.
  await database.core.initSdk(JSON.stringify({ custom_app_path: '/data' }));
  await startAgain();
  await expect.poll(stored).toEqual([]);
});

test('one on a page below a row’s notes keeps quiet, too, until the page is moved out of there', async () => {
  const { viewId, rowId } = cellId;
  const { documentId } = answerOf(await send('GetRowMeta', { viewId, rowId }));
  await send('CreateOrphanView', { viewId: documentId });
  const inRow = { parentViewId: documentId, layout: ViewLayoutPB.Document };
  const { id } = answerOf(await send('CreateView', inRow));
  // Two levels below the notes, so the way up to them leads over another page.
  const below = answerOf(await send('CreateView', { ...inRow, parentViewId: id }));
  const leaveRow = nameRowInReminders(documentId, { viewId, rowId });
  await addBlock(below.id, 'b', textWithDate('call'), ['call']);
  await expect.poll(() => reminders().state.reminders[0]?.meta.around_view_id).toBe(viewId);
  leaveRow();
  await inStep();
  await send('DeleteView', { items: [viewId] });
  await expect.poll(coming).toBe(0);
  await send('RestoreTrashItem', { id: viewId });
  await expect.poll(coming).toBe(1);
  // Moves the page in between, and the one with the reminder goes along. The way up no longer ends
  // at the row's notes, so the table's deletion doesn't concern it.
  await send('MoveNestedView', { viewId: id, newParentId: database.workspaceId });
  await send('DeleteView', { items: [viewId] });
  await startAgain();
  expect(coming()).toBe(1);
});

/** The next start, which looks at all dates. */
async function startAgain(): Promise<void> {
  await services.reset();
  await inStep();
}

test('three starts after a reminder in a text has come and was read, there is silence', async () => {
  const page = await addPage();
  // `addBlock` first sets the reminder for 2087. The start that follows moves it to the text's
  // date in 2021, and so into the past.
  await addBlock(page, 'b', textWithDate('call', new Date('2021-03-12T15:04:05.678')), ['call']);
  await startAgain();
  await reminders().update({ id: 'call', isAck: true, isRead: true });
  // A start that took the unchanged date for a moved one and dropped the marks would show the
  // reminder again.
  for (let start = 1; start <= 3; start++) {
    await startAgain();
    expect(dueReminders(reminders().state, new Date())).toEqual([]);
    expect(reminders().state.reminders).toMatchObject([{ isAck: true, isRead: true }]);
  }
});

test('a text that can’t be read whole keeps its reminders, and holds up no others; each text is read once', async () => {
  const page = await addPage();
  await addBlock(page, 'whole', textWithDate('a', new Date('2087-04-02T12:00')), ['a']);
  // Without its end the text is no valid JSON. The reminder "b" can't be found in it, but that
  // doesn't prove that its date is gone.
  await addBlock(page, 'cut off', textWithDate('b').slice(0, -9), ['b']);
  await chooseCellReminder(cellId, 'oneDayBefore');
  await services.reset();
  await setDay('2087-04-30');
  const before = database.core.requestsOf('GetDocumentData').length;
  await inStep();
  // "a" moves to the day before April 2, "b" keeps its old time, and the cell's reminder follows
  // to the day before April 30.
  expect(await stored()).toEqual(['2087-04-01 09:00', '2087-03-11 09:00', '2087-04-29 09:00']);
  // Both "a" and "b" lie in one document, which `DateFinder` reads a single time for the two.
  expect(database.core.requestsOf('GetDocumentData')).toHaveLength(before + 1);
});

test('a date or a text that can’t be read for a moment keeps its reminder', async () => {
  await chooseCellReminder(cellId, 'oneDayBefore');
  await addBlock(await addPage(), 'b', textWithDate('call'), ['call']);
  await services.reset();
  // `Internal` says nothing about the date, unlike `RecordNotFound`: the outcome is unknown, and
  // nothing may be removed because of it.
  for (const event of ['GetCell', 'GetDocumentData'] as const)
    database.core.refuse(event, ErrorCode.Internal);
  await inStep();
  for (const event of ['GetCell', 'GetDocumentData'] as const) database.core.allow(event);
  expect(await stored()).toEqual(['2087-03-11 09:00', '2087-03-11 09:00']);
  await reminders().remove('call');
  // The cell's reminder still follows its date after the failed look.
  await setDay('2087-04-30');
  await expect.poll(stored).toEqual(['2087-04-29 09:00']);
});

test('a list of reminders that can’t be read at the start is read a minute later', async () => {
  await chooseCellReminder(cellId, 'oneDayBefore');
  await services.reset();
  database.core.refuse('GetAllReminders', ErrorCode.Internal);
  const asked = () => database.core.requestsOf('GetAllReminders').length;
  const before = asked();
  // Only `setTimeout` is faked, which lets the test skip the minute.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  reminders();
  await expect.poll(asked).toBe(before + 1);
  // The timer for the second try must exist before the clock is moved on, or nothing would fire.
  await expect.poll(() => vi.getTimerCount()).toBe(1);
  // Allowed before the clock moves, so that the second try succeeds.
  database.core.allow('GetAllReminders');
  vi.advanceTimersByTime(60_000);
  vi.useRealTimers();
  await inStep();
  expect(coming()).toBe(1);
});

test('a reminder outlasts the tab in which it was set', async () => {
  const { viewId } = await database.addView(ViewLayoutPB.Calendar);
  // Set through the calendar, so the reminder's `objectId` is at first the calendar's id and not
  // the grid's.
  await chooseCellReminder({ ...cellId, viewId }, 'oneDayBefore');
  await deleteForGood(viewId);
  await expect.poll(() => reminders().state.reminders[0]?.objectId).toBe(database.grid.viewId);
  await setDay('2087-04-30');
  await expect.poll(stored).toEqual(['2087-04-29 09:00']);
});

test('one that falls due while the app is closed is due at the next start, until it was shown', async () => {
  await chooseCellReminder(cellId, 'oneDayBefore');
  const due = (day: string) => dueReminders(reminders().state, new Date(day)).map(({ id }) => id);
  await services.reset();
  // Asking starts the service, but nothing is due until it is in step: the date might have moved
  // or gone in the meantime.
  expect(due('2087-03-12')).toEqual([]);
  await inStep();
  // One minute before nine, the reminder's time.
  expect(due('2087-03-11T08:59')).toEqual([]);
  const [id = ''] = due('2087-03-12');
  // Acknowledging is left to whoever shows it. The mark must outlast the next start, or the
  // reminder would be due again.
  await reminders().update({ id, isAck: true });
  await services.reset();
  await inStep();
  expect(due('2087-03-12')).toEqual([]);
});
