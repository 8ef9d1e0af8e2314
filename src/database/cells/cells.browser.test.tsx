/*
 * Runs real cells in a browser against a database in memory, and checks what is stored as well as
 * what is shown. Most tests show the first row in a table whose places hand taps to the cells'
 * `requestFocus`, type with real keys, and then ask the core for the stored text. Writes sent
 * straight to the bridge stand for somebody who edits elsewhere. Slow or failing answers come from
 * refusing an event in the core or from holding a call back with a promise that the test resolves.
 * What is shown and the messages are cleared after each test.
 */
import { useRef } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { useStore } from '~/base/react.ts';
import { send } from '~/bridge/dispatch.ts';
import { writeTypeOption } from '~/bridge/protocol/type_options.ts';
import { currentMessage, dismissMessage } from '~/ui_kit/message_bar/messages.ts';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { narrowIsPhone } from '~/ui_kit/wide/testing/narrow_is_phone.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { NumberFormatPB } from '~proto/type_option_pb.ts';
import type { DatabaseController } from '../core/database_controller.ts';
import type { FieldInfo } from '../core/fields/field_info.ts';
import type { RowInfo } from '../core/rows/row_info.ts';
import { answerOf, DatabaseInMemory } from '../testing/database_in_memory.ts';
import type { CellHandle, EditableCellStyle, KeyedEditing } from './cell_kind.ts';
import { EditableCell } from './editable_cell.tsx';
import { MobileRowDetailProperty } from './mobile_row_detail_property.tsx';
import { SheetCell } from './sheet_cell.tsx';
import { PropertyCellContainer } from './wide/property_cell_container.tsx';

narrowIsPhone();

let database: DatabaseInMemory;
/**
 * Does nothing until something is shown, so the cleanup also works for a test that fails before
 * that.
 */
let hide = () => {};
beforeEach(async () => {
  // A new database for each test: rows, fields and refusals of one don't reach the next.
  database = await DatabaseInMemory.start();
});
afterEach(() => {
  hide();
  // Messages are not part of what `hide` takes away. One that stayed would be found by the next
  // test that looks for a status, and another may come up once the first is dismissed.
  for (let message = currentMessage(); message; message = currentMessage()) dismissMessage(message);
});

/** The cells of the first row, each in a place that hands taps on. */
function FirstRow({ grid, style }: { grid: DatabaseController; style: EditableCellStyle }) {
  const [row] = useStore(grid, ({ rows }) => rows);
  const fields = useStore(grid, ({ fields }) => fields);
  return (
    <table>
      <tbody>
        <tr>
          {fields.map((field) => (
            <Place key={field.field.id} grid={grid} row={row!} field={field} style={style} />
          ))}
        </tr>
      </tbody>
    </table>
  );
}

/**
 * The label on the `td` is what `cell(name)` finds. Clicks bubble up to it from whatever stands
 * inside, so the cell is asked for focus even when its own field or box was hit.
 */
function Place({
  grid,
  ...cell
}: {
  grid: DatabaseController;
  row: RowInfo;
  field: FieldInfo;
  style: EditableCellStyle;
}) {
  const handle = useRef<CellHandle>(null);
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: only taps are tested
    <td aria-label={cell.field.field.name} onClick={() => handle.current?.requestFocus()}>
      <EditableCell ref={handle} database={grid} {...cell} />
    </td>
  );
}

/**
 * Leaves its undoing in `hide`, so a test can take the cells away in the middle and show them
 * again.
 */
const show = (style: EditableCellStyle = 'mobileGrid') => {
  hide = showInTest(<FirstRow grid={database.grid} style={style} />);
};
const cell = (name: string) => page.getByRole('cell', { name, exact: true });
const firstRow = () => database.grid.state.rows[0]!.rowId;
/**
 * Reads the state at the time of the call, and throws for a field that hasn't arrived there.
 * Create a field before asking for its id.
 */
const fieldId = (name: string) =>
  database.grid.state.fields.find(({ field }) => field.name === name)!.field.id;
const write = (name: string, cellChangeset: string) =>
  send('UpdateCell', {
    viewId: database.grid.viewId,
    rowId: firstRow(),
    fieldId: fieldId(name),
    cellChangeset,
  });
/**
 * Asks the core and not the screen, so that a text which is merely shown doesn't pass as stored. A
 * number comes back as its field writes it, such as $1,250 for 1250.
 */
async function stored(name: string): Promise<string> {
  const id = { viewId: database.grid.viewId, rowId: firstRow(), fieldId: fieldId(name) };
  return new TextDecoder().decode(answerOf(await send('GetCell', id)).data);
}
/** Opens the cell's text for writing. */
async function edit(name: string): Promise<void> {
  await cell(name).click();
  // `requestFocus` may first wait for the text to be read, so the focus can come some time after
  // the click.
  await expect.element(cell(name).getByRole('textbox')).toHaveFocus();
}
const leave = () => userEvent.keyboard('{Tab}');

test('a text is stored as it is typed, and at once when its cell goes away', async () => {
  show();
  await edit('Name');
  await userEvent.keyboard('ab');
  await expect.poll(() => stored('Name')).toBe('ab');
  await userEvent.keyboard('c');
  // The field goes right after the "c", before a pause in typing could store it. "abc" therefore
  // shows that unmounting stores what is left.
  hide();
  await expect.poll(() => stored('Name')).toBe('abc');
  show();
  await expect.element(cell('Name')).toHaveTextContent('abc');
});

test('a letter that is taken back while it is being stored is gone', async () => {
  show();
  await edit('Name');
  const { core } = database;
  // Taken before the spy replaces it, so the held requests can still reach the core. It hides the
  // imported `send` within this test.
  const send = core.asyncEvent;
  const { promise: letGoOn, resolve: goOn } = Promise.withResolvers<void>();
  // Records each request at once but passes it on only after `goOn`. Both writes then wait
  // together, and go on in the order they were made: "a" first, then the empty text.
  const slowly = vi
    .spyOn(core, 'asyncEvent')
    .mockImplementation((...request) => void letGoOn.then(() => send(...request)));
  await userEvent.keyboard('a');
  await expect.poll(() => slowly.mock.calls).toHaveLength(1);
  await userEvent.keyboard('{Backspace}');
  await expect.poll(() => slowly.mock.calls).toHaveLength(2);
  goOn();
  await expect.poll(() => core.requestsOf('UpdateCell')).toHaveLength(2);
  await expect.poll(() => stored('Name')).toBe('');
});

test('nobody writes over a text that could not be read', async () => {
  await write('Name', 'Stored');
  database.core.refuse('GetCell', ErrorCode.Internal);
  show();
  await cell('Name').click();
  await expect.element(page.getByRole('status')).toHaveTextContent('No GetCell.');
  // The failed read opened no field, so this sign has nowhere to go. It is missing from the text
  // at the end, "Stored??".
  await userEvent.keyboard('!');
  database.core.allow('GetCell');
  // What they write while it is being read comes behind it.
  const { cells } = database.grid;
  // Bound before the spy is set, so the wrapper calls the real method with its own `cells` and not
  // itself.
  const read = cells.read.bind(cells);
  const { promise: letGoOn, resolve: goOn } = Promise.withResolvers<void>();
  const slowly = vi.spyOn(cells, 'read').mockImplementation((context) => letGoOn.then(() => read(context)));
  await cell('Name').click();
  // Typed while the read is held back. It is kept until "Stored" arrives and is then put behind
  // it, giving "Stored?".
  await userEvent.keyboard('?');
  goOn();
  await expect.element(cell('Name').getByRole('textbox')).toHaveValue('Stored?');
  await userEvent.keyboard('?');
  await expect.poll(() => stored('Name')).toBe('Stored??');
  slowly.mockRestore();
});

test('line breaks that were written elsewhere outlast a change in a grid', async () => {
  await write('Name', 'One\nTwo');
  show();
  // The matcher folds white space, so the line break reads as a blank here. The stored text below
  // is compared exactly.
  await expect.element(cell('Name')).toHaveTextContent('One Two');
  await edit('Name');
  // The text has a line break when its field opens, so `Field` takes the variant for any number of
  // lines. A field of one line would store "OneTwo!".
  await userEvent.keyboard('!');
  await leave();
  await expect.poll(() => stored('Name')).toBe('One\nTwo!');
});

test('what others write shows at once, but never in the place of what is being typed', async () => {
  show();
  await write('Name', 'Theirs');
  await expect.element(cell('Name')).toHaveTextContent('Theirs');
  await edit('Name');
  // However long it takes, theirs comes before the pause after which the typed text is stored.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  await userEvent.keyboard('!');
  await write('Name', 'Theirs again');
  // Lets the pause after typing run out without real waiting. Promises aren't faked, so the other
  // write still gets through before. The typed "Theirs!" is then stored over "Theirs again".
  await vi.advanceTimersByTimeAsync(300);
  vi.useRealTimers();
  await expect.poll(() => stored('Name')).toBe('Theirs!');
  await leave();
  await expect.element(cell('Name')).toHaveTextContent('Theirs!');
});

test('a number shows as its field writes it, and stays in its field when it is refused', async () => {
  const { viewId } = database.grid;
  const option = { format: NumberFormatPB.EUR };
  const typeOptionData = writeTypeOption(FieldType.Number, option);
  await send('CreateField', { viewId, fieldType: FieldType.Number, fieldName: 'Cost', typeOptionData });
  show();
  await edit('Cost');
  // The comma is taken as the decimal sign, so 1234,50 becomes €1,234.50.
  await userEvent.keyboard('1234,50{Enter}');
  await expect.element(cell('Cost')).toHaveTextContent('€1,234.50');
  await edit('Cost');
  const field = cell('Cost').getByRole('textbox');
  // The field opens with the plain 1234.50, without the sign and the grouping, and the words are
  // added to that. Enter blurs it, and the refusal brings the focus back because the text was
  // submitted from here.
  await userEvent.keyboard(' or so{Enter}');
  await expect.element(page.getByRole('status')).toHaveTextContent(/number/);
  await expect.element(field).toHaveFocus();
  // Leaving by Tab submits nothing, so the focus isn't fetched back. The refused words keep the
  // field open all the same.
  await leave();
  await expect.element(field).toHaveValue('1234.50 or so');
  await userEvent.fill(field, '12');
  await leave();
  await expect.element(cell('Cost')).toHaveTextContent('€12');
  // Somebody mends it elsewhere, as on the row's page.
  await edit('Cost');
  await userEvent.keyboard(' or so{Enter}');
  await expect.element(field).toHaveAttribute('aria-invalid', 'true');
  await leave();
  // A value that comes from elsewhere takes the place of the refused words, and the field closes.
  await write('Cost', '13');
  await expect.element(cell('Cost')).toHaveTextContent('€13');
});

test.each<EditableCellStyle>(['mobileGrid', 'mobileRowDetail', 'desktopRowDetail'])(
  'in the style %s, a digit more or less at the end of a shown number changes nothing else',
  async (style) => {
    const { viewId } = database.grid;
    for (const [fieldName, format] of Object.entries({
      Cost: NumberFormatPB.USD,
      Share: NumberFormatPB.Percent,
    })) {
      const typeOptionData = writeTypeOption(FieldType.Number, { format });
      await send('CreateField', { viewId, fieldType: FieldType.Number, fieldName, typeOptionData });
    }
    show(style);
    await write('Cost', '12500');
    await write('Share', '15');
    // Each step starts from the result of the one before: 12500, 1250, 125, 12500, then 12.500.
    // Three steps left from the end of 12500 lie between 12 and 500, which holds only if the field
    // has no comma in it. Likewise a 0 after 15 gives 150 only if the percent sign isn't there.
    for (const [name, keys, shown] of [
      ['Cost', '{End}{Backspace}', '$1,250'],
      ['Cost', '{End}{Backspace}', '$125'],
      ['Cost', '{End}00', '$12,500'],
      ['Cost', '{End}{ArrowLeft}{ArrowLeft}{ArrowLeft}.', '$12.500'],
      ['Share', '{End}0', '150%'],
    ] as const) {
      await edit(name);
      await userEvent.keyboard(keys);
      await leave();
      await expect.poll(() => stored(name)).toBe(shown);
      const field = cell(name).getByRole('textbox');
      // In a phone's grid the field goes when it is left, and a plain text shows the value. On a
      // row's page the field stays and shows the written form itself.
      if (style === 'mobileGrid') await expect.element(cell(name)).toHaveTextContent(shown);
      else await expect.element(field).toHaveValue(shown);
    }
  },
);

/**
 * A browser inserts nothing for a paste event made by a script, so what ends up in the field comes
 * from the cell's own handler. The event must bubble to reach React's listener, and be cancelable
 * so that a handler can prevent the default.
 */
function paste(content: Readonly<Record<string, string>>): void {
  const clipboardData = new DataTransfer();
  for (const [type, text] of Object.entries(content)) clipboardData.setData(type, text);
  const pasted = new ClipboardEvent('paste', { bubbles: true, cancelable: true, clipboardData });
  document.activeElement!.dispatchEvent(pasted);
}

test('where a pasted link leads is kept in a cell of addresses', async () => {
  const { viewId } = database.grid;
  await send('CreateField', { viewId, fieldType: FieldType.URL, fieldName: 'Page' });
  show();
  await edit('Page');
  // The plain text alone would leave "Home" in the cell. The address is found only in the link of
  // the HTML.
  paste({ 'text/plain': 'Home', 'text/html': '<meta charset="utf-8"><a href="https://x.de/7b">Home</a>' });
  await userEvent.keyboard('{Enter}');
  await expect.element(cell('Page')).toHaveTextContent('https://x.de/7b');
});

test('three prices from a sheet don’t become one', async () => {
  const { viewId } = database.grid;
  await send('CreateField', { viewId, fieldType: FieldType.Number, fieldName: 'Cost' });
  show();
  await edit('Cost');
  // The breaks between the lines become tabs and the last one is dropped. Simply removing them
  // would give 100200300, which passes as a number.
  paste({ 'text/plain': '100\r\n200\r\n300\r\n' });
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('status')).toHaveTextContent(/number/);
  await expect.element(cell('Cost').getByRole('textbox')).toHaveValue('100\t200\t300');
});

test('in a wide window Enter stores a number on a row’s page, and the keys go on from there', async () => {
  await send('CreateField', {
    viewId: database.grid.viewId,
    fieldType: FieldType.Number,
    fieldName: 'Cost',
  });
  show('desktopRowDetail');
  await edit('Cost');
  // `onSubmitted` returns early in this style, so Enter stores the number without a blur.
  await userEvent.keyboard('12{Enter}');
  await expect.poll(() => stored('Cost')).toBe('12');
  await expect.element(cell('Cost').getByRole('textbox')).toHaveFocus();
});

test('a tap anywhere on its place ticks a checkbox', async () => {
  const { viewId } = database.grid;
  await send('CreateField', { viewId, fieldType: FieldType.Checkbox, fieldName: 'Done' });
  show();
  const tick = cell('Done').getByRole('checkbox', { name: 'Done' });
  await expect.element(tick).not.toBeChecked();
  await cell('Done').click();
  await expect.element(tick).toBeChecked();
  // This click changes the box and also bubbles to the `td`, which asks the cell for focus. If
  // both counted, the tick would be changed twice and still be there.
  await userEvent.click(tick, { force: true });
  await expect.element(tick).not.toBeChecked();
});

test('two quick clicks open one editor, and who types after Escape is heard while it is still loading', async () => {
  const [row] = database.grid.state.rows;
  const [field] = database.grid.state.fields;
  const opened: unknown[] = [];
  let cell: CellHandle | null = null;
  const onOpen = (_place: Element, keyed?: KeyedEditing) => {
    opened.push(keyed?.typed);
    // Never resolves, so the editor stays in its loading state for the rest of the test.
    return new Promise<void>(() => {});
  };
  hide = showInTest(
    <SheetCell
      ref={(handle) => void (cell = handle)}
      {...{ database: database.grid, row: row!, field: field!, style: 'desktopGrid', onOpen }}
    >
      Value
    </SheetCell>,
  );
  await expect.element(page.getByText('Value')).toBeVisible();
  cell!.requestFocus();
  await expect.poll(() => document.querySelector('[data-open]')).not.toBeNull();
  cell!.requestFocus();
  cell!.requestFocus({ typed: 'm' });
  // Three requests, but two openings: the second, without a typed letter, is dropped while the
  // cell is open, whereas the "m" is passed on.
  expect(opened).toEqual([undefined, 'm']);
});

test('a write that fails says so, and leaves the words while their field is open', async () => {
  await write('Name', 'Stored');
  show('mobileRowDetail');
  // On a row's page the field is there without a tap, so this test doesn't need `edit`.
  const field = cell('Name').getByRole('textbox', { name: 'Name' });
  await expect.element(field).toHaveValue('Stored');
  database.core.refuse('UpdateCell', ErrorCode.Internal);
  await userEvent.type(field, '{End} words');
  await expect.element(page.getByRole('status')).toHaveTextContent('No UpdateCell.');
  await expect.element(field).toHaveValue('Stored words');
  database.core.allow('UpdateCell');
  // The refused words were still in the field, and leaving it tries again to store them, now with
  // success.
  await leave();
  await expect.poll(() => stored('Name')).toBe('Stored words');
});

test('a tap opens a link in a window of its own, and edits what is none', async () => {
  const { viewId } = database.grid;
  // Keeps the browser from opening a real window, and records the arguments.
  const opened = vi.spyOn(window, 'open').mockReturnValue(null);
  await send('CreateField', { viewId, fieldType: FieldType.URL, fieldName: 'Link' });
  show();
  await edit('Link');
  await userEvent.keyboard('example.com{Enter}');
  await expect.element(cell('Link')).toHaveTextContent('example.com');
  await cell('Link').click();
  expect(opened.mock.calls).toEqual([['http://example.com/', '_blank', 'noreferrer']]);
  await write('Link', 'javascript:alert(1)');
  await expect.element(cell('Link')).toHaveTextContent('javascript:alert(1)');
  await edit('Link');
  // Still the one call from example.com: the script address was opened for editing instead.
  expect(opened).toHaveBeenCalledOnce();
  opened.mockRestore();
});

test('every type of field shows its value', async () => {
  const { viewId } = database.grid;
  const rowId = firstRow();
  const create = async (fieldType: FieldType, fieldName: string) =>
    answerOf(await send('CreateField', { viewId, fieldType, fieldName })).id;
  const checklist = { viewId, rowId, fieldId: await create(FieldType.Checklist, 'Steps') };
  await send('UpdateChecklistCell', { ...checklist, insertOptions: ['One', 'Two', 'Three'] });
  await create(FieldType.URL, 'Link');
  await create(FieldType.CreatedTime, 'Created');
  await write('Link', 'example.com');
  const date = { viewId, rowId, fieldId: fieldId('Date') };
  // Seconds since 1970, here noon UTC on 16 September 2026. Half a day of room on both sides keeps
  // the date the same in nearly all time zones.
  await send('UpdateDateCell', { cellId: date, date: 1_789_560_000n });
  const status = { viewId, rowId, fieldId: fieldId('Status') };
  const { options } = answerOf(await send('GetSelectOptionCellData', status));
  // Takes the second option by its place in the list, which the test expects to be "In progress".
  await send('UpdateSelectOptionCell', { cellIdentifier: status, insertOptionIds: [options[1]!.id] });
  show();
  await expect.element(cell('Steps')).toHaveTextContent('0%');
  await expect.element(cell('Link')).toHaveTextContent('example.com');
  // The row is created while the test runs, so only the form of a year can be checked.
  await expect.element(cell('Created')).toHaveTextContent(/20\d\d/);
  await expect.element(cell('Date')).toHaveTextContent('Sep 16, 2026');
  await expect.element(cell('Status')).toHaveTextContent('In progress');
});

test.each([
  ['on a phone', MobileRowDetailProperty],
  ['in a wide window', PropertyCellContainer],
])('%s an option with a long name is cut at the end of its property', async (_, Property) => {
  const { grid } = database;
  const status = { viewId: grid.viewId, rowId: firstRow(), fieldId: fieldId('Status') };
  // Creating an option gives it back without putting it in the row. The next request does that.
  // Its name of 250 characters is far wider than the window.
  const option = answerOf(await send('CreateSelectOption', { ...status, optionName: 'Long '.repeat(50) }));
  await send('InsertOrUpdateSelectOption', { ...status, items: [option] });
  const { fields, rows } = grid.state;
  const field = fields.find(({ field }) => field.id === status.fieldId)!;
  hide = showInTest(<Property database={grid} row={rows[0]!} field={field} />);
  const name = page.getByText(/^Long/);
  await expect.element(name).toBeVisible();
  // Measures the box of the name itself: if it weren't held in by its property, its right edge
  // would lie beyond the window.
  expect(name.element().getBoundingClientRect().right).toBeLessThanOrEqual(innerWidth);
});
