/*
 * Draws the grid in a real browser over a database in memory, and checks what a user sees after
 * scrolling, dragging, typing, pasting and undoing. Before each test a new database is started and
 * the ids of its view and first field go into module variables, which the helpers read. The tests
 * prepare rows and fields, draw the page, and keep in `hide` what takes it away again. Requests
 * and drawing take time, so most results are polled, and a plain `expect` stands where something
 * must hold already. The window is shared too: a test that resizes it sets it back to 375 by 812
 * as its last step.
 */
import { type ReactNode, useState } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { cdp, page, userEvent } from 'vitest/browser';
import { send } from '~/bridge/dispatch.ts';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { currentMessage, dismissMessages } from '~/ui_kit/message_bar/messages.ts';
import { openPopover } from '~/ui_kit/popover/open_popover.tsx';
import { atRest, centreOf, pointerInTest } from '~/ui_kit/stack/pointer_in_test.ts';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { narrowIsPhone } from '~/ui_kit/wide/testing/narrow_is_phone.ts';
import { settled } from '~/workspace/testing/workspace_in_memory.ts';
import type { View } from '~/workspace/views/view_cache.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { MobileRowDetailProperty } from '../../cells/mobile_row_detail_property.tsx';
import { answerOf, DatabaseInMemory } from '../../testing/database_in_memory.ts';
import { fieldActions, setFieldVisibility } from '../fields/field_actions.ts';
import { GridPage } from './grid_page.tsx';

narrowIsPhone();

/**
 * These three are set anew before each test. The helpers below read them when they are called, so
 * nothing may use them while the tests are still being declared, such as in the table of a
 * `test.each`.
 */
let database: DatabaseInMemory;
let viewId: string;
let nameId: string;
beforeEach(async () => {
  // The real mouse may rest where the test before has left it: the row that comes there has a button in its name.
  await userEvent.hover(document.body, { position: { x: 0, y: 0 } });
  // The new table has three rows without a name and three fields. Rows that a test adds come
  // behind those three, so “Row 1” is the fourth row of data, and a field that a test creates is
  // the fourth column.
  database = await DatabaseInMemory.start();
  ({ viewId } = database.grid);
  nameId = database.grid.state.fields[0]!.field.id;
});

/**
 * Each test puts what `showInTest` returns here. A page that stayed would give the next test a
 * second grid, and locators such as `getByRole('grid')` would find two.
 */
let hide = () => {};
afterEach(() => hide());

const view = () => ({ id: viewId, name: 'Table' }) as View;
/**
 * Without `exact`, “Row 1” would also find “Row 10” and “Row 100”. The name is the accessible one
 * of the whole cell, so a button that the mouse brings into a cell can change it: tests in a wide
 * window often look for the text instead.
 */
const cell = (name: string) => page.getByRole('gridcell', { name, exact: true });
/**
 * What scrolls is two elements above the grid. A further element between them would make the tests
 * set `scrollTop` on something that doesn't scroll.
 */
const scroller = () => page.getByRole('grid').element().parentElement!.parentElement!;
/**
 * Counts the rows that are in the DOM, with the row of the column heads among them.
 */
const drawnRows = () => page.getByRole('row').elements().length;

/** Adds rows that are named after their number. */
async function addRows(count: number): Promise<string[]> {
  const ids: string[] = [];
  // One after the other, since the number in a name has to agree with the place of its row. The id
  // of “Row n” is at `n - 1` of the result: `ids[79]` belongs to “Row 80”.
  for (let row = 1; row <= count; row++) {
    const data = { cellDataByFieldId: { [nameId]: `Row ${row}` } };
    ids.push(answerOf(await send('CreateRow', { viewId, data })).id);
  }
  return ids;
}

/** Shows so many rows, and begins to write in the text beside the first one's name. */
async function writeBesideName(count: number): Promise<void> {
  await addRows(count);
  const text = answerOf(await send('CreateField', { viewId, fieldName: 'Text' }));
  // A created field comes last. Moved to the place of the second one it stands directly beside the
  // name, where `nextElementSibling` below finds it.
  await database.grid.moveField(text.id, database.grid.state.fields[1]!.field.id);
  hide = showInTest(<GridPage view={view()} />);
  await expect.element(cell('Row 1')).toBeVisible();
  (cell('Row 1').element().nextElementSibling as HTMLElement).click();
  // Letters go to whatever has the focus. A test that typed before the field has it would lose the
  // first ones.
  await expect.element(page.getByRole('textbox')).toHaveFocus();
}

test('only rows in sight are drawn, and a changed cell redraws nothing but itself', async () => {
  const [id] = await addRows(300);
  hide = showInTest(<GridPage view={view()} />);
  // All but the three without a name have been read.
  const blank = () =>
    page
      .getByRole('row')
      .elements()
      .filter((row) => !row.textContent).length;
  // Cells that have not been read are empty as well, so the count is higher at first. The row of
  // heads has text and isn't counted. Changes are observed only from here on, or late reads would
  // pass for redrawing.
  await expect.poll(blank).toBe(3);
  expect(drawnRows()).toBeLessThan(40);
  // The test before may have left the real mouse on a row, which gets a handle then.
  await userEvent.hover(page.getByRole('columnheader').first());

  // Collects the cell around each change. The search begins at the parent, which a text node needs
  // to find its cell at all. A change of a `td` itself, or of anything outside the cells,
  // therefore gives null, and null in the set makes the comparison at the end fail.
  const changed = new Set<Node | null>();
  const observer = new MutationObserver((changes) => {
    for (const { target } of changes)
      changed.add((target.parentElement ?? (target as Element)).closest('td'));
  });
  const grid = page.getByRole('grid').element();
  observer.observe(grid, { subtree: true, childList: true, characterData: true, attributes: true });
  // Sent past the page, as a change from elsewhere would come: no focus or selection moves with
  // it, which would redraw other cells.
  await send('UpdateCell', { viewId, rowId: id!, fieldId: nameId, cellChangeset: 'New' });
  await expect.element(cell('New')).toBeVisible();
  observer.disconnect();
  expect([...changed]).toEqual([cell('New').element()]);
});

test('a copied column comes into sight, and the rows stay where they are', async () => {
  await addRows(30);
  hide = showInTest(<GridPage view={view()} />);
  const heads = page.getByRole('columnheader', { name: 'Status' });
  await expect.element(heads).toBeVisible();
  scroller().scrollTop = 200;
  // The action is taken by its place in the list, so this depends on the order of `fieldActions`.
  // The second one copies the field, and the copy has the same name: hence `elements()[1]` below.
  fieldActions(viewId, database.grid.state.fields[1]!)[1].run();
  // As far as the columns that fit side by side leave room for it.
  const copy = () => heads.elements()[1]?.getBoundingClientRect().left;
  // At least 150 pixels of the column have to be in the window. In one that is 375 wide, its left
  // edge must be below 225.
  await expect.poll(copy).toBeLessThan(window.innerWidth - 150);
  // Bringing the column into sight may scroll sideways only. A plain `scrollIntoView` could also
  // move the rows.
  expect(scroller().scrollTop).toBe(200);
});

test('a page that is asked for a row goes to it', async () => {
  const ids = await addRows(100);
  hide = showInTest(<GridPage view={view()} arguments={{ rowId: ids[79]! }} />);
  await expect.element(cell('Row 80')).toHaveFocus();
  await expect.element(cell('Row 80')).toBeInViewport();
});

test('what is being written stays, however far the table is scrolled', async () => {
  await writeBesideName(200);
  await userEvent.keyboard('!');
  // This is far more than the rows that are drawn at a time, so the row that is written in would
  // be dropped if it counted as any other. The second sign goes wherever the focus is: the value
  // `!?` shows that the same text has kept both its focus and its content.
  scroller().scrollTop = 8000;
  await expect.element(cell('Row 160')).toBeVisible();
  await userEvent.keyboard('?');
  await expect.element(page.getByRole('textbox')).toHaveValue('!?');
});

test('a text that the core refuses is there again when its cell is, and stored when that can be', async () => {
  await writeBesideName(200);
  const text = page.getByRole('textbox', { name: 'Text' });
  // Has to be set before the first letter, because the text is sent while it is being written: it
  // becomes invalid below without Enter.
  database.core.refuse('UpdateCell', ErrorCode.Internal);
  await userEvent.keyboard('Words');
  await expect.element(text).toHaveAttribute('aria-invalid', 'true');
  // The focus leaves the cell first. While it is being written in, the cell would stay drawn
  // however far the table is scrolled, and the text could not disappear as the loop expects.
  (page.getByRole('columnheader').first().element() as HTMLElement).focus();
  const look = async (top: number, row: string) => {
    scroller().scrollTop = top;
    await expect.element(cell(row)).toBeVisible();
  };
  // Twice, because the first return could still live on something that is used up by it. The
  // message is looked for only in the second round, after the first has dismissed what was there.
  for (const isAgain of [false, true]) {
    await look(8000, 'Row 160');
    await expect.element(text).not.toBeInTheDocument();
    await look(0, 'Row 1');
    await expect.element(text).toHaveValue('Words');
    await expect.element(text).toHaveAttribute('aria-invalid', 'true');
    // Nobody has to hear of it each time that it goes out of sight. The first message may have gone by itself.
    if (isAgain) expect(currentMessage()).toBeUndefined();
    dismissMessages();
  }
  // Nothing is sent again by this alone. The text is opened and left with Enter, which tries once
  // more, and the cell then shows it as stored while its field is gone.
  database.core.allow('UpdateCell');
  await text.click();
  await userEvent.keyboard('{Enter}');
  await expect.element(cell('Words')).toBeVisible();
  await expect.element(text).not.toBeInTheDocument();
});

test('sideways the table rests with a column at its edge, also when it is scrolled down', async () => {
  await addRows(100);
  hide = showInTest(<GridPage view={view()} />);
  await expect.element(cell('Row 1')).toBeVisible();
  scroller().scrollTop = 3000;
  await expect.element(cell('Row 60')).toBeVisible();
  // No column begins at 150, so the table has to move on by itself until the second head is at the
  // edge. Two pixels are allowed for rounding.
  scroller().scrollLeft = 150;
  const distance = (column: number) =>
    page.getByRole('columnheader').elements()[column]!.getBoundingClientRect().left -
    scroller().getBoundingClientRect().left;
  await expect.poll(() => Math.abs(distance(1))).toBeLessThan(2);
  // More than the table is wide, so the browser stops at the end. There, too, a column must begin
  // at the edge, here the third.
  scroller().scrollLeft = 9999;
  await expect.poll(() => Math.abs(distance(2))).toBeLessThan(2);
});

test('whoever writes in a column that the edge cuts off sees all of it, and the names', async () => {
  await writeBesideName(3);
  const text = () => page.getByRole('textbox').element().closest('td')!;
  const edges = (place: Element) => {
    // Both distances are measured inwards from the edges of the scroller, so a negative one says
    // how much is cut off: a cell that begins 30 pixels left of the edge has a `start` of -30.
    const [{ left, right }, around] = [place.getBoundingClientRect(), scroller().getBoundingClientRect()];
    return { start: left - around.left, end: around.right - right };
  };
  await expect.poll(() => edges(text()).end).toBeGreaterThan(-1);
  // While there isn't room for both columns, the name may lose up to 50 pixels, but not more. Once
  // the writing has ended, it has to be wholly in sight again.
  expect(edges(cell('Row 1').element()).start).toBeGreaterThan(-50);
  await userEvent.keyboard('250{Enter}');
  await expect.poll(() => edges(cell('Row 1').element()).start).toBeGreaterThan(0);
});

test('inside a text that is being edited, the menu is the browser’s', async () => {
  await writeBesideName(1);
  const field = page.getByRole('textbox').element();
  const openMenu = () =>
    field.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true }));
  // `dispatchEvent` returns false when a handler has called `preventDefault`. True means that the
  // grid has left the event alone, and so the browser may show its own menu.
  expect(openMenu()).toBe(true);
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  expect(document.activeElement).toBe(field);
});

test('a finger that rests on a row and lets go is asked what to do with it', async () => {
  await addRows(2);
  hide = showInTest(<GridPage view={view()} />);
  await expect.element(cell('Row 1')).toBeVisible();
  const finger = pointerInTest('touch');
  await finger.down(centreOf(cell('Row 1').element()));
  // Letting go earlier would be a tap, which opens the cell. The row has to be lifted first, and
  // only a lifted row that is put down without having moved brings up the menu.
  await expect.poll(() => document.querySelector('[data-lifted]')).not.toBeNull();
  await finger.up();
  // There may be several live regions of the drag library on the page. Those that have said
  // nothing are skipped.
  const heard = () => document.querySelector('[id^="DndLiveRegion"]:not(:empty)')?.textContent;
  await expect.poll(heard).toBe('Row 1 is back where it was.');
  await page.getByRole('button', { name: 'Delete' }).click();
  // Two buttons are called “Delete”: the one in the menu, and this one in the question that
  // follows. Searching inside the dialog by its name keeps them apart.
  await page.getByRole('dialog', { name: 'Delete “Row 1”?' }).getByRole('button', { name: 'Delete' }).click();
  await expect.element(cell('Row 1')).not.toBeInTheDocument();
  await expect.element(cell('Row 2')).toBeVisible();
});

test('in a document the table is as high as its rows, and draws those that the document shows', async () => {
  await addRows(200);
  hide = showInTest(
    <div data-testid="document" style={{ height: 600, overflow: 'auto' }}>
      <div style={{ height: 1000 }}>Words</div>
      <GridPage view={view()} isEmbedded />
    </div>,
  );
  await expect.element(page.getByRole('grid')).toBeInTheDocument();
  const article = page.getByTestId('document').element();
  // The words take 1000 pixels and a row at least 52. With the three rows that were there, 203
  // rows take 10556, which is more than the 200 that are reckoned here. Were the table to scroll
  // by itself, the document would be much lower.
  expect(article.scrollHeight).toBeGreaterThan(1000 + 200 * 52);
  // The document is scrolled here and not the table. The rows around “Row 100” appear only if the
  // table follows the scrolling of what is around it, and fewer than 40 show that it still leaves
  // out the rest.
  article.scrollTop = 1000 + 100 * 52;
  await expect.element(cell('Row 100')).toBeVisible();
  expect(drawnRows()).toBeLessThan(40);
});

test('a link is copied from its cell as any text', async () => {
  const link = answerOf(await send('CreateField', { viewId, fieldType: FieldType.URL, fieldName: 'Link' }));
  await database.grid.moveField(link.id, database.grid.state.fields[1]!.field.id);
  const data = { cellDataByFieldId: { [nameId]: 'Row', [link.id]: 'example.com' } };
  await send('CreateRow', { viewId, data });
  hide = showInTest(<GridPage view={view()} />);
  // The name is copied by the same steps as the link, so a failure for the link alone points to
  // its cell and not to the way of copying.
  for (const text of ['Row', 'example.com']) {
    await expect.element(cell(text)).toBeVisible();
    const clipboardData = new DataTransfer();
    const place = cell(text).element() as HTMLElement;
    place.focus();
    // The cell handles the copying only after it has been drawn as the selected one. This element
    // appears in it then, which makes it a sign to wait for.
    await expect.poll(() => place.querySelector('i')).not.toBeNull();
    // An event made by a script doesn't reach the clipboard of the system. The handler writes into
    // the `DataTransfer` that comes with it, and that is read afterwards. It has to bubble, or a
    // handler further up would not hear it.
    place.dispatchEvent(new ClipboardEvent('copy', { bubbles: true, clipboardData }));
    expect(clipboardData.getData('text/plain')).toBe(text);
  }
});

test('after a click on a button in a link’s cell, the keys are the cell’s', async () => {
  await page.viewport(1280, 800);
  const link = answerOf(await send('CreateField', { viewId, fieldType: FieldType.URL, fieldName: 'Link' }));
  const data = { cellDataByFieldId: { [nameId]: 'Row', [link.id]: 'example.com' } };
  await send('CreateRow', { viewId, data });
  // The row below the link, for the arrow key to go to. If the button kept the keys after the
  // click, the arrow would lead nowhere and no “x” would appear.
  await send('CreateRow', { viewId });
  hide = showInTest(<GridPage view={view()} />);
  await userEvent.hover(page.getByText('example.com', { exact: true }));
  await userEvent.click(page.getByRole('button', { name: 'Copy link' }));
  await userEvent.keyboard('{ArrowDown}x{Enter}');
  await expect.element(page.getByText('x', { exact: true })).toBeVisible();
  await page.viewport(375, 812);
});

/** Presses the handle of the first of 30 rows, in a wide window. */
async function holdFirstRow() {
  await page.viewport(1280, 800);
  await addRows(30);
  hide = showInTest(<GridPage view={view()} />);
  await userEvent.hover(page.getByText('Row 1', { exact: true }));
  // The handle is drawn only while the mouse is on the row, so it has to be looked up after
  // hovering, and again at each poll.
  const handle = () => document.querySelector('td[aria-hidden] > span');
  await expect.poll(handle).not.toBeNull();
  const mouse = pointerInTest('mouse');
  await mouse.down(centreOf(handle()!));
  // The button of the mouse is still down. Whoever calls this has to move and release it, and to
  // set the window back.
  return mouse;
}

test('a dragged row stays in sight, also over the button for a new one', async () => {
  const mouse = await holdFirstRow();
  const below = centreOf(page.getByText('New row', { exact: true }).element());
  await mouse.moveTo(below);
  // `elementFromPoint` returns what is on top. At the middle of the button that is a table row
  // only if the dragged row is drawn above the button.
  await expect.poll(() => document.elementFromPoint(below.x, below.y)?.closest('tr')).not.toBeNull();
  await mouse.up();
  await page.viewport(375, 812);
});

test('a row that was put down at the lower edge is wholly in sight', async () => {
  const mouse = await holdFirstRow();
  const button = page.getByText('New row', { exact: true }).element().parentElement!;
  await mouse.moveTo(centreOf(button));
  await mouse.up();
  // The row may still be gliding to its place after it is released, and its position would be
  // measured on the way.
  await atRest(document.body);
  const end = () =>
    page.getByText('Row 1', { exact: true }).element().closest('tr')!.getBoundingClientRect().bottom;
  // The foot with the button covers the lower end of the table, so a row can be inside the
  // scroller and still be hidden. Its lower edge has to be above the foot, with one pixel for
  // rounding.
  expect(end()).toBeLessThanOrEqual(button.getBoundingClientRect().top + 1);
  expect(scroller().scrollLeft).toBe(0);
  await page.viewport(375, 812);
});

test('in a document whose text keeps the focus, a cell has it when its editor closes', async () => {
  await addRows(1);
  hide = showInTest(
    // biome-ignore lint/a11y/noStaticElementInteractions: as a document does
    <div onMouseDown={(event) => event.preventDefault()}>
      <GridPage view={view()} isEmbedded />
    </div>,
  );
  await expect.element(cell('Row 1')).toBeVisible();
  const status = cell('Row 1').element().nextElementSibling!;
  await userEvent.click(status);
  await expect.element(page.getByRole('dialog', { name: 'Select' })).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.poll(() => document.activeElement).toBe(status);
});

/** It goes with the tap, as the "+" under the mouse does. */
function AddButton() {
  const [isThere, setThere] = useState(true);
  // The button goes before the editor opens, so when the editor closes there is nothing to give
  // the focus back to. This is the case in which a table could wrongly take it for the cell that
  // was selected last.
  const openEditor = () => {
    setThere(false);
    openPopover({ target: document.body, draw: () => 'Editor', label: 'Editor' });
  };
  return isThere && <TapArea onTap={openEditor}>Add</TapArea>;
}

test('who has gone on beside a table isn’t taken back to its cell when something closes there', async () => {
  await page.viewport(1000, 800);
  await addRows(1);
  hide = showInTest(
    <>
      <GridPage view={view()} isEmbedded />
      <AddButton />
    </>,
  );
  const selected = () => document.activeElement?.closest('td');
  await page.getByText('Row 1').click();
  await expect.poll(selected).toBeTruthy();
  await page.getByRole('button', { name: 'Add' }).click();
  const editor = page.getByRole('dialog', { name: 'Editor' });
  await expect.element(editor).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.element(editor).not.toBeInTheDocument();
  // Checked after the editor is gone, as that is when the focus is given back. The last selected
  // cell must not have it, nor anything inside it.
  expect(selected()).toBeFalsy();
  await page.viewport(375, 812);
});

test('rows of a sorted table keep their places', async () => {
  await addRows(3);
  database.core.answer('GetAllSorts', { items: [{ id: 's', fieldId: nameId }] } as object);
  // The table reads its sorts when it is opened. The answer has to be prepared before, and the
  // table, which was already open, is opened once more to get it.
  await database.grid.open();
  hide = showInTest(<GridPage view={view()} />);
  await expect.element(cell('Row 1')).toBeVisible();
  const pointer = pointerInTest('mouse');
  await pointer.down(centreOf(cell('Row 1').element()));
  await pointer.moveTo(centreOf(cell('Row 3').element()));
  await pointer.up();
  // Dragging from the first name to the third would send one `MoveRow` in a table without a sort.
  // Here the order follows from the names, so nothing may be sent.
  expect(database.core.requestsOf('MoveRow')).toEqual([]);
});

test.each([
  ['row', () => cell('Row 1'), 'y'],
  ['column', () => page.getByRole('columnheader').nth(1), 'x'],
] as const)(
  'a %s that is held at the edge scrolls the table to its end and no further',
  async (_, held, axis) => {
    // Enough rows to reach beyond the window, as there is nothing to scroll otherwise. The held
    // element is passed as a function, because it exists only after the page is drawn.
    await addRows(18);
    hide = showInTest(<GridPage view={view()} />);
    await expect.element(cell('Row 1')).toBeVisible();
    const size = () => ({ x: scroller().scrollWidth, y: scroller().scrollHeight });
    const shownTo = () => ({
      x: scroller().scrollLeft + scroller().clientWidth,
      y: scroller().scrollTop + scroller().clientHeight,
    });
    // Taken before the drag begins. `edge` is a place within the scrolled content, and it is used
    // below as a place in the window: the two agree while nothing is scrolled and the scroller
    // begins at the window's corner.
    const [before, edge] = [size(), shownTo()];
    const from = centreOf(held().element());
    const pointer = pointerInTest('mouse');
    await pointer.down(from);
    await pointer.moveTo({ ...from, [axis]: edge[axis] - 4 });
    // Four pixels from the edge the table scrolls by itself, without the pointer moving. The poll
    // ends when less than two pixels are left to its end.
    await expect.poll(() => shownTo()[axis]).toBeGreaterThan(before[axis] - 2);
    // It would go on at the very next step.
    await pointer.moveTo({ ...from, [axis]: edge[axis] - 2 });
    // A dragged element that is moved beyond the content can make it larger, and then there would
    // be ever more to scroll to. So both the width and the height have to be what they were.
    expect(size()).toEqual(before);
    await pointer.up();
  },
);

test('in a wide window a row grows with its tags, and then says how many more there are', async () => {
  await page.viewport(1280, 800);
  const { fields } = database.grid.state;
  const [rowId] = await addRows(60);
  const { id: fieldId } = answerOf(
    await send('CreateField', { viewId, fieldType: FieldType.MultiSelect, fieldName: 'Rooms' }),
  );
  // The ids are made from the index, so a second call with a greater count meets the options of
  // the first again. After `choose(3)` and `choose(9)` the cell has nine options, not twelve.
  const choose = (count: number) =>
    send('InsertOrUpdateSelectOption', {
      viewId,
      fieldId,
      rowId: rowId!,
      items: Array.from({ length: count }, (_, index) => ({
        id: `room ${index}`,
        name: `Living room ${index}`,
      })),
    });
  await choose(3);
  hide = showInTest(<GridPage view={view()} />);
  const row = () => cell('Row 1').element().parentElement!;
  // `fields` was read before “Rooms” was created. It holds three, and the new column is the
  // fourth.
  const rooms = () => row().querySelector(`[aria-colindex="${fields.length + 1}"]`)!;
  await expect.element(cell('Row 1')).toBeVisible();
  await expect.poll(() => row().clientHeight).toBeGreaterThan(60);
  const below = () => cell('Row 2').element().getBoundingClientRect().top;
  // Rows whose heights are only estimated could overlap or leave a gap. The next row has to begin
  // where this one ends, to within half a pixel.
  expect(below()).toBeCloseTo(row().getBoundingClientRect().bottom, 0);
  await choose(9);
  // Of nine tags three are shown and six are counted. The height below 110 proves that the row has
  // stopped growing, instead of making room for all.
  await expect.poll(() => rooms().textContent).toMatch(/\+6$/);
  expect(row().clientHeight).toBeLessThan(110);
  const shrinks = () => expect.poll(() => row().clientHeight).toBeLessThan(60);
  const showRooms = (isShown: boolean) => setFieldVisibility({ viewId, fieldId }, isShown);
  // A hidden column may not keep its row high. When it is shown again the row has to grow once
  // more, although nothing in its data has changed.
  await showRooms(false);
  await shrinks();
  await showRooms(true);
  await expect.poll(() => row().clientHeight).toBeGreaterThan(60);
  const deleteOptionIds = Array.from({ length: 9 }, (_, index) => `room ${index}`);
  await send('UpdateSelectOptionCell', {
    cellIdentifier: { viewId, fieldId, rowId: rowId! },
    deleteOptionIds,
  });
  await shrinks();
  await page.viewport(375, 812);
});

test('"undo" takes back what was refused, and nothing that was there before', async () => {
  await page.viewport(1280, 800);
  const [rowId] = await addRows(2);
  const { id: fieldId } = answerOf(await send('CreateField', { viewId, fieldType: FieldType.Number }));
  hide = showInTest(<GridPage view={view()} />);
  await expect.element(cell('Row 1')).toBeVisible();
  // The new field is the last one, so its cell is the last element of the row.
  const cost = cell('Row 1').element().parentElement!.lastElementChild!;
  const undo = () => userEvent.keyboard('{Control>}z{/Control}');
  await userEvent.click(cost);
  await userEvent.keyboard('5{Enter}');
  await expect.poll(() => cost.textContent).toBe('5');
  await userEvent.click(cost);
  // The click has opened the cell with its 5. Escape closes that, and the letters then replace the
  // 5 instead of following it, which gives `12x` and not `512x`.
  await userEvent.keyboard('{Escape}12x{Enter}');
  await expect.poll(() => cost.querySelector('[aria-invalid]')).not.toBeNull();
  await undo();
  await expect.poll(() => cost.textContent).toBe('5');

  // The paste below is dispatched on the focused element, so the focus has to be back in the cell
  // first.
  await expect.poll(() => cost.contains(document.activeElement)).toBe(true);
  const clipboardData = new DataTransfer();
  clipboardData.setData('text/plain', '12x');
  const pasted = new ClipboardEvent('paste', { bubbles: true, cancelable: true, clipboardData });
  document.activeElement!.dispatchEvent(pasted);
  await database.grid.cells.read({ rowId: rowId!, fieldId });
  // The count is taken when the refused paste is over. The first undo after it takes back only
  // what the core never stored, so it may send no further `UpdateCell`. The next undo reaches the
  // 5 that was typed at the start, and empties the cell.
  const sent = database.core.requestsOf('UpdateCell').length;
  await undo();
  await database.grid.cells.read({ rowId: rowId!, fieldId });
  expect(database.core.requestsOf('UpdateCell')).toHaveLength(sent);
  await undo();
  await expect.poll(() => cost.textContent).toBe('');
  await page.viewport(375, 812);
});

test('refused words come back when what replaced them is undone', async () => {
  await page.viewport(1280, 800);
  const { id: dayId } = answerOf(await send('CreateField', { viewId, fieldType: FieldType.DateTime }));
  await expect.poll(() => database.grid.state.fields).toHaveLength(4);
  hide = showInTest(<GridPage view={view()} />);
  await expect.element(page.getByRole('grid')).toBeVisible();
  const day = document.querySelector<HTMLElement>('td[aria-colindex="4"]')!;
  // Undefined as long as nothing is refused, which is what `shows(undefined)` waits for. Only the
  // first child of the element is read, since more may stand behind the words.
  const refused = () => day.querySelector('span[aria-invalid]')?.firstChild?.textContent;
  const shows = (words: string | undefined) => expect.poll(refused).toBe(words);
  const undo = () => userEvent.keyboard('{Control>}z{/Control}');
  await userEvent.click(day);
  await userEvent.keyboard('soon{Enter}');
  await shows('soon');
  // Enter has led to the row below, so the arrow goes back before Delete. After an undo no arrow
  // is needed, because the changed cell is selected then.
  await userEvent.keyboard('{ArrowUp}{Delete}');
  await shows(undefined);
  await undo();
  await shows('soon');

  const clipboardData = new DataTransfer();
  // Two lines fill two cells, this one and the one below. The refused words were in the first of
  // them, and have to come back by the one undo that takes back both dates.
  clipboardData.setData('text/plain', '2031-05-04\n2031-05-05');
  const pasted = new ClipboardEvent('paste', { bubbles: true, cancelable: true, clipboardData });
  document.activeElement!.dispatchEvent(pasted);
  await expect.poll(() => day.textContent).toContain('2031');
  await undo();
  await shows('soon');
  await userEvent.keyboard('{Control>}y{/Control}');
  await expect.poll(() => day.textContent).toContain('2031');
  await undo();
  await shows('soon');
  // From here on the words are replaced in three more ways: by a date that is understood, by other
  // words that are refused as well, and by emptying the field in the editor. After each of them
  // one undo has to bring back “soon”.
  await userEvent.keyboard('5/4/2031{Enter}');
  await expect.poll(() => day.textContent).toBe('May 4, 2031');
  await undo();
  await shows('soon');
  await userEvent.keyboard('later{Enter}');
  await shows('later');
  await undo();
  await shows('soon');
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('dialog').getByRole('textbox').first()).toHaveFocus();
  await userEvent.keyboard('{Control>}a{/Control}{Backspace}{Enter}');
  await shows(undefined);
  await undo();
  await shows('soon');
  // A switch gives the cell no date, and changes nothing that could be seen.
  await userEvent.keyboard('{Enter}');
  await page.getByRole('switch', { name: 'Include time' }).click();
  const stored = () => database.grid.cells.get({ rowId: database.grid.state.rows[0]!.rowId, fieldId: dayId });
  // The switch is waited for in the stored data, as nothing in the cell tells that it has been
  // turned. The words must outlive even this write to their own cell.
  await expect.poll(stored).toMatchObject({ value: { includeTime: true } });
  await userEvent.keyboard('{Escape}');
  await shows('soon');
  // They are typed words like others: undone twice and done again, they are there.
  for (const _ of [1, 2]) {
    await undo();
    await shows(undefined);
    await userEvent.keyboard('{Control>}y{/Control}');
    await shows('soon');
  }
  await page.viewport(375, 812);
});

/** A button that shows a row's property, and takes it away again. */
function Beside({ inRow, children }: { inRow: ReactNode; children: ReactNode }) {
  // The property is removed from the page when it isn't shown, so taking it away leaves its field
  // in the same way as closing a row does. The grid stays drawn beside it all the time.
  const [isShown, setShown] = useState(false);
  return (
    <>
      <TapArea onTap={() => setShown(!isShown)}>Turn</TapArea>
      {isShown && inRow}
      {children}
    </>
  );
}

test('who only looks at refused words leaves them, and undo goes on to what was done before', async () => {
  await page.viewport(1280, 800);
  const { id: fieldId } = answerOf(await send('CreateField', { viewId, fieldType: FieldType.Number }));
  await expect.poll(() => database.grid.state.fields).toHaveLength(4);
  const [row] = database.grid.state.rows;
  // The state is read after the fourth field has come, or `find` would return undefined here. The
  // row and field are passed once, while the grid beside them goes on with its own state.
  const field = database.grid.state.fields.find(({ field }) => field.id === fieldId)!;
  const inRow = <MobileRowDetailProperty database={database.grid} row={row!} field={field} />;
  hide = showInTest(
    <Beside inRow={inRow}>
      <GridPage view={view()} />
    </Beside>,
  );
  await expect.element(page.getByRole('grid')).toBeVisible();
  const [first, second] = document.querySelectorAll('td[aria-colindex="4"]');
  await userEvent.click(first!);
  // Enter leads down, so the first cell gets `12 + 3`, which is refused, and the second gets 5,
  // which is stored last.
  await userEvent.keyboard('12 + 3{Enter}5{Enter}');
  await expect.poll(() => second!.textContent).toBe('5');
  // From the third row two steps lead up to the first. One Enter opens the words and the next
  // leaves them unchanged. Together with the property that is shown and taken away below, that is
  // two ways of only looking.
  await userEvent.keyboard('{ArrowUp}{ArrowUp}{Enter}{Enter}');
  const turn = page.getByRole('button', { name: 'Turn' });
  await turn.click();
  const written = page.getByRole('group').getByRole('textbox');
  await expect.element(written).toHaveValue('12 + 3');
  await turn.click();
  await expect.element(written).not.toBeInTheDocument();
  await userEvent.click(second!);
  // Had looking counted as a change, this undo would be spent on the first cell. It has to reach
  // the 5, which was the last thing done, and the refused words stay.
  await userEvent.keyboard('{Escape}{Control>}z{/Control}');
  await expect.poll(() => second!.textContent).toBe('');
  expect(first!.textContent).toBe('12 + 3');
  // Those that are corrected there come back as in the table.
  await turn.click();
  // This time they are changed. The text is taken over when the field goes, and undoing it from
  // the table has to bring back the refused words, not an empty cell.
  await userEvent.fill(written, '15');
  await turn.click();
  await expect.poll(() => first!.textContent).toBe('15');
  await userEvent.click(second!);
  await userEvent.keyboard('{Escape}{Control>}z{/Control}');
  await expect.poll(() => first!.textContent).toBe('12 + 3');
  await page.viewport(375, 812);
});

test('a cell with refused words takes letters, a blank, undo, a paste and Delete as any other', async () => {
  await page.viewport(1280, 800);
  await send('CreateField', { viewId, fieldType: FieldType.Number });
  await expect.poll(() => database.grid.state.fields).toHaveLength(4);
  hide = showInTest(<GridPage view={view()} />);
  await expect.element(page.getByRole('grid')).toBeVisible();
  const cost = document.querySelector('td[aria-colindex="4"]')!;
  const refused = () => cost.querySelector('span[aria-invalid]')?.textContent;
  await userEvent.click(cost);
  // Each line goes on from where the one before has ended. Enter leads to the row below, so the
  // next line begins with an arrow up. An undo selects the cell itself, so what follows it needs
  // none. A digit replaces the refused words, while a blank goes on behind them: `12 + 3` and ` or
  // 13` give `12 + 3 or 13`.
  for (const [keys, shown, isRefused] of [
    ['12:30{Enter}', '12:30', true],
    ['{ArrowUp}15{Enter}', '15', false],
    ['{Control>}z{/Control}', '12:30', true],
    ['{Control>}y{/Control}{ArrowDown}', '15', false],
    ['{ArrowUp}12 + 3{Enter}', '12 + 3', true],
    ['{ArrowUp} or 13{Enter}', '12 + 3 or 13', true],
    ['{Control>}z{/Control}', '12 + 3', true],
    ['{Control>}y{/Control}{ArrowDown}', '12 + 3 or 13', true],
    ['{ArrowUp}{Delete}', '', false],
    ['40-50{Enter}', '40-50', true],
    // Nothing was there before.
    ['{ArrowUp}{Delete}', '', false],
    ['{Control>}z{/Control}', '40-50', true],
    ['{Control>}y{/Control}', '', false],
    ['{Control>}z{/Control}', '40-50', true],
    ['{Enter}{Control>}a{/Control}{Backspace}{Enter}', '', false],
    ['{Control>}z{/Control}', '40-50', true],
    ['{Delete}', '', false],
    ['45{Enter}{ArrowUp}40-50{Enter}{ArrowUp}', '40-50', true],
  ] as const) {
    await userEvent.keyboard(keys);
    await expect.poll(() => cost.textContent).toBe(shown);
    // Checked apart from the text, because a stored 15 and a refused one would look the same in
    // `textContent`.
    await expect.poll(refused).toBe(isRefused ? shown : undefined);
  }
  // The last line has ended with an arrow up, so the focus is in the cell with the refused
  // `40-50`, and the paste has to replace it.
  const clipboardData = new DataTransfer();
  clipboardData.setData('text/plain', '45');
  const pasted = new ClipboardEvent('paste', { bubbles: true, cancelable: true, clipboardData });
  document.activeElement!.dispatchEvent(pasted);
  await expect.poll(() => cost.textContent).toBe('45');
  await page.viewport(375, 812);
});

test('a copied table fills the cells from the one that was clicked on, lines stay in its open text, and a cell is cut', async () => {
  await page.viewport(1280, 800);
  await addRows(4);
  await send('CreateField', { viewId, fieldType: FieldType.Number });
  hide = showInTest(<GridPage view={view()} />);
  // Returns true when nobody has prevented the event, that is, when the browser would put the text
  // into the open field. False means that the grid has taken it. An event made by a script inserts
  // nothing by itself, so the pastes that return true leave the table as it was.
  const paste = (content: { [type: string]: string }) => {
    const clipboardData = new DataTransfer();
    for (const [type, text] of Object.entries(content)) clipboardData.setData(type, text);
    const pasted = new ClipboardEvent('paste', { bubbles: true, cancelable: true, clipboardData });
    return document.activeElement!.dispatchEvent(pasted);
  };
  // Where the mouse rests, a button belongs to the name: the tests after this one look for the rows above.
  await userEvent.click(cell('Row 3'));
  expect(paste({ 'text/plain': 'tea\nmilk' })).toBe(true);
  expect(paste({ 'text/plain': 'fn\tx', 'text/html': '<pre>fn\tx</pre>' })).toBe(true);
  // What stands before the table without being shown, such as the style, doesn't make it less of a
  // table. A paragraph whose words are missing in the plain text does, and the paste stays with
  // the open text.
  const html = '<meta><style>td {}</style><table><tr><td>tea</td></tr><tr><td>milk</td></tr></table>';
  expect(paste({ 'text/plain': 'tea\nmilk', 'text/html': `<p>We need some</p>${html}` })).toBe(true);
  // Its heading comes along.
  expect(paste({ 'text/plain': 'Buy\ntea\nmilk', 'text/html': `<h1>Buy</h1>${html}` })).toBe(false);
  const shown = () => page.getByRole('grid').element().textContent;
  // Three lines go into “Row 3”, “Row 4” and a row behind them. The one undo below has to give
  // both names back.
  await expect.poll(shown).toMatch(/Buy.*tea.*milk/);
  await userEvent.keyboard('{Control>}z{/Control}');
  await expect.poll(shown).toMatch(/Row 3.*Row 4/);

  // A number's text would take lines for words of its own.
  const rows = page.getByRole('row').elements();
  const costs = rows
    .filter((row) => /Row [34]/.test(row.textContent))
    .map((row) => row.querySelector('[aria-colindex="4"]')!);
  await userEvent.click(costs[0]!);
  const prices = '<table><tr><td>3</td></tr><tr><td>4</td></tr></table>';
  // Into a number the same kind of table goes as cells, even though the click has opened its text:
  // 3 stays in the clicked cell and 4 goes to the one below.
  expect(paste({ 'text/plain': '3\n4', 'text/html': prices })).toBe(false);
  await expect.poll(() => costs.map(({ textContent }) => textContent)).toEqual(['3', '4']);
  expect(page.getByRole('grid').element().querySelector('[aria-invalid]')).toBeNull();
  // In the middle of writing they are words.
  await userEvent.click(costs[1]!);
  await userEvent.keyboard('5');
  expect(paste({ 'text/plain': '3\n4', 'text/html': prices })).toBe(false);
  // After a letter has been typed the paste belongs to the text. The grid still handles it, hence
  // the false above, and puts the content in with a tab where the line ended. Neither of the cells
  // is filled.
  await expect.poll(() => costs[1]!.querySelector('textarea')?.value).toMatch(/3\t4/);
  // Three steps lead from the fourth column to the first, and one more changes nothing there. With
  // the step up, the focus is on the name “Row 3”, which is cut next.
  await userEvent.keyboard('{Escape}{ArrowUp}{ArrowLeft}{ArrowLeft}{ArrowLeft}{ArrowLeft}');

  // Another cell gets what was cut.
  await userEvent.keyboard('{Control>}x{/Control}');
  await expect.poll(shown).not.toContain('Row 3');
  await userEvent.keyboard('{ArrowDown}{Control>}v{/Control}');
  await expect.poll(shown).toContain('Row 3');
  expect(shown()).not.toContain('Row 4');
  await page.viewport(375, 812);
});

test('a column is filled downwards by keys, whatever it holds, and on past the table’s end', async () => {
  await page.viewport(1280, 800);
  await send('CreateField', { viewId, fieldType: FieldType.Number, fieldName: 'Price' });
  await expect.poll(() => database.grid.state.fields).toHaveLength(4);
  hide = showInTest(<GridPage view={view()} />);
  // Leaves out the heads and reads the text of one column from top to bottom. The length of the
  // result is therefore the number of rows drawn, and comparing it also finds a row too many.
  const texts = (column: number) =>
    page
      .getByRole('row')
      .elements()
      .slice(1)
      .map((row) => row.querySelector(`[aria-colindex="${column}"] > div`)?.textContent);
  // The table begins with three rows, and each list is longer than the table is by then: five, six
  // and seven. So typing goes past the end each time, and new rows have to come while the keys go
  // on.
  const columns: readonly [column: number, typed: readonly string[]][] = [
    [4, ['1', '2', '3', '40', '50']],
    [2, ['Done', 'To do', 'Done', 'To do', 'Done', 'Later']],
    [1, ['a', 'b', 'c', 'd', 'e', 'f', 'g']],
  ];
  await expect.poll(() => texts(1)).toHaveLength(3);
  for (const [column, typed] of columns) {
    page.getByRole('grid').element().querySelector<HTMLElement>('[aria-rowindex="2"] > td')!.focus();
    // Home and the arrows find the column from the first cell of the first row, and Enter stands
    // between the words and after the last. That last one leads behind the table, and must not
    // leave an empty row there: the texts have to equal `typed` exactly.
    await userEvent.keyboard(`{Home}${'{ArrowRight}'.repeat(column - 1)}${typed.join('{Enter}')}{Enter}`);
    await expect.poll(() => texts(column)).toEqual(typed);
  }
  await userEvent.click(page.getByText('50', { exact: true }));
  // The click opens 50 in the fifth of seven rows. Enter goes on to the sixth and the arrow to the
  // seventh, which is opened and left again. The keys are then behind the last row, and the two
  // pasted lines have to make two new ones.
  await userEvent.keyboard('{Enter}{ArrowDown}{Enter}{Enter}');
  const clipboardData = new DataTransfer();
  clipboardData.setData('text/plain', '80\n90');
  const pasted = new ClipboardEvent('paste', { bubbles: true, cancelable: true, clipboardData });
  document.activeElement!.dispatchEvent(pasted);
  await expect.poll(() => texts(4).slice(-3)).toEqual(['', '80', '90']);
  await page.viewport(375, 812);
});

test('what is pasted after a click fills the cells, also beside an editor that has opened by it', async () => {
  await page.viewport(1280, 800);
  hide = showInTest(<GridPage view={view()} />);
  const grid = page.getByRole('grid');
  await expect.element(grid).toBeVisible();
  // The same lines come with an HTML table, as from a spreadsheet, or as plain text alone. Both
  // have to fill the cells alike.
  const paste = (lines: readonly string[], isSheet: boolean) => {
    const clipboardData = new DataTransfer();
    clipboardData.setData('text/plain', lines.join('\n'));
    const rows = lines.map((line) => `<tr><td>${line}</td></tr>`).join('');
    if (isSheet) clipboardData.setData('text/html', `<table>${rows}</table>`);
    document.activeElement!.dispatchEvent(
      new ClipboardEvent('paste', { bubbles: true, cancelable: true, clipboardData }),
    );
  };
  const cellIn = (row: number, column: number) =>
    grid.element().querySelector(`[aria-rowindex="${row + 1}"] > [aria-colindex="${column}"]`);
  // In the third case one date is pasted, and the second cell must stay empty. The cases use the
  // same cells again, which works because each ends with an undo that empties them.
  const cases: readonly [column: number, pasted: readonly string[], shown: readonly string[]][] = [
    [2, ['Done', 'To do'], ['Done', 'To do']],
    [3, ['2027-01-05', '2027-01-06'], ['Jan 5, 2027', 'Jan 6, 2027']],
    [3, ['2027-01-07'], ['Jan 7, 2027', '']],
  ];
  for (const [column, pasted, shown] of cases) {
    for (const isSheet of [true, false]) {
      await expect.poll(() => cellIn(1, column)).not.toBeNull();
      await userEvent.click(cellIn(1, column)!);
      const editor = page.getByRole('dialog');
      // The click has opened the editor, and the paste is dispatched on the focused element. It
      // must come from inside the editor, or the test would only repeat a paste into a cell.
      await expect.poll(() => editor.element().contains(document.activeElement)).toBe(true);
      paste(pasted, isSheet);
      await expect.element(editor).not.toBeInTheDocument();
      const texts = () => [1, 2].map((row) => cellIn(row, column)?.firstElementChild?.textContent);
      await expect.poll(texts).toEqual(shown);
      await userEvent.keyboard('{Control>}z{/Control}');
      await expect.poll(texts).toEqual(['', '']);
    }
  }
  await page.viewport(375, 812);
});

test('after a click Ctrl+Z is the table’s, until something is typed there, also beside the table and in an editor', async () => {
  await page.viewport(1280, 800);
  hide = showInTest(<GridPage view={view()} />);
  await expect.element(page.getByRole('grid')).toBeVisible();
  const grid = page.getByRole('grid').element();
  const cellIn = (row: number, column: number) =>
    grid.querySelector<HTMLElement>(`[aria-rowindex="${row + 1}"] > [aria-colindex="${column}"]`)!;
  const shown = () =>
    [cellIn(1, 1), cellIn(2, 1), cellIn(1, 3)].map((cell) => cell.firstElementChild?.textContent ?? '');
  const undo = () => userEvent.keyboard('{Control>}z{/Control}');
  const redo = () => userEvent.keyboard('{Control>}y{/Control}');
  for (const [row, name] of ['Tea', 'Milk'].entries()) {
    await userEvent.click(cellIn(row + 1, 1));
    await userEvent.keyboard(name);
  }
  // This click stores “Milk” and opens “Tea”. Nothing has been typed into “Tea” yet, so the undo
  // takes back the last change of the table, in the other row.
  await userEvent.click(cellIn(1, 1));
  await undo();
  await expect.poll(shown).toEqual(['Tea', '', '']);
  // What has changed is selected then.
  await expect.poll(() => cellIn(2, 1).contains(document.activeElement)).toBe(true);
  await userEvent.click(cellIn(1, 1));
  await userEvent.keyboard('pot');
  // Now something has been typed, and the undo belongs to the text: “pot” goes and “Tea” stays,
  // without any step of the table being used up.
  await undo();
  expect(document.activeElement).toHaveProperty('value', 'Tea');
  // As a click beside the table does.
  (document.activeElement as HTMLElement).blur();
  await undo();
  await expect.poll(shown).toEqual(['', '', '']);
  await redo();
  await expect.poll(shown).toEqual(['Tea', '', '']);

  await userEvent.click(cellIn(1, 3));
  await page.getByRole('dialog').getByRole('button', { name: / 15, / }).nth(1).click();
  await expect.poll(() => shown()[2]).not.toBe('');
  // The editor is still open when the date has been chosen. Here as well the undo has to reach the
  // table, and “Tea” must not go with the date.
  await undo();
  await expect.poll(shown).toEqual(['Tea', '', '']);
  await page.viewport(375, 812);
});

test('who writes on while an undo is on its way isn’t led from their cell', async () => {
  await page.viewport(1280, 800);
  await addRows(2);
  hide = showInTest(<GridPage view={view()} />);
  await userEvent.click(cell('Row 2'));
  await userEvent.keyboard('!');
  await userEvent.click(cell('Row 1'));
  await expect.poll(() => database.core.requestsOf('UpdateCell')).toHaveLength(1);
  const { asyncEvent } = database.core;
  let letGo = () => {};
  // Holds back the next request and puts the original function in place again, so later ones pass
  // at once. `letGo` sends the one that was held, and until then the undo is on its way.
  database.core.asyncEvent = (...sent) => {
    letGo = () => asyncEvent(...sent);
    database.core.asyncEvent = asyncEvent;
  };
  await userEvent.keyboard('{Control>}z{/Control}');
  // The original function is back as soon as the undo has sent its request. Typing before that
  // would come ahead of the undo and test nothing.
  await expect.poll(() => database.core.asyncEvent).toBe(asyncEvent);
  await userEvent.keyboard('a');
  letGo();
  await expect.element(cell('Row 2')).toBeVisible();
  await settled();
  await userEvent.keyboard('b');
  // The change was in “Row 2”, and an undo usually selects what it has changed. Both letters in
  // “Row 1” show that the focus has not moved between them.
  expect(document.activeElement).toHaveProperty('value', 'Row 1ab');
  await page.viewport(375, 812);
});

test('a row is moved by keys that come right behind its menu', async () => {
  await page.viewport(1280, 800);
  await addRows(3);
  hide = showInTest(<GridPage view={view()} />);
  await userEvent.click(cell('Row 1'));
  await userEvent.keyboard('{Escape}{Shift>}{F10}{/Shift}');
  await expect.element(page.getByRole('button', { name: 'Open', exact: true }).last()).toHaveFocus();
  // The first two keys choose the item below “Open”, and the other two move the row and put it
  // down. They come without a pause, so the row must be ready for keys as soon as the menu closes.
  await userEvent.keyboard('{ArrowDown}{Enter}{ArrowDown}{Enter}');
  await expect.poll(() => database.core.requestsOf('MoveRow')).toHaveLength(1);
  await page.viewport(375, 812);
});

test('a row that was just named goes with two steps back', async () => {
  await page.viewport(1280, 800);
  await addRows(2);
  hide = showInTest(<GridPage view={view()} />);
  await userEvent.click(page.getByRole('button', { name: 'New row' }));
  await expect.poll(() => document.activeElement?.ariaLabel).toBe('Name');
  await userEvent.keyboard('Tent{Enter}');
  const tent = page.getByText('Tent', { exact: true });
  await expect.element(tent).toBeVisible();
  const count = () => Number(page.getByRole('grid').element().ariaRowCount);
  // Creating the row and naming it are two steps. The first undo takes only the name, and the row
  // is still counted until the second.
  const before = count();
  await userEvent.keyboard('{Control>}z{/Control}');
  await expect.element(tent).not.toBeInTheDocument();
  await userEvent.keyboard('{Control>}z{/Control}');
  await expect.poll(count).toBe(before - 1);
  await page.viewport(375, 812);
});

test('who is quicker than the cells writes behind their texts, and "undo" gives back what was there', async () => {
  await page.viewport(1280, 800);
  await addRows(60);
  hide = showInTest(<GridPage view={view()} />);
  // The mouse may still rest on the first one.
  await expect.element(cell('Row 2')).toBeVisible();
  await userEvent.click(cell('Row 2'));
  await userEvent.keyboard('{Escape}');
  const { core } = database;
  const { asyncEvent } = core;
  // In the order in which it was asked.
  core.asyncEvent = (...request) => void setTimeout(() => asyncEvent(...request), 300);
  const nameIn = (row: number) =>
    page
      .getByRole('grid')
      .element()
      .querySelector(`[aria-rowindex="${row + 1}"] > [aria-colindex="1"] > div`)?.textContent;
  // The heads are the row with index 1, so the first row of data gives 1. As three rows without a
  // name come first, the name in place 10 is “Row 7”: hence the `- 3` below.
  const placeOfKeys = () => Number(document.activeElement?.closest('tr')?.ariaRowIndex) - 1;

  await userEvent.keyboard('{PageDown}{PageDown}');
  const row = placeOfKeys();
  // The cell has been reached but its text may not have come. The sign has to end up behind that
  // text, and not replace it or be stored alone.
  await userEvent.keyboard('{F2}!{Enter}');
  await expect.poll(() => nameIn(row)).toBe(`Row ${row - 3}!`);
  await expect.poll(placeOfKeys).toBe(row + 1);
  await userEvent.keyboard('{PageDown}');
  const next = placeOfKeys();
  // Deleted and undone before the answers are there. What comes back has to be the text that the
  // core has, although the page may never have shown it. The next undo then goes on to the sign
  // that was written further up.
  await userEvent.keyboard('{Delete}{Control>}z{/Control}');
  await expect.poll(() => nameIn(next)).toBe(`Row ${next - 3}`);
  await userEvent.keyboard('{Control>}z{/Control}');
  await expect.poll(() => nameIn(row)).toBe(`Row ${row - 3}`);
  await userEvent.keyboard('{Control>}y{/Control}');
  await expect.poll(() => nameIn(row)).toBe(`Row ${row - 3}!`);
  await page.viewport(375, 812);
});

test('where the keys are, a screen reader reads the cell, and the first letter takes its place', async () => {
  await page.viewport(1280, 800);
  const [id] = await addRows(2);
  await send('UpdateCell', { viewId, rowId: id!, fieldId: nameId, cellChangeset: 'x' });
  hide = showInTest(<GridPage view={view()} />);
  // The mouse may rest on a row, whose name then has a button.
  await userEvent.click(page.getByText('Row 2', { exact: true }));
  await userEvent.keyboard('{Escape}');
  // The part of the focused field that is selected. It is the whole text of the cell as long as
  // `KeyField` is invisible, which is both what a screen reader reads and what the first letter
  // replaces.
  const selected = () => {
    const { value, selectionStart, selectionEnd } = document.activeElement as HTMLTextAreaElement;
    return value.slice(selectionStart, selectionEnd);
  };
  await expect.poll(selected).toBe('Row 2');
  await userEvent.keyboard('{ArrowUp}');
  // Without polling: the text has to be in the field as soon as the key has been handled, or a
  // quick letter would be written into the words of the cell before.
  expect(selected()).toBe('x');
  // The same letter is written, too, and a key that selects less changes nothing.
  await userEvent.keyboard('{Shift>}{ArrowRight}{ArrowLeft}{/Shift}xy{Enter}');
  await expect.element(page.getByText('xy', { exact: true })).toBeVisible();
  expect(selected()).toBe('Row 2');
  // By itself Enter leads on, and so a line begins as in spreadsheets.
  await userEvent.keyboard('{F2}{Alt>}{Enter}{/Alt}a{Shift>}{Enter}{/Shift}b');
  await expect.element(page.getByRole('textbox').first()).toHaveValue('Row 2\na\nb');
  await page.viewport(375, 812);
});

test('a click into a cell shows all its lines, also where fields do not grow by themselves', async () => {
  // Makes the page believe that the browser can't let a field grow with its text, so the height
  // has to be set by script.
  const supports = vi.spyOn(CSS, 'supports').mockReturnValue(false);
  await page.viewport(1280, 800);
  const [rowId] = await addRows(1);
  const text = `${'The window in the kitchen is broken. '.repeat(3)}\nIt rains in.`;
  await send('UpdateCell', { viewId, rowId: rowId!, fieldId: nameId, cellChangeset: text });
  hide = showInTest(<GridPage view={view()} />);
  await userEvent.click(page.getByText('It rains in.'));
  await expect.poll(() => document.activeElement?.matches('[data-open] > textarea')).toBe(true);
  const { scrollHeight, clientHeight } = document.activeElement!;
  // Equal heights mean that no line is hidden inside the field. It has to be measured when it is
  // drawn open, since the text breaks into its final lines only then.
  expect(clientHeight).toBe(scrollHeight);
  supports.mockRestore();
  await page.viewport(375, 812);
});

test.each([
  ['a text', 0, '{Enter}'],
  ['an editor', 1, 'L'],
])('%s is opened in a cell that is wholly in sight', async (_, column, key) => {
  await page.viewport(1280, 800);
  await addRows(40);
  hide = showInTest(<GridPage view={view()} />);
  await expect.element(page.getByText('Row 1', { exact: true })).toBeVisible();
  const footAt = () =>
    page.getByText('New row', { exact: true }).element().parentElement!.getBoundingClientRect();
  // A point 5 pixels above the foot, in the first or the second column. It counts on columns that
  // are about 200 pixels wide.
  const placeOver = (foot: DOMRect) => ({ x: foot.left + 30 + 200 * column, y: foot.top - 5 });
  const rowAt = ({ x, y }: { x: number; y: number }) => document.elementFromPoint(x, y)?.closest('tr');
  // All rows have come, and the last one in sight reaches under the foot.
  await expect.poll(() => footAt().bottom > 700 && rowAt(placeOver(footAt()))).toBeTruthy();
  const foot = footAt();
  const shown = placeOver(foot);
  const rowThere = () => rowAt(shown)!;
  // Leaves 10 pixels of the row above the foot. If its top is 30 pixels above the foot, the
  // difference of -30 and the 10 give -20, and the row comes down by 20. The point 5 pixels above
  // the foot is then still on it.
  scroller().scrollTop += rowThere().getBoundingClientRect().top - foot.top + 10;
  const row = rowThere();
  const end = () => row.getBoundingClientRect().bottom - foot.top;
  expect(end()).toBeGreaterThan(20);
  // Clicks on the point and not on an element, because a click on a locator would first scroll the
  // row into sight by itself.
  await userEvent.click(document.body, { position: shown });
  await expect.poll(end).toBeLessThanOrEqual(1);

  await userEvent.keyboard('{Escape}');
  // Now the selected cell is out of sight again while it keeps the focus, and opening it by a key
  // has to bring its row back just as the click did.
  scroller().scrollTop = 0;
  await expect.poll(end).toBeGreaterThan(0);
  await userEvent.keyboard(key);
  await expect.poll(end).toBeLessThanOrEqual(1);
  await page.viewport(375, 812);
});

test('a word that is still being composed stays in its cell when somebody clicks into another one', async () => {
  await page.viewport(1280, 800);
  await send('CreateField', { viewId, fieldType: FieldType.MultiSelect });
  await expect.poll(() => database.grid.state.fields).toHaveLength(4);
  hide = showInTest(<GridPage view={view()} />);
  await expect.element(page.getByRole('grid')).toBeVisible();
  const place = (column: number) => document.querySelector(`td[aria-colindex="${column}"]`)!;
  await userEvent.click(place(4));
  await userEvent.keyboard('red{Enter}{Escape}');
  await expect.element(page.getByRole('textbox').first()).toHaveValue('red');
  // The DevTools protocol begins a composition as an input method does, and leaves it unfinished.
  // Events made by a script could not do that to a real field. The caret is put behind the two
  // signs.
  await cdp().send('Input.imeSetComposition', { text: 'あお', selectionStart: 2, selectionEnd: 2 });
  await userEvent.click(place(1));
  // The cell keeps the option that it had and gets the word as a further one, though nobody has
  // completed it.
  await expect.poll(() => place(4).textContent).toBe('redあお');
  await page.viewport(375, 812);
});

test('Tab chooses among the words that an input method suggests for a task, and leads on from it afterwards', async () => {
  await page.viewport(1280, 800);
  await send('CreateField', { viewId, fieldType: FieldType.Checklist });
  await expect.poll(() => database.grid.state.fields).toHaveLength(4);
  hide = showInTest(<GridPage view={view()} />);
  await expect.element(page.getByRole('grid')).toBeVisible();
  await userEvent.click(document.querySelector('td[aria-colindex="4"]')!);
  const task = page.getByRole('textbox', { name: 'Add a task' });
  await expect.element(task).toHaveFocus();
  // True when the grid has prevented the default. An array is evaluated from left to right, so the
  // Tab within the composition comes first: it has to be left to the input method, and the field
  // must still be there for the second one.
  const isTaken = (isComposing: boolean) =>
    !task
      .element()
      .dispatchEvent(
        new KeyboardEvent('keydown', { key: 'Tab', isComposing, bubbles: true, cancelable: true }),
      );
  expect([isTaken(true), isTaken(false)]).toEqual([false, true]);
  await expect.element(task).not.toBeInTheDocument();
  await page.viewport(375, 812);
});

test('keys that lead behind the last cell of a low window show the whole button for a new row', async () => {
  await page.viewport(1280, 267);
  await addRows(5);
  hide = showInTest(
    <div data-low style={{ position: 'absolute', inset: 0 }}>
      <GridPage view={view()} />
    </div>,
  );
  await expect.element(page.getByRole('grid')).toBeVisible();
  page.getByRole('grid').element().focus();
  await userEvent.keyboard('{ArrowDown}{Control>}{End}{/Control}');
  const button = page.getByRole('button', { name: 'New row' }).element();
  /** So much of the button is hidden below the edge. */
  const hidden = () =>
    Math.round(button.getBoundingClientRect().bottom - scroller().getBoundingClientRect().bottom);
  // Brings exactly 40 pixels of the button below the edge, wherever it was. If 10 are hidden, the
  // table is scrolled back by 30.
  scroller().scrollTop += hidden() - 40;
  expect(hidden()).toBe(40);
  await userEvent.keyboard('{Tab}');
  await expect.element(page.getByRole('textbox', { name: 'New row' })).toHaveFocus();
  // Focusing the text field alone could be satisfied with showing just that field. The whole
  // button has to be above the edge, at once and without polling.
  expect(hidden()).toBeLessThanOrEqual(0);
  // And back again.
  const last = [...document.querySelectorAll('td[aria-colindex]')].at(-1)!;
  // Up from the new row leads to the last cell. From there Tab goes to the new row again and Shift
  // with Tab comes back, so both rounds end in the same cell.
  for (const keys of ['{ArrowUp}', '{Tab}{Shift>}{Tab}{/Shift}']) {
    await userEvent.keyboard(keys);
    expect(last.contains(document.activeElement)).toBe(true);
  }
  await page.viewport(375, 812);
});
