/*
 * Tries the date cell and its sheet in a real browser, on a database in memory. Before each test
 * the first row gets March 12, 2087, 14:05, and the sheet is opened with the keyboard. Most tests
 * then choose something in the sheet and wait for the text in the cell, which shows that the
 * choice was stored. The tests of languages close the sheet and measure the cell alone in a
 * column's width.
 */
import { useRef } from 'react';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { secondsOf } from '~/base/calendar_day.ts';
import { useStore } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { timeOfReminder } from '~/notifications/reminder.ts';
import { remindersKey } from '~/notifications/reminders.ts';
import { centreOf } from '~/ui_kit/stack/pointer_in_test.ts';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { supportedLocales } from '~/ui_kit/translations/index.ts';
import { narrowIsPhone } from '~/ui_kit/wide/testing/narrow_is_phone.ts';
import { FieldType } from '~proto/field_pb.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import { DatabaseInMemory } from '../../testing/database_in_memory.ts';
import { measures } from '../../views/grid/grid_measures.ts';
import type { CellHandle } from '../cell_kind.ts';
import { EditableCell } from '../editable_cell.tsx';
import { MobileDateCellEditScreen } from './mobile_date_cell_edit_screen.tsx';

narrowIsPhone();

let grid: DatabaseController;
/**
 * Whoever shows something else calls this first and then replaces it, so that `afterEach` takes
 * down what was shown last.
 */
let hide = () => {};
/**
 * A function, because `grid` is there only once `beforeEach` has run.
 */
const cellId = () => {
  const { field } = dateField(grid.state);
  return { viewId: grid.viewId, rowId: grid.state.rows[0]!.rowId, fieldId: field.id };
};
const dateField = ({ fields }: Pick<DatabaseController['state'], 'fields'>) =>
  fields.find(({ field }) => field.fieldType === FieldType.DateTime)!;

// The order counts: the date is stored before the cell is shown, and the keys wait until its text
// is there. Tab reaches the button, and Enter clicks it.
beforeEach(async () => {
  ({ grid } = await DatabaseInMemory.start());
  const date = secondsOf(new Date('2087-03-12T14:05'));
  await send('UpdateDateCell', { cellId: cellId(), date, includeTime: true });
  hide = showInTest(<FirstDate />);
  await expect.element(cell).toHaveTextContent('Mar 12, 2087 02:05 PM');
  await userEvent.keyboard('{Tab}{Enter}');
  await expect.element(sheet).toBeVisible();
});
afterEach(() => hide());

/**
 * The button passes its click on to the cell's handle, which is how the tests open the sheet.
 */
function FirstDate() {
  const handle = useRef<CellHandle>(null);
  const [row] = useStore(grid, ({ rows }) => rows);
  const field = useStore(grid, dateField);
  return (
    <button type="button" aria-label="cell" onClick={() => handle.current?.requestFocus()}>
      <EditableCell ref={handle} database={grid} row={row!} field={field} style="mobileGrid" />
    </button>
  );
}

/** Not by its role: while the sheet lies over it, it has none. */
const cell = page.getByLabelText('cell', { exact: true });
const sheet = page.getByRole('dialog', { name: 'Date' });
const day = (name: string) => sheet.getByRole('button', { name, exact: false });
const toggle = (name: string) => sheet.getByRole('switch', { name }).click();

test('a day keeps its time, and its time is set with the keyboard', async () => {
  await day('March 20, 2087').click();
  await expect.element(cell).toHaveTextContent('Mar 20, 2087 02:05 PM');
  await sheet.getByRole('button', { name: '02:05 PM' }).click();
  // The hour, the minute, the half of the day.
  (page.getByRole('spinbutton').first().element() as HTMLElement).focus();
  // Typing sets the hour to 11, two steps down take the minute from 05 to 03, and one step up
  // turns PM into AM.
  await userEvent.keyboard('11{Tab}{ArrowDown}{ArrowDown}{Tab}{ArrowUp}');
  await expect.element(cell).toHaveTextContent('Mar 20, 2087 11:03 AM');
});

test('a wheel comes to rest at a time, whoever turns it', async () => {
  await sheet.getByRole('button', { name: '02:05 PM' }).click();
  const hours = page.getByRole('spinbutton').first();
  // Two hours back, from 02 past 01 to 12. The half of the day stays PM.
  hours.element().scrollTop -= 75;
  await expect.element(cell).toHaveTextContent('Mar 12, 2087 12:05 PM');
  await expect.element(hours).toHaveAttribute('aria-valuetext', '12');
});

test('what stands in a wheel’s middle counts when one leaves while it still turns', async () => {
  await sheet.getByRole('button', { name: '02:05 PM' }).click();
  const hours = page.getByRole('spinbutton').first().element();
  hours.scrollTop -= 80;
  // Keeps the wheel moving, so that it can't come to rest by itself. The click below follows
  // without a pause, before the first of these turns, and so meets the wheel 80 pixels back, at
  // 12.
  const turning = setInterval(() => {
    hours.scrollTop -= 40;
  }, 20);
  (page.getByRole('button', { name: 'Done' }).element() as HTMLElement).click();
  await expect.element(cell).toHaveTextContent('Mar 12, 2087 12:05 PM');
  await expect.element(page.getByRole('spinbutton').first()).not.toBeInTheDocument();
  clearInterval(turning);
  // Asked again after the wheel is gone: the turns that came after the click must not have changed
  // the time.
  await expect.element(cell).toHaveTextContent('Mar 12, 2087 12:05 PM');
});

test('the first day of a range leaves the month where it is, for the next tap', async () => {
  await toggle('Include time');
  await sheet.getByRole('button', { name: 'Clear date' }).click();
  await expect.element(cell).toHaveTextContent(/^$/);
  // A click on the element itself neither waits nor scrolls, so whatever moves the days is the
  // sheet's own doing.
  const press = (name: string) => (day(name).element() as HTMLElement).click();
  // Where one day of March stands. It changes if the month is turned or something above it grows
  // or shrinks.
  const top = () => day('March 20, 2087').element().getBoundingClientRect().top;
  const before = top();
  // Nobody waits until the switch has been stored.
  await toggle('End date');
  expect(top()).toBe(before);
  press('March 20, 2087');
  await expect.element(cell).toHaveTextContent('Mar 20, 2087');
  expect(top()).toBe(before);
  press('March 23, 2087');
  await expect.element(cell).toHaveTextContent('Mar 20, 2087 → Mar 23, 2087');
  expect(top()).toBe(before);
});

test('the half with the day brings its month back', async () => {
  await sheet.getByRole('button', { name: 'Next month' }).click();
  await expect.element(sheet.getByRole('heading', { name: 'April 2087' })).toBeVisible();
  // The short month finds the button with the stored date: a day in the calendar is named "March
  // 12, 2087", which doesn't contain "Mar 12, 2087".
  await sheet.getByRole('button', { name: 'Mar 12, 2087' }).click();
  await expect.element(sheet.getByRole('heading', { name: 'March 2087' })).toBeVisible();
});

test('a sheet without room for all rows ends in the middle of one', async () => {
  // Closed and opened again, so that the sheet is laid out for the lower viewport from the start.
  await userEvent.keyboard('{Escape}');
  await expect.element(sheet).not.toBeInTheDocument();
  await page.viewport(375, 640);
  await cell.click();
  await expect.element(sheet).toBeVisible();
  const end = sheet.element().getBoundingClientRect().bottom;
  const rows = sheet
    .getByRole('switch')
    .elements()
    .map((row) => centreOf(row).y);
  // At least one switch has its middle within two pixels of the sheet's lower edge. A row cut in
  // half shows that there is more to scroll to.
  expect(Math.min(...rows.map((middle) => Math.abs(middle - end)))).toBeLessThan(2);
  // The viewport outlives the test, so the ones after it need the height back.
  await page.viewport(375, 812);
});

test('two taps make a range, and the first one isn’t lost', async () => {
  await toggle('Include time');
  await toggle('End date');
  await day('March 18, 2087').click();
  await expect.element(cell).toHaveTextContent('Mar 12, 2087 → Mar 18, 2087');
  // With both ends set, a tap begins a new range, and both ends are the 25th. The next tap, on the
  // 23rd, lies before it and becomes the start.
  await day('March 25, 2087').click();
  await expect.element(cell).toHaveTextContent('Mar 25, 2087 → Mar 25, 2087');
  await day('March 23, 2087').click();
  await expect.element(cell).toHaveTextContent('Mar 23, 2087 → Mar 25, 2087');
});

test('a reminder is there though its sheet is closed at once, and goes with the date', async () => {
  const reminders = services.get(remindersKey);
  await sheet.getByRole('button', { name: 'Reminder' }).click();
  await page.getByRole('radio', { name: '1 day before' }).click();
  await userEvent.keyboard('{Escape}');
  await expect.element(cell.getByLabelText('This date has a reminder')).toBeVisible();
  // The day before counts from the day, not from 14:05, so the reminder is due at 09:00 on March
  // 11.
  expect(reminders.state.reminders.map(timeOfReminder)).toEqual([new Date('2087-03-11T09:00')]);

  await cell.click();
  await sheet.getByRole('button', { name: 'Clear date' }).click();
  await expect.element(cell).toHaveTextContent('');
  // Polled, because clearing changes only the cell, and the reminder is removed afterwards.
  await expect.poll(() => reminders.state.reminders).toEqual([]);
  await expect.element(sheet.getByRole('switch', { name: 'Include time' })).toBeChecked();
});

test('the date has a page, which a reload finds again', async () => {
  hide();
  // The screen gets no props: the ids in the address are all it has to find the cell by.
  history.replaceState(null, '', `/edit_date_cell?${new URLSearchParams(cellId())}`);
  const route = { page: () => <MobileDateCellEditScreen /> };
  hide = showInTest({ routes: { '/edit_date_cell': route }, missing: () => 'Nothing here' });
  await expect.element(page.getByRole('heading', { name: 'March 2087' })).toBeVisible();
  await page.getByRole('button', { name: 'March 20, 2087' }).click();
  await expect.element(page.getByRole('button', { name: 'Mar 20, 2087' })).toBeVisible();
});

/** Shows the date in a column, and calls `check` in each language. */
async function inEveryLanguage(check: (names: Element[], locale: string) => void) {
  await userEvent.keyboard('{Escape}');
  const { fields, rows } = grid.state;
  for (const locale of supportedLocales) {
    // Taken down before each language, since `names` searches the whole document and must find one
    // cell only.
    hide();
    // The core writes the dates.
    const [languageCode, countryCode = ''] = locale.split('-');
    await send('SetAppearanceSetting', { locale: { languageCode, countryCode } });
    // Read again once the language is set, so that the cell isn't shown with texts written in the
    // one before.
    await grid.cells.read(cellId());
    hide = showInTest(
      <div style={{ inlineSize: measures.columnWidth }}>
        <EditableCell database={grid} row={rows[0]!} field={dateField({ fields })} style="mobileGrid" />
      </div>,
    );
    const names = () => [...document.querySelectorAll('[data-date] bdi')];
    await expect.poll(() => names().length).toBeGreaterThan(0);
    check(names(), locale);
  }
}

test('in every language a column shows the whole of a day and its time', () =>
  inEveryLanguage((names, locale) => {
    // The day and its time, each in a `bdi` of its own.
    expect(names).toHaveLength(2);
    const cut = names.filter((name) => name.scrollWidth > name.clientWidth);
    expect(
      cut.map((name) => name.textContent),
      locale,
    ).toEqual([]);
    expect(document.querySelector('[data-date]')!.clientHeight).toBeLessThanOrEqual(measures.rowHeight);
  }));

test('in every language a range names its days, though their year may not fit', async () => {
  const endDate = secondsOf(new Date('2087-12-28T22:45'));
  // Any id makes the cell show its clock, which leaves the range less room. The time is still
  // included from `beforeEach`.
  await send('UpdateDateCell', { cellId: cellId(), endDate, isRange: true, reminderId: 'clock' });
  await inEveryLanguage((names, locale) => {
    expect(names).toHaveLength(4);
    // The four are start day, start time, end day and end time, so this is the 28th.
    const name = names[2]!;
    // A date that begins with its year lies one element deeper, so the walker looks for the text
    // itself. Neither 2087 nor 12 contains "28", so the first match is the day, in whatever order
    // the date is written.
    const text = document.createTreeWalker(name, NodeFilter.SHOW_TEXT).nextNode() as Text;
    const day = document.createRange();
    day.setStart(text, text.data.indexOf('28'));
    day.setEnd(text, text.data.indexOf('28') + 2);
    const [shown, { left, right }] = [name.getBoundingClientRect(), day.getBoundingClientRect()];
    // Three dots stand for what is cut off.
    const dots = name.scrollWidth > name.clientWidth ? 8 : 0;
    // The dots stand where the line ends: on the right if it runs from left to right, otherwise on
    // the left. Only that side must keep their 8 pixels free.
    const isFirst = getComputedStyle(name).direction === 'ltr';
    expect(left, locale).toBeGreaterThanOrEqual(shown.left + (isFirst ? 0 : dots));
    expect(right, locale).toBeLessThanOrEqual(shown.right - (isFirst ? dots : 0));
  });
});
