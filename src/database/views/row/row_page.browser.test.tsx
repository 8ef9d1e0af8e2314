/*
 * Drives a row's page in a browser over a database in memory, by touch, mouse and keys, and by
 * changes sent to the core behind the page's back. Each test starts with a new grid whose three
 * rows are named Row 1 to Row 3, and with a plain input as the page type for documents. The setup
 * fills the shared `database`, `viewId` and `rowIds`; `open` then shows a row over a table page
 * and leaves in `hide` what the clean-up calls. A test that needs another page type or window size
 * sets it before `open`.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { makeReminder } from '~/notifications/reminder.ts';
import { remindersKey } from '~/notifications/reminders.ts';
import { appInfoKey, readAppInfo } from '~/platform/app_info.ts';
import { MonthCalendar } from '~/ui_kit/pickers/month_calendar.tsx';
import { atRest, centreOf, pointerInTest } from '~/ui_kit/stack/pointer_in_test.ts';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { narrowIsPhone } from '~/ui_kit/wide/testing/narrow_is_phone.ts';
import { type PageContentProps, PageTypeRegistry, pageTypesKey } from '~/workspace/pages/page_types.tsx';
import { FieldVisibilityPB } from '~proto/field_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { answerOf, DatabaseInMemory } from '../../testing/database_in_memory.ts';
import { MobileRowDetailPage } from './mobile_row_detail_page.tsx';
import { openRow, rowAddress } from './open_row.ts';

narrowIsPhone();

/** Stands for a document. */
const Notes = ({ onEmptyChanged }: PageContentProps) => (
  <input aria-label="Notes" onChange={({ target }) => onEmptyChanged?.(target.value === '')} />
);

let database: DatabaseInMemory;
let viewId: string;
let rowIds: readonly string[];
beforeEach(async () => {
  database = await DatabaseInMemory.start();
  services.register(pageTypesKey, () => new PageTypeRegistry(new Map([[ViewLayoutPB.Document, Notes]])));
  ({ viewId } = database.grid);
  // The ids in their order at the start. They aren't read again, so a test can still name a row by
  // its old place after others came or went.
  rowIds = database.grid.state.rows.map(({ rowId }) => rowId);
  for (const [index, rowId] of rowIds.entries()) await rename(rowId, `Row ${index + 1}`);
});

/**
 * Does nothing until `open` replaces it, so the clean-up also works for a test that failed before
 * it.
 */
let hide = () => {};
afterEach(async () => {
  hide();
  // Some tests change the window's size, and the next one counts on a phone's.
  await page.viewport(375, 812);
});

const rename = (rowId: string, cellChangeset: string) =>
  send('UpdateCell', { viewId, rowId, fieldId: fieldId('Name'), cellChangeset });
const fieldId = (name: string) =>
  database.grid.state.fields.find(({ field }) => field.name === name)!.field.id;
/**
 * Without `exact`, a name would also match buttons that have it as a part of a longer one.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
/**
 * Neighbouring rows are drawn as well, but they are aria-hidden, which a search by role leaves
 * out. So this finds the name of the row on screen.
 */
const title = () => page.getByRole('heading').getByRole('textbox');
const place = () => page.getByRole('navigation');

/** Opens a row over a page that says "Table". */
async function open(rowId: string): Promise<void> {
  // Turning pages changes the address, so each opening first goes back to the table's.
  history.replaceState(null, '', '/');
  const table = () => <h1>Table</h1>;
  hide = showInTest({
    routes: { '/': { page: table }, '/MobileRowDetailPage': { page: () => <MobileRowDetailPage /> } },
    missing: table,
  });
  await expect.element(page.getByText('Table')).toBeVisible();
  // Not awaited, because the promise resolves only when the page is closed. The Close button tells
  // that the page is there.
  void openRow({ viewId, rowId });
  await expect.element(button('Close')).toBeVisible();
}

test('a row stays on its page whatever comes and goes around it, and only it is deleted', async () => {
  await open(rowIds[2]!);
  await expect.element(place()).toHaveTextContent('3 / 3');
  const first = { viewId, rowPosition: { objectId: rowIds[0]!, position: 1 } };
  const inserted = answerOf(await send('CreateRow', first)).id;
  // The new row stands before Row 1, so Row 3 moves from index 2 to 3 and the bar says 4 / 4.
  // Without Row 2 it is back at index 2, the third of three.
  await expect.element(place()).toHaveTextContent('4 / 4');
  await send('DeleteRow', { viewId, rowId: rowIds[1]! });
  await expect.element(place()).toHaveTextContent('3 / 3');
  await expect.element(title()).toHaveValue('Row 3');

  await button('More').click();
  await button('Delete').click();
  // The button is sought inside the dialog, since the action that led there is called Delete too.
  await page
    .getByRole('dialog', { name: /Delete “Row 3”/ })
    .getByRole('button', { name: 'Delete' })
    .click();
  await expect.element(page.getByRole('status').getByText('Deleted')).toBeVisible();
  // Deleted from its own page, the row isn't followed by a neighbour: the page goes, although two
  // rows are left.
  await expect.element(title()).not.toBeInTheDocument();
  expect(database.grid.state.rows.map(({ rowId }) => rowId)).toEqual([inserted, rowIds[0]]);
});

test('a row that is deleted elsewhere gives way to the next one, and the last one closes the page', async () => {
  await open(rowIds[1]!);
  // Row 2 gives way to Row 3, the nearest behind it. Behind Row 3 there is nothing, so the search
  // turns round and finds Row 1.
  for (const [deleted, next] of [
    [rowIds[1], 'Row 3'],
    [rowIds[2], 'Row 1'],
  ] as const) {
    await send('DeleteRow', { viewId, rowId: deleted! });
    await expect.element(title()).toHaveValue(next);
  }
  // Now no row is left to take its place, and the table beneath comes into view.
  await send('DeleteRow', { viewId, rowId: rowIds[0]! });
  await expect.element(title()).not.toBeInTheDocument();
  await expect.element(page.getByText('Table')).toBeVisible();
});

test('an address without a row says so, and shows no other one', async () => {
  const info = await readAppInfo();
  services.register(appInfoKey, () => info);
  // No row with this id was ever listed, so there is no earlier place from which to look for a
  // neighbour, and the core's refusal is shown instead.
  await open('gone');
  await expect.element(page.getByRole('alert')).toHaveTextContent("This row can't be found.");
  await expect.element(title()).not.toBeInTheDocument();
});

test('a finger turns to the neighbours and not beyond the ends, and the address follows', async () => {
  await open(rowIds[1]!);
  await expect.element(place()).toHaveTextContent('2 / 3');
  const finger = pointerInTest('touch');
  const swipe = async (along: number) => {
    // The start is measured only at rest, as a point taken from a moving page would be out of date
    // when the finger comes down.
    await atRest(document.body);
    const from = centreOf(page.getByRole('main').element());
    await finger.down(from);
    await finger.moveTo({ x: from.x + along, y: from.y + 5 });
    await finger.up();
  };
  // Leftwards leads to the next row, here from Row 2 to Row 3; 120 to the right leads back.
  await swipe(-120);
  await expect.element(title()).toHaveValue('Row 3');
  await expect
    .poll(() => location.pathname + location.search)
    .toBe(rowAddress({ viewId, rowId: rowIds[2]! }));
  // Row 3 is the last, so this swipe must change nothing. Waiting for rest matters here: checked
  // at once, 3 / 3 would hold even if the page were about to turn.
  await swipe(-120);
  await atRest(document.body);
  await expect.element(place()).toHaveTextContent('3 / 3');
  await swipe(120);
  await expect.element(title()).toHaveValue('Row 2');
  await button('Previous row').click();
  await expect.element(title()).toHaveValue('Row 1');
});

const turned = vi.fn();
const Calendar = () => <MonthCalendar focusedDay={new Date(2087, 2, 12)} onPageChanged={turned} />;

test('a calendar in the notes is turned by a swipe over it, and the row stays', async () => {
  // Takes the place of the page type from the setup, so it has to come before the notes are drawn.
  services.register(pageTypesKey, () => new PageTypeRegistry(new Map([[ViewLayoutPB.Document, Calendar]])));
  await open(rowIds[1]!);
  const day = page.getByRole('button', { name: /March 18, 2087/ });
  await expect.element(day).toBeVisible();
  await atRest(document.body);
  const from = centreOf(day.element());
  const finger = pointerInTest('touch');
  await finger.down(from);
  await finger.moveTo({ x: from.x - 120, y: from.y + 5 });
  await finger.up();
  // Months count from 0: the calendar opens on 12 March, and the swipe reports 1 April. The list
  // must hold just this one call, so a single swipe turns a single month.
  await expect.poll(() => turned.mock.calls).toEqual([[new Date(2087, 3, 1)]]);
  await expect.element(title()).toHaveValue('Row 2');
});

test('hidden properties are counted and can be shown, in the next row as well', async () => {
  const hidden = { viewId, fieldId: fieldId('Status'), visibility: FieldVisibilityPB.AlwaysHidden };
  await send('UpdateFieldSettings', hidden);
  await open(rowIds[0]!);
  const status = () => page.getByText('Status', { exact: true });
  // A search by text also finds the labels in the neighbour's page, hence the first of them.
  await expect.element(page.getByText('Date', { exact: true }).first()).toBeVisible();
  await expect.element(status()).not.toBeInTheDocument();
  await button('Show 1 hidden property').click();
  await expect.element(status().first()).toBeVisible();
  await button('Next row').click();
  // That this button says Hide shows that the choice made on the first row holds for the next one.
  await button('Hide 1 hidden property').click();
  // Labels may stay in the document while they can't be seen, so each is asked for its visibility,
  // not for its presence.
  await expect
    .poll(() =>
      status()
        .elements()
        .filter((label) => label.checkVisibility({ visibilityProperty: true })),
    )
    .toEqual([]);
});

test('the first letter in the notes says that a row has some, and the last one that it has none', async () => {
  const isEmpty = async () =>
    answerOf(await send('GetRowMeta', { viewId, rowId: rowIds[0]! })).isDocumentEmpty;
  await open(rowIds[0]!);
  const notes = page.getByRole('textbox', { name: 'Notes' });
  await expect.element(notes).toBeVisible();
  // On a phone no text field has the focus on opening, whereas in a wide window the name takes it.
  expect(document.activeElement?.matches('input, textarea')).toBe(false);
  await userEvent.click(notes);
  // The letter makes the input report that it isn't empty, RowNotes sends that to the core, and
  // the poll reads it back from there.
  await userEvent.keyboard('a');
  await expect.poll(isEmpty).toBe(false);
  await userEvent.keyboard('{Backspace}');
  await expect.poll(isEmpty).toBe(true);
});

test('a reminder in the notes is told whose notes they are', async () => {
  const { documentId } = answerOf(await send('GetRowMeta', { viewId, rowId: rowIds[0]! }));
  await open(rowIds[0]!);
  // It has a block but no database yet, which is what makes the open page look at it.
  const call = makeReminder('call', documentId, { block_id: 'b' });
  await services.get(remindersKey).keepForDocument(documentId, () => [call]);
  const meta = async () => answerOf(await send('GetAllReminders')).items[0]?.meta;
  const { value: databaseId } = answerOf(await send('GetDatabaseId', { value: viewId }));
  const place = { view_id: viewId, row_id: rowIds[0]!, database_id: databaseId };
  // The whole meta is compared: the three ids are added, and the block's id must survive.
  await expect.poll(meta).toEqual({ block_id: 'b', ...place });
});

test('in a wide window the properties are put in order by their handles, with the mouse or with keys', async () => {
  await page.viewport(1280, 800);
  await open(rowIds[0]!);
  const handle = (property: string) =>
    page.getByRole('group', { name: property, exact: true }).getByRole('button').first();
  const order = () => database.grid.state.fields.map(({ field }) => field.name);
  await expect.element(handle('Date')).toBeInTheDocument();
  await atRest(document.body);

  const mouse = pointerInTest('mouse');
  const { x, y } = centreOf(handle('Date').element());
  await mouse.down({ x, y });
  // Let go slightly above the middle of Status, Date comes to stand before it.
  await mouse.moveTo({ x, y: centreOf(handle('Status').element()).y - 4 });
  await mouse.up();
  await expect.poll(order).toEqual(['Name', 'Date', 'Status']);

  (handle('Date').element() as HTMLElement).focus();
  // dnd-kit announces each step in this live region. Waiting for its words keeps the next key from
  // coming before the last one has taken effect.
  const heard = () => document.querySelector('[id^="DndLiveRegion"]')?.textContent;
  await userEvent.keyboard(' ');
  // The name isn't among the properties that can be moved, so three fields make two places.
  await expect.poll(heard).toBe('Picked up Date, place 1 of 2.');
  // What is lifted listens for the next key a moment later.
  await new Promise((later) => setTimeout(later, 50));
  await userEvent.keyboard('{ArrowDown}');
  await expect.poll(heard).toBe('Date is now at place 2 of 2.');
  await userEvent.keyboard(' ');
  await expect.poll(order).toEqual(['Name', 'Status', 'Date']);
  // The order on screen could be ahead of the core's, so the core is asked as well.
  const { items } = answerOf(await send('GetFields', { viewId }));
  expect(items.map(({ name }) => name)).toEqual(order());
});

test('in a wide window a row gets an icon, which can be searched, and loses it again', async () => {
  await page.viewport(1280, 800);
  await open(rowIds[0]!);
  // Waiting for this first keeps the name from taking the focus back from the search field later.
  await expect.element(title()).toHaveFocus();
  const icon = async () => answerOf(await send('GetRowMeta', { viewId, rowId: rowIds[0]! })).icon;
  await button('Add icon').click();
  await expect.element(page.getByRole('textbox', { name: 'Search emoji' })).toHaveFocus();
  // The keys go to whatever has the focus, so the search field must have it by now.
  await userEvent.keyboard('light bulb');
  await button('light bulb').click();
  await expect.poll(icon).toBe('💡');
  await expect.element(button('Page icon 💡')).toBeVisible();
  await button('Remove icon').click();
  await expect.poll(icon).toBeFalsy();
  await expect.element(button('Page icon 💡')).not.toBeInTheDocument();
});

test('what has the focus lies above the button between the rows', async () => {
  // With these the properties need more height than the low window has, so the fields must scroll
  // to get clear of the bar.
  for (const fieldName of ['One', 'Two', 'Three']) await send('CreateField', { viewId, fieldName });
  await page.viewport(427, 300);
  await open(rowIds[0]!);
  const last = page.getByRole('textbox', { name: 'Three' });
  await expect.element(last).toBeInTheDocument();
  for (const name of ['One', 'Two', 'Three']) {
    const field = page.getByRole('textbox', { name }).element();
    field.focus();
    const { bottom } = field.getBoundingClientRect();
    // The field's lower edge has to be above the bar's upper one, or the bar would cover what is
    // being typed.
    expect(bottom).toBeLessThan(place().element().getBoundingClientRect().top);
  }
});
