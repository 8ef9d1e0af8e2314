/*
 * Runs the editor, the clipboard and the reminders against an in-memory workspace, and checks that
 * the core's reminders agree with the dates in a page's text. Before each test a new page gets one
 * date, 12 March 2087, that reminds a day before. Tests then edit through the shared state and
 * poll the core, since reminders are stored some time after an edit is applied. Opening another
 * page replaces state and leave, so a test leaves the old page first.
 */
import { beforeEach, expect, test } from 'vitest';
import { momentOfDay } from '~/base/calendar_day.ts';
import { makeSuccess } from '~/base/result.ts';
import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { answerOf } from '~/database/testing/database_in_memory.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import { caretAt, selectionIn } from '~/editor/core/selection.ts';
import { redoCommand, undoCommand } from '~/editor/core/undo_commands.ts';
import { copiedContent } from '~/editor/services/clipboard/copy_selection.ts';
import { pasteContent } from '~/editor/services/clipboard/paste_content.ts';
import { makeReminder, timeOfReminder } from '~/notifications/reminder.ts';
import { remindersKey } from '~/notifications/reminders.ts';
import { type ClipboardContent, fillClipboard } from '~/platform/clipboard.ts';
import { AppearanceSettings, appearanceSettingsKey } from '~/settings/appearance_settings.ts';
import { defaultTheme } from '~/ui_kit/theme/built_in_themes.ts';
import { WorkspaceInMemory } from '~/workspace/testing/workspace_in_memory.ts';
import { BlockActionTypePB } from '~proto/document_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { runBlockAction } from '../../block_actions/run_block_action.ts';
import { documentIdKey, joinDocument, type Membership } from '../../session/document_session.ts';
import { insertInLine } from '../insert_in_line.ts';
import { dateOf, mentionAttributes } from '../mention.ts';
import { mentionsIn } from '../mentions_in.ts';
import { changeDateMention } from './change_date_mention.ts';
import { takeReminderFromText } from './take_reminder_from_text.ts';

let workspace: WorkspaceInMemory;
let pageId: string;
let state: EditorState;
let leave: Membership['leave'];

async function addPage(): Promise<string> {
  const { id: parentViewId } = workspace;
  return answerOf(await send('CreateView', { parentViewId, layout: ViewLayoutPB.Document })).id;
}

/**
 * Points the shared state and leave at this page. The caret goes to the start of the first block,
 * so the next insertInLine puts its date at offset 0, before those already there.
 */
async function open(id: string): Promise<void> {
  const joined = joinDocument(id);
  state = answerOf(await joined.opening).editorState;
  state.selection = caretAt([0]);
  leave = joined.leave;
}

beforeEach(async () => {
  workspace = await WorkspaceInMemory.start();
  const looks = answerOf(await send('GetAppearanceSetting'));
  const formats = answerOf(await send('GetDateTimeSettings'));
  services.register(appearanceSettingsKey, () => new AppearanceSettings(looks, formats, defaultTheme));
  pageId = await addPage();
  await open(pageId);
  insertInLine(state, mentionAttributes(dateOf(new Date('2087-03-12T12:00'))));
  // An edit of its own turns the reminder on. The day before 12 March at nine gives the 2087-03-11
  // 09:00 with which most tests begin.
  changeDateMention(state, line(), 0, () => ({ reminderOption: 'oneDayBefore' }));
});

/**
 * Looks the block up anew on each call, so it also fits after an edit, an undo or the opening of
 * another page.
 */
const line = (index = 0) => state.document.root.childAt(index)!;
/** The ids that the dates in the open text name. */
const named = () =>
  mentionsIn(state.document.root).map(({ mention }) => (mention.type === 'date' ? mention.reminderId : ''));
/** What the core has: one reminder for each date, and no other. */
async function reminded(): Promise<string[]> {
  // The ids are compared for the open page alone, but the times come from the whole core. So a
  // reminder left behind on another page shows up as one time too many.
  const reminders = answerOf(await send('GetAllReminders')).items;
  const open = reminders.filter(({ objectId }) => objectId === state.services.get(documentIdKey));
  expect(open.map(({ id }) => id).sort()).toEqual(named().sort());
  // Swedish writes a moment as 2087-03-11 09:00:00. Its first 16 characters leave out the seconds,
  // and sorting them as text sorts them by time.
  return reminders.map((reminder) => timeOfReminder(reminder).toLocaleString('sv').slice(0, 16)).sort();
}
/** What a copy of the selection leaves on the clipboard. */
function copy(): ClipboardContent {
  const content = copiedContent(state)!;
  // This event keeps nothing that it is given, so tests paste the returned content instead.
  const event = { preventDefault() {}, clipboardData: { setData() {} } };
  fillClipboard(event as unknown as ClipboardEvent, content);
  return content;
}
/**
 * Times must be given in ascending order, as reminded sorts its own. Without any, it waits until
 * the core has no reminder at all. A mismatch of ids within reminded also leads to another try.
 */
const eventually = (...times: string[]) => expect.poll(reminded).toEqual(times);

test('a reminder follows its date, goes with it and comes back by undo', async () => {
  await eventually('2087-03-11 09:00');
  changeDateMention(state, line(), 0, () => ({ date: new Date('2087-04-02T12:00') }));
  await eventually('2087-04-01 09:00');
  changeDateMention(state, line(), 0, () => ({ includeTime: true, reminderOption: 'thirtyMinsBefore' }));
  await eventually('2087-04-02 11:30');
  // Ends the undo step here, so that the undo below takes back the deletion alone. Otherwise the
  // date could come back with an earlier day or option.
  state.undoManager.seal();
  const edit = createTransaction(state);
  edit.deleteText(line(), 0, 1);
  state.apply(edit);
  await eventually();
  // The restored date still names its old id, which the core no longer knows, so keepReminders
  // makes that reminder again.
  undoCommand.handler(state);
  await eventually('2087-04-02 11:30');
  redoCommand.handler(state);
  await eventually();
});

test('a reminder that counts from the unseen time of a mere day keeps it when the day changes', async () => {
  // It has an option but no id: giveOwnReminders supplies one when the date enters the text. The
  // time isn't shown, yet the reminder counts from it and comes at 17:20.
  const reminded = { includeTime: false, reminderId: undefined, reminderOption: 'atTimeOfEvent' } as const;
  insertInLine(state, mentionAttributes({ type: 'date', date: new Date('2087-03-13T17:20'), ...reminded }));
  await eventually('2087-03-11 09:00', '2087-03-13 17:20');
  // The second date stands at offset 1, as each date takes up one letter. Only its day is changed,
  // and 17:20 must survive.
  changeDateMention(state, line(), 1, () => ({ date: momentOfDay(new Date('2087-04-02T00:00')) }));
  await eventually('2087-03-11 09:00', '2087-04-02 17:20');
});

test('one that was deleted after it had come stays away', async () => {
  // A day in the past makes a reminder that has already come. It is stored all the same, because
  // this edit changed its date.
  changeDateMention(state, line(), 0, () => ({ date: new Date('2021-04-02T12:00') }));
  await eventually('2021-04-01 09:00');
  const [comeId] = named();
  // Removes it from the core only. The text goes on naming the id, which is what could bring it
  // back.
  await services.get(remindersKey).remove(comeId!);
  await leave();
  await open(pageId);
  // The new date lands before the old one. Turning its reminder on makes keepReminders go through
  // all dates of the page, and the old one, untouched by that edit, must not be made again.
  insertInLine(state, mentionAttributes(dateOf(new Date('2087-03-12T12:00'))));
  changeDateMention(state, line(), 0, () => ({ reminderOption: 'oneDayBefore' }));
  const ids = async () => answerOf(await send('GetAllReminders')).items.map(({ id }) => id);
  await expect.poll(ids).toEqual([named()[0]]);
  expect(named()[1]).toBe(comeId);
});

test('each copy has a reminder of its own, whichever way it was made', async () => {
  state.selection = selectionIn([0], 0, 1);
  const copied = copy();
  expect(copied.text).toBe('Mar 12, 2087');
  // Behind the date, so that the paste adds a second one and doesn't replace the first.
  state.selection = caretAt([0], 1);
  await pasteContent(state, copied);
  // The line now has two dates, and its duplicate has two more: four reminders at the same time.
  runBlockAction(state, line(), 'duplicate');
  await eventually(...Array(4).fill('2087-03-11 09:00'));
  // Silencing one copy must take away one reminder and leave three, which holds only if no two
  // share an id.
  changeDateMention(state, line(1), 0, () => ({ reminderOption: 'none' }));
  await expect.poll(() => services.get(remindersKey).state.reminders.length).toBe(3);
});

test('a date that is cut out and pasted on another page has one reminder, there', async () => {
  await eventually('2087-03-11 09:00');
  state.selection = selectionIn([0], 0, 1);
  const copied = copy();
  const edit = createTransaction(state);
  edit.deleteText(line(), 0, 1);
  state.apply(edit);
  await leave();
  await open(await addPage());
  await pasteContent(state, copied);
  // The first page's reminder must be gone as well, for reminded lists the times of all pages.
  await eventually('2087-03-11 09:00');
});

test('dates that somebody else has put on the clipboard come without reminders', async () => {
  await eventually('2087-03-11 09:00');
  state.selection = selectionIn([0], 0, 1);
  const copied = copy();
  state.selection = caretAt([0], 1);
  // The HTML carries the mark of this copy. With another in its place the date is still pasted,
  // but without a reminder id.
  await pasteContent(state, { ...copied, html: copied.html!.replace(copied.mark!, 'guessed') });
  expect(mentionsIn(state.document.root)).toHaveLength(2);
  expect(named()).toEqual([expect.any(String), undefined]);
  expect(answerOf(await send('GetAllReminders')).items).toHaveLength(1);
});

test('a reminder keeps quiet while its page is in the trash, and ends with it', async () => {
  await eventually('2087-03-11 09:00');
  await leave();
  await send('DeleteView', { items: [pageId] });
  // In the trash the reminder counts as quiet, and restoring the page brings the count back to 0.
  // It leaves the core once the page is deleted for good.
  const quiet = () => services.get(remindersKey).state.quietIds.size;
  await expect.poll(quiet).toBe(1);
  await send('RestoreTrashItem', { id: pageId });
  await expect.poll(quiet).toBe(0);
  await send('DeleteView', { items: [pageId] });
  await send('PermanentlyDeleteTrashItem', { items: [{ id: pageId }] });
  await expect.poll(async () => answerOf(await send('GetAllReminders')).items).toEqual([]);
});

const ids = async () => answerOf(await send('GetAllReminders')).items.map(({ id }) => id);

test('one that is deleted takes its clock from the date, and a new day reminds only when that is chosen', async () => {
  await eventually('2087-03-11 09:00');
  const [id = ''] = named();
  await leave();
  // The page was left before, so this has to open the document itself and store the change for the
  // next opening.
  await takeReminderFromText(pageId, id);
  await expect.poll(ids).toEqual([]);
  await open(pageId);
  expect(named()).toEqual([undefined]);
  // A new day alone turns nothing on. The reminder returns with the option chosen next, a day
  // before 2 April.
  changeDateMention(state, line(), 0, () => ({ date: new Date('2087-04-02T12:00') }));
  changeDateMention(state, line(), 0, () => ({ reminderOption: 'oneDayBefore' }));
  await eventually('2087-04-01 09:00');
});

test('a text that another program has copied leaves the reminder to the first one, and both leave the others alone', async () => {
  await eventually('2087-03-11 09:00');
  const [id = ''] = named();
  const cell = makeReminder('of a cell', 'a table', { row_id: 'r', field_id: 'f' });
  await services
    .get(remindersKey)
    .add({ ...cell, scheduledAt: 4_000_000_000n }, async () => makeSuccess(undefined));
  const stored = answerOf(await send('GetDocumentData', { documentId: pageId }));
  const copyId = await addPage();
  const copy = answerOf(await send('GetDocumentData', { documentId: copyId }));
  const { data } = stored.blocks[line().id]!;
  const first = Object.values(copy.blocks).find(({ ty }) => ty === 'paragraph')!;
  const payload = { block: { ...first, data }, parentId: copy.pageId, prevId: '', textId: '' };
  // Writes the first page's text straight into the closed second page. No editor sees an
  // insertion, so giveOwnReminders can't replace the id and both texts name the same one.
  answerOf(
    await send('ApplyAction', {
      documentId: copyId,
      actions: [{ action: BlockActionTypePB.Update, payload }],
    }),
  );
  await leave();
  await open(copyId);
  expect(named()).toEqual([id]);
  changeDateMention(state, line(), 0, () => ({ date: new Date('2087-04-02T12:00') }));
  insertInLine(state, mentionAttributes(dateOf(new Date('2087-05-02T12:00'))));
  changeDateMention(state, line(), 0, () => ({ reminderOption: 'oneDayBefore' }));
  // The first page's, the cell's and that of the new date. The copied date adds none, as its id
  // belongs to another document.
  await expect.poll(ids).toHaveLength(3);
  const kept = services.get(remindersKey).state.reminders.find((each) => each.id === id)!;
  expect([kept.objectId, timeOfReminder(kept).toLocaleString('sv')]).toEqual([pageId, '2087-03-11 09:00:00']);
});
