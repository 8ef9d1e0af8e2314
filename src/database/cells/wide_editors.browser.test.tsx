/*
 * Drives the cell editors of a wide window with keys and clicks in a browser, over a database in
 * memory. Each test begins with a new database and mounts either a single cell or a whole grid
 * page, keeping the function that unmounts it in hide. Edits reach the grid's store with a delay,
 * so results are mostly polled there instead of being read once. Some tests hold back an editor's
 * loading to see what becomes of keys pressed meanwhile.
 */
import { create } from '@bufbuild/protobuf';
import { useRef } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { addDays, dateOfSeconds, secondsOf } from '~/base/calendar_day.ts';
import { useStore } from '~/base/react.ts';
import { send } from '~/bridge/dispatch.ts';
import { readTypeOption } from '~/bridge/protocol/type_options.ts';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { FieldType } from '~proto/field_pb.ts';
import { ViewPBSchema } from '~proto/folder_pb.ts';
import { SelectOptionColorPB } from '~proto/type_option_pb.ts';
import { cellValue, ifRead } from '../core/cells/cell_data.ts';
import type { DatabaseController } from '../core/database_controller.ts';
import { answerOf, DatabaseInMemory } from '../testing/database_in_memory.ts';
import { GridPage } from '../views/grid/grid_page.tsx';
import type { CellHandle } from './cell_kind.ts';
import { checklistEditor } from './checklist/checklist_cell.tsx';
import { RowDetailChecklistCell } from './checklist/wide/row_detail_checklist_cell.tsx';
import { dateEditor } from './date/date_cell.tsx';
import { EditableCell } from './editable_cell.tsx';
import { selectOptionEditor } from './select_option/select_option_cell.tsx';

let grid: DatabaseController;
let core: DatabaseInMemory['core'];
/**
 * It starts as a no-op, so afterEach can call it even when nothing was shown. Some tests call it
 * themselves at their end, so a second call has to do no harm.
 */
let hide = () => {};
beforeEach(async () => {
  await page.viewport(1280, 800);
  ({ grid, core } = await DatabaseInMemory.start());
});
afterEach(async () => {
  hide();
  // The size belongs to the browser page and not to a test, so it is set back for whatever runs
  // next.
  await page.viewport(375, 812);
});

/**
 * The first field of the type counts. The assertion hides a missing one, which is why tests that
 * create a field first poll until fieldOf finds it.
 */
const fieldOf = (type: FieldType) => grid.state.fields.find(({ field }) => field.fieldType === type)!;
const idsOf = (type: FieldType) => ({
  viewId: grid.viewId,
  rowId: grid.state.rows[0]!.rowId,
  fieldId: fieldOf(type).field.id,
});
/**
 * Reads the first row's cell afresh at each call, so it can be handed to expect.poll.
 */
const contentOf = <Type extends FieldType>(type: Type) =>
  ifRead(cellValue(grid.cells.get(idsOf(type)), [type]));

/** The grid's first cell of a type, which opens its editor. */
function Cell({ type }: { type: FieldType }) {
  // The button around the cell stands in for a grid: its click calls requestFocus, as a grid would
  // for a selected cell.
  const handle = useRef<CellHandle>(null);
  const [row] = useStore(grid, ({ rows }) => rows);
  return (
    <button type="button" style={{ inlineSize: 200 }} onClick={() => handle.current?.requestFocus()}>
      <EditableCell ref={handle} database={grid} row={row!} field={fieldOf(type)} style="desktopGrid" />
      Open
    </button>
  );
}

/**
 * Tab reaches the button, and Enter clicks it. This ends only when the dialog is visible, so the
 * keys that a test sends next meet a loaded editor.
 */
async function openEditor(type: FieldType): Promise<void> {
  hide = showInTest(<Cell type={type} />);
  await expect.element(page.getByText('Open')).toBeVisible();
  await userEvent.keyboard('{Tab}{Enter}');
  await expect.element(editor(type)).toBeVisible();
}
const editor = (type: FieldType) => page.getByRole('dialog', { name: fieldOf(type).field.name });

test('half a window with a mouse has the keys and the editors of a whole one', async () => {
  // Only half of the width that beforeEach has set. The wide editors must come because there is a
  // mouse, not because there is room.
  await page.viewport(620, 800);
  hide = showInTest(<GridPage view={create(ViewPBSchema, { id: grid.viewId, name: 'Table' })} />);
  const name = page.getByRole('gridcell').first();
  await expect.element(name).toBeVisible();
  await userEvent.click(name);
  // One run of keys crosses two cells: "Anna" is written in the name, Tab leads on to the select
  // cell, and "Done" opens its editor and must arrive in the search field complete.
  await userEvent.keyboard('Anna{Tab}Done');
  await expect.element(editor(FieldType.SingleSelect).getByRole('textbox')).toHaveValue('Done');
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => contentOf(FieldType.RichText)).toBe('Anna');
  await expect.poll(() => contentOf(FieldType.SingleSelect)?.selectOptions).toMatchObject([{ name: 'Done' }]);
  // Enter has led to the next row's start. A new name that Tab ends is asked for once, though the editor closes with it.
  await userEvent.keyboard('{ArrowUp}{ArrowRight}Later{Tab}');
  await expect
    .poll(() => contentOf(FieldType.SingleSelect)?.selectOptions)
    .toMatchObject([{ name: 'Later' }]);
  // Tab submits the name, and closing the editor also takes up a new name that is left in the
  // field. Both paths meet here, so a second request would show that the name was taken twice.
  // "Done" was an option already and adds none.
  expect(core.requestsOf('CreateSelectOption')).toHaveLength(1);
});

test('options are found, made, chosen, renamed, recoloured and deleted with keys alone', async () => {
  const type = FieldType.MultiSelect;
  // The answer only says that the field was made. The grid learns of it separately, hence the poll
  // before the field is used.
  answerOf(await send('CreateField', { viewId: grid.viewId, fieldType: type, fieldName: 'Area' }));
  await expect.poll(() => fieldOf(type)).toBeDefined();
  const options = () => readTypeOption(fieldOf(type).field, type)!.options;
  const chosen = () => contentOf(type)?.selectOptions.map(({ name }) => name) ?? [];
  await openEditor(type);
  // The live region names the chosen options. Waiting for each name there ensures that the one
  // before has been dealt with when the next is typed.
  const told = () => editor(type).element().querySelector('[aria-live]')?.textContent;
  for (const name of ['Light', 'Studio', 'Paint']) {
    await userEvent.keyboard(`${name}{Enter}`);
    await expect.poll(told).toContain(name);
  }
  // Sorted, because the test is about which options are chosen and not about their order.
  await expect.poll(() => chosen().sort()).toEqual(['Light', 'Paint', 'Studio']);

  // The arrow keys lead to the options, the Tab key from one to what can be changed of it.
  await userEvent.keyboard('{ArrowDown}{Enter}');
  // The first option in the list is "Light", which was chosen, so Enter on it takes it away again.
  await expect.poll(() => chosen().sort()).toEqual(['Paint', 'Studio']);
  await userEvent.keyboard('{Tab}{Enter}');
  await expect.element(page.getByRole('textbox', { name: 'Name' })).toHaveFocus();
  // The caret stands behind "Light", so the "s" makes it "Lights". Four Tabs lead to a colour,
  // Enter takes it, and Escape closes only the panel, which puts the focus back on the button that
  // opened it.
  await userEvent.keyboard('s{Tab}{Tab}{Tab}{Tab}{Enter}{Escape}');
  await expect
    .poll(options)
    .toMatchObject([{ name: 'Lights', color: SelectOptionColorPB.LightPink }, {}, {}]);
  await expect.element(page.getByRole('button', { name: 'Edit: Lights' })).toHaveFocus();
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('textbox', { name: 'Name' })).toHaveFocus();
  // One Tab leads from the name to the button that deletes. It asks first, so the option goes only
  // after the click in the second dialog.
  await userEvent.keyboard('{Tab}{Enter}');
  await page
    .getByRole('dialog', { name: /^Delete “/ })
    .getByRole('button', { name: 'Delete' })
    .click();
  await expect.poll(() => options().map(({ name }) => name)).toEqual(['Studio', 'Paint']);

  // A comma chooses what is named before it. A name that there isn’t stays.
  await page.getByRole('button', { name: 'Remove Paint' }).click();
  await expect.poll(chosen).toEqual(['Studio']);
  const search = page.getByRole('textbox', { name: 'Search for an option' });
  // "paint" is ended by a comma and matches "Paint" whatever its case. "Kitchen" is no option yet
  // and "Of" has no comma behind it, so these two are joined again as "Kitchen, Of".
  await userEvent.fill(search, 'Kitchen, paint, Of');
  await expect.element(search).toHaveValue('Kitchen, Of');
  await expect.poll(() => chosen().sort()).toEqual(['Paint', 'Studio']);

  // What has found an option makes none of its own when the field is left.
  await userEvent.fill(search, 'Stu');
  // "Stu" has found "Studio", which was chosen, so Enter takes it away. The field must then be
  // empty, or "Stu" could become an option when the editor closes.
  await userEvent.keyboard('{ArrowDown}{Enter}');
  await expect.element(search).toHaveValue('');
  await expect.poll(chosen).toEqual(['Paint']);
  await userEvent.fill(search, 'Studio,');
  await expect.poll(() => chosen().sort()).toEqual(['Paint', 'Studio']);

  // Enter makes all that are named and aren't there yet. What is marked goes with Escape, before the editor does.
  await userEvent.fill(search, 'Kitchen, Office,');
  // Neither name is an option, so the commas have chosen nothing and the whole text is still in
  // the field. Enter then makes and chooses both.
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => chosen().sort()).toEqual(['Kitchen', 'Office', 'Paint', 'Studio']);
  await page.getByRole('button', { name: 'Remove Office' }).click();
  // No click on the field is needed, because removing a tag puts the focus back there.
  await userEvent.keyboard('Hall');
  await expect.element(search).toHaveValue('Hall');
  (search.element() as HTMLInputElement).select();
  await userEvent.keyboard('{Escape}');
  await expect.element(search).toHaveValue('');

  // Whoever goes on elsewhere after a new name means it, but not one that has only searched.
  const leave = async () => {
    // This point lies beside the editor, so the click counts as leaving it. Waiting until the
    // dialog is gone lets the next step open it anew.
    await userEvent.click(document.body, { position: { x: 1200, y: 700 } });
    await expect.element(editor(type)).not.toBeInTheDocument();
  };
  await userEvent.fill(search, 'Attic');
  await leave();
  await expect.poll(() => options().map(({ name }) => name)).toContain('Attic');
  await userEvent.click(page.getByText('Open'));
  await userEvent.fill(search, 'Kit');
  await leave();
  // Studio, Paint, Kitchen, Office and Attic. "Kit" is only the beginning of "Kitchen", so leaving
  // has made no sixth option.
  expect(options()).toHaveLength(5);
  // One that is there is meant as well, alone or behind a comma.
  for (const typed of ['office', 'Studio, office']) {
    await userEvent.click(page.getByText('Open'));
    await userEvent.fill(search, typed);
    await leave();
    await expect.poll(chosen).toContain('Office');
    await userEvent.click(page.getByText('Open'));
    // Takes the option away again, so that the second round also starts without it and its poll
    // can't pass on what the first one left.
    await page.getByRole('button', { name: 'Remove Office' }).click();
    await expect.poll(chosen).not.toContain('Office');
    await leave();
  }
  // But the words that found an option to be renamed don't bring back its old name.
  await userEvent.click(page.getByText('Open'));
  await userEvent.fill(search, 'Office');
  await page.getByRole('button', { name: 'Edit: Office' }).click();
  // The search field still says "Office" while the option gets another name. On leaving, that text
  // matches nothing any more and would look like a new name, which the unchanged count of five
  // rules out.
  await userEvent.fill(page.getByRole('textbox', { name: 'Name' }), 'Bureau');
  await expect.poll(() => options().map(({ name }) => name)).toContain('Bureau');
  await leave();
  expect(options()).toHaveLength(5);
  expect(chosen()).not.toContain('Office');
});

test('each pasted line is an option, and where there is room for one alone a sentence says so', async () => {
  const paste = () => {
    const clipboardData = new DataTransfer();
    clipboardData.setData('text/plain', 'Sand\nPaint\nWood\n');
    // A dispatched event makes the browser insert nothing by itself, so whatever appears comes
    // from the field's own paste handler. It has to bubble to reach React's listener at the root.
    const pasted = new ClipboardEvent('paste', { bubbles: true, cancelable: true, clipboardData });
    document.activeElement!.dispatchEvent(pasted);
  };
  const type = FieldType.MultiSelect;
  await openEditor(FieldType.SingleSelect);
  paste();
  await expect.element(page.getByRole('status')).toHaveTextContent('Only one option fits here');
  // There a comma belongs to the name.
  await userEvent.keyboard('Done, but unpaid{Enter}');
  // One option is expected, with its comma: a field that holds one never splits what is typed,
  // though "Done" in front of the comma is an option too.
  const single = () => contentOf(FieldType.SingleSelect)?.selectOptions.map(({ name }) => name);
  await expect.poll(single).toEqual(['Done, but unpaid']);
  hide();

  answerOf(await send('CreateField', { viewId: grid.viewId, fieldType: type, fieldName: 'Area' }));
  await expect.poll(() => fieldOf(type)).toBeDefined();
  await openEditor(type);
  paste();
  await userEvent.keyboard('{Enter}');
  const chosen = () => contentOf(type)?.selectOptions.map(({ name }) => name) ?? [];
  // Three lines give three options. The line break at the end of the pasted text doesn't make a
  // fourth, empty one.
  await expect.poll(() => chosen().sort()).toEqual(['Paint', 'Sand', 'Wood']);
});

test('what is typed before an editor is loaded is written in it', async () => {
  answerOf(await send('CreateField', { viewId: grid.viewId, fieldType: FieldType.Checklist }));
  await expect.poll(() => fieldOf(FieldType.Checklist)).toBeDefined();
  const cases = [
    [FieldType.SingleSelect, selectOptionEditor, () => contentOf(FieldType.SingleSelect)?.selectOptions],
    [FieldType.Checklist, checklistEditor, () => contentOf(FieldType.Checklist)?.options],
  ] as const;
  for (const [type, cellEditor, written] of cases) {
    // The real loader is kept before the spy takes its place, since the spy calls it as soon as
    // load() resolves the promise. Until then the editor counts as being loaded.
    const { loadWide } = cellEditor;
    const { promise: isLoaded, resolve: load } = Promise.withResolvers<void>();
    const slowly = vi.spyOn(cellEditor, 'loadWide').mockImplementation(() => isLoaded.then(loadWide));
    hide = showInTest(<Cell type={type} />);
    // The second click comes while the editor is still being loaded and must not open it again or
    // lose the keys that follow.
    await page.getByText('Open').dblClick();
    await userEvent.keyboard('Sand{Enter}Pai');
    await expect.element(editor(type)).not.toBeInTheDocument();
    load();
    await expect.element(editor(type)).toBeVisible();
    // "Pai" was typed before the editor was there and "nt" after it, so "Paint" comes out only if
    // the early keys are replayed in order and the caret stands behind them.
    await userEvent.keyboard('nt{Enter}{Escape}');
    await expect.poll(() => written()?.map(({ name }) => name)).toContain('Paint');
    // A checklist keeps both "Sand" and "Paint" as tasks. A single select holds one option, so
    // "Paint" has replaced "Sand".
    expect(written()).toHaveLength(type === FieldType.Checklist ? 2 : 1);
    await expect.element(page.getByRole('button', { name: 'Open' })).toHaveFocus();
    slowly.mockRestore();
    hide();
    // A click that came at once would count as a hasty second one.
    await new Promise((resolve) => setTimeout(resolve, 400));
  }
});

test('a day that is typed before the calendar is loaded is the date, and without one the keys are the calendar’s', async () => {
  const type = FieldType.DateTime;
  const { loadWide } = dateEditor;
  // The first round types a day ahead of the calendar. The second types nothing and relies on the
  // date that the first has stored, so the rounds can't change places.
  for (const typed of ['2/14/2031', '']) {
    const { promise: isLoaded, resolve: load } = Promise.withResolvers<void>();
    const slowly = vi.spyOn(dateEditor, 'loadWide').mockImplementation(() => isLoaded.then(loadWide));
    hide = showInTest(<Cell type={type} />);
    await page.getByText('Open').click();
    if (typed) await userEvent.keyboard(typed);
    load();
    await expect.element(editor(type)).toBeVisible();
    await userEvent.keyboard('{Enter}');
    await expect.poll(() => contentOf(type)?.date).toBe('Feb 14, 2031');
    slowly.mockRestore();
    // The second round stays mounted, because the focus inside its calendar is looked at after the
    // loop.
    if (typed) hide();
  }
  expect(document.activeElement?.ariaLabel).toContain('February 14, 2031');
});

test('a click beside an option’s panel closes it and counts, in the list as on the page', async () => {
  const type = FieldType.SingleSelect;
  await openEditor(type);
  const panel = page.getByRole('dialog', { name: 'Done' });
  // Measured before the panel opens. The later click goes to this point on the page and not to the
  // checkbox itself, so it meets whatever lies there at that moment.
  const todo = page.getByRole('checkbox', { name: 'To do' }).element().getBoundingClientRect();
  await page.getByRole('button', { name: 'Edit: Done' }).click();
  await expect.element(panel).toBeVisible();
  await userEvent.click(document.body, { position: { x: todo.x + 10, y: todo.y + 10 } });
  await expect.element(panel).not.toBeInTheDocument();
  // The one click has done two things: it closed the panel and chose "To do", which takes the
  // place of "Done".
  await expect.poll(() => contentOf(type)?.selectOptions.map(({ name }) => name)).toEqual(['To do']);
  await page.getByRole('button', { name: 'Edit: Done' }).click();
  await expect.element(panel).toBeVisible();
  await userEvent.click(document.body, { position: { x: 1200, y: 700 } });
  await expect.element(editor(type)).not.toBeInTheDocument();
});

test('words that follow an option’s panel are searched for, whether it was renamed or deleted there', async () => {
  await openEditor(FieldType.SingleSelect);
  const search = page.getByRole('textbox', { name: 'Search for an option' });
  const openPanel = async (name: string) => {
    await page.getByRole('button', { name: `Edit: ${name}` }).click();
    await expect.element(page.getByRole('textbox', { name: 'Name' })).toHaveFocus();
  };
  await openPanel('Done');
  await userEvent.keyboard('{Escape}');
  // The panel was opened with the mouse, so the focus goes to the search field. After opening it
  // with keys it returns to the edit button, as the test of keys alone checks.
  await expect.element(search).toHaveFocus();
  // On the button that had opened the panel, the blank would open it again, and the rest would be a new name.
  await userEvent.keyboard('to do');
  await expect.element(search).toHaveValue('to do');
  await openPanel('To do');
  await page.getByRole('button', { name: 'Delete' }).click();
  const question = page.getByRole('dialog', { name: /^Delete “/ });
  await question.getByRole('button', { name: 'Delete' }).click();
  // The button that opened the panel has gone with its option, so the focus needs another place to
  // go.
  await expect.element(search).toHaveFocus();
});

test('Enter leads from task to task, and what is half written is a task when the editor closes', async () => {
  const type = FieldType.Checklist;
  answerOf(await send('CreateField', { viewId: grid.viewId, fieldType: type, fieldName: 'Steps' }));
  await expect.poll(() => fieldOf(type)).toBeDefined();
  const tasks = () => contentOf(type)?.options.map(({ name }) => name);
  await openEditor(type);
  await userEvent.keyboard(' Measure {Enter}  {Enter}Order{Enter}');
  // Names are stored without the blanks around them, and the line that held only blanks has become
  // no task.
  await expect.poll(tasks).toEqual(['Measure', 'Order']);
  await userEvent.click(page.getByRole('textbox', { name: 'What is to be done?' }).last());
  // Escape closes the editor while "Pay" hasn't been ended by Enter, and it must be stored all the
  // same.
  await userEvent.keyboard('{End} lamps{Enter}Pay{Escape}');
  await expect.poll(tasks).toEqual(['Measure', 'Order lamps', 'Pay']);
  hide();

  // On the row’s page the tasks stand in their place.
  const [row] = grid.state.rows;
  hide = showInTest(<RowDetailChecklistCell database={grid} row={row!} field={fieldOf(type)} />);
  await userEvent.click(page.getByRole('textbox').last());
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('textbox').last()).toHaveValue('');
  await expect.element(page.getByRole('textbox').last()).toHaveFocus();
  // Whoever types on doesn't wait for the next one.
  await userEvent.keyboard('Rest{Enter}Begin again{Enter}');
  // The last textbox may still be the one that waits for it.
  const newest = page.getByRole('listitem').last().getByRole('textbox');
  // The last, empty name is the task that the final Enter has made. It is stored at once and waits
  // for its words.
  await expect.poll(tasks).toEqual(['Measure', 'Order lamps', 'Pay', 'Rest', 'Begin again', '']);
  await expect.element(newest).toHaveFocus();
  // The writing ends at the button for another task.
  for (const end of ['{Enter}', '{Escape}']) {
    // Both keys, pressed in an empty task, remove it and lead to the button. Enter there makes
    // another empty one, which is what the next round begins with.
    await userEvent.keyboard(end);
    await expect.poll(tasks).toEqual(['Measure', 'Order lamps', 'Pay', 'Rest', 'Begin again']);
    await expect.element(page.getByRole('button', { name: 'Add a task' })).toHaveFocus();
    await userEvent.keyboard('{Enter}');
    await expect.element(newest).toHaveValue('');
    await expect.element(newest).toHaveFocus();
  }
  await page.getByRole('checkbox', { name: 'Pay' }).click();
  await page.getByRole('button', { name: 'Hide completed tasks' }).click();
  await expect.element(page.getByRole('checkbox', { name: 'Pay' })).not.toBeInTheDocument();
});

test('what is typed over the calendar is the day, and what can’t be read isn’t dropped in silence', async () => {
  const type = FieldType.DateTime;
  await openEditor(type);
  // A button that isn't pressed is a day of the calendar. Keys sent before the days are there
  // would test the loading instead.
  await expect.element(editor(type).getByRole('button', { pressed: false }).first()).toBeVisible();
  await userEvent.keyboard('{ArrowRight}2/14/2031{Enter}');
  await expect.poll(() => contentOf(type)?.date).toBe('Feb 14, 2031');
  // February has no 30th day, so the text can't be read as a date. Clicking away still closes the
  // editor, but a message repeats what was typed, and the stored day stays.
  await userEvent.fill(editor(type).getByRole('textbox', { name: 'Date', exact: true }), '2/30/2031');
  await userEvent.click(document.body, { position: { x: 1200, y: 700 } });
  await expect.element(editor(type)).not.toBeInTheDocument();
  await expect.element(page.getByRole('status')).toHaveTextContent('2/30/2031');
  expect(contentOf(type)?.date).toBe('Feb 14, 2031');

  // Enter works without another click, so closing the editor must have given the focus back to the
  // cell's button.
  await userEvent.keyboard('{Enter}');
  await expect.element(editor(type)).toBeVisible();
  await userEvent.keyboard('Feb 15, 2031 at 16h05{Enter}');
  await expect.poll(() => contentOf(type)).toMatchObject({ date: 'Feb 15, 2031', time: '04:05 PM' });
});

test('whoever fills in a row goes on from a word that is no date, which stays to be mended', async () => {
  const type = FieldType.DateTime;
  const { viewId } = grid;
  answerOf(await send('CreateField', { viewId, fieldType: FieldType.Number, fieldName: 'Price' }));
  hide = showInTest(<GridPage view={create(ViewPBSchema, { id: viewId, name: 'Table' })} />);
  const name = page.getByRole('gridcell').first();
  await expect.element(name).toBeVisible();
  // The third cell of the row, looked up at each call in case rendering has replaced it.
  const date = () => name.element().parentElement!.children[2] as HTMLElement;
  await userEvent.click(name);
  // Four cells are filled in without a pause. "maybe" can't be read as a date, yet Tab must go on
  // to the price, or the "12" would land in the wrong place.
  await userEvent.keyboard('Saw{Tab}Done{Tab}maybe{Tab}12{Tab}');
  await expect.poll(() => contentOf(FieldType.Number)).toBe('12');
  await expect.element(date()).toHaveTextContent(/maybe.*isn't a date/);
  // The word is only kept as a refused draft; the cell itself has no date.
  expect(contentOf(type)).toBeUndefined();

  await userEvent.click(date());
  const field = editor(type).getByRole('textbox', { name: 'Date', exact: true });
  await expect.element(field).toHaveValue('maybe');
  await expect.element(field).toHaveFocus();
  await userEvent.keyboard('{Escape}');
  await expect.element(editor(type)).not.toBeInTheDocument();
  await expect.element(date()).toHaveTextContent('maybe');
  // Typing on the cell replaces the refused word and doesn't add to it. Once the date is stored,
  // the old word must disappear from the cell.
  await userEvent.keyboard('in 3 days{Tab}13{Enter}');
  await expect.poll(() => contentOf(FieldType.Number)).toBe('13');
  const inThreeDays = addDays(new Date(), 3);
  await expect
    .poll(() => dateOfSeconds(contentOf(type)?.timestamp ?? 0n).toDateString())
    .toBe(inThreeDays.toDateString());
  await expect.element(date()).not.toHaveTextContent('maybe');

  // Nobody is held at the end of a range, either.
  await send('UpdateDateCell', { cellId: idsOf(type), isRange: true });
  await userEvent.click(date());
  // The end of the range can't be read either. That "14" reaches the price shows that Tab has left
  // the date editor.
  await userEvent.fill(editor(type).getByRole('textbox', { name: 'End date' }), 'never');
  await userEvent.keyboard('{Tab}14{Enter}');
  await expect.poll(() => contentOf(FieldType.Number)).toBe('14');
});

test('the end of a range is typed in words, too', async () => {
  const type = FieldType.DateTime;
  // Months count from zero, so 1 is February. Noon keeps the day well away from midnight.
  const at = (day: number) => secondsOf(new Date(2031, 1, day, 12));
  await send('UpdateDateCell', { cellId: idsOf(type), date: at(3), endDate: at(5), isRange: true });
  await openEditor(type);
  const end = editor(type).getByRole('textbox', { name: 'End date' });
  await userEvent.fill(end, 'the day after never');
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('alert')).toBeVisible();
  // The alert has left the editor open, so the same field is filled again. 9000 days are more than
  // 24 years, which puts the end beyond February 5, 2031.
  await userEvent.fill(end, 'in 9000 days');
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => contentOf(type)?.endTimestamp).toBeGreaterThan(at(5));
});

test('whoever clicks where an end goes, or writes there, wants one; the Tab key alone doesn’t', async () => {
  const type = FieldType.DateTime;
  const date = secondsOf(new Date(2031, 1, 3, 12));
  await send('UpdateDateCell', { cellId: idsOf(type), date });
  await openEditor(type);
  const end = editor(type).getByRole('textbox', { name: 'End date' });
  const isRange = () => contentOf(type)?.isRange;
  await end.click();
  await expect.poll(isRange).toBe(true);
  // The click on the empty field has made a range, so it is switched off again before the focus
  // alone is tried.
  await editor(type).getByRole('switch', { name: 'End date' }).click();
  await expect.poll(isRange).toBe(false);
  // As the Tab key does.
  (end.element() as HTMLElement).focus();
  await expect.element(end).toHaveValue('');
  // The focus has come without a click, so there is no range yet. Only the words typed next make
  // one.
  expect(isRange()).toBe(false);
  await userEvent.keyboard('in 9000 days{Enter}');
  await expect.poll(isRange).toBe(true);
  await expect.poll(() => contentOf(type)?.endTimestamp).toBeGreaterThan(date);
});

test('a click beside a box only selects its cell', async () => {
  const type = FieldType.Checkbox;
  answerOf(await send('CreateField', { viewId: grid.viewId, fieldType: type, fieldName: 'Done' }));
  await expect.poll(() => fieldOf(type)).toBeDefined();
  hide = showInTest(<GridPage view={create(ViewPBSchema, { id: grid.viewId, name: 'Table' })} />);
  // Row 0 is the header, and the new field is the last column.
  const cell = page.getByRole('row').nth(1).getByRole('gridcell').last();
  await expect.element(cell).toBeVisible();
  // First beside it, then at its edge.
  await cell.click({ position: { x: 120, y: 26 } });
  await expect.poll(() => cell.element().contains(document.activeElement)).toBe(true);
  // The blank ticks the box. If the click beside it had ticked it already, this would end at "No"
  // instead of "Yes".
  await userEvent.keyboard(' ');
  await expect.poll(() => contentOf(type)).toBe('Yes');
  await cell.click({ position: { x: 40, y: 26 } });
  await expect.poll(() => contentOf(type)).toBe('No');
});

test('a date gets its time by typing, and its reminder from the list beside it', async () => {
  const type = FieldType.DateTime;
  // In UTC these seconds fall on January 24, 2065, so the calendar opens on that month and the
  // days chosen below lie in it or the next.
  await send('UpdateDateCell', { cellId: idsOf(type), date: 3_000_000_000n, includeTime: true });
  await openEditor(type);
  const time = editor(type).getByRole('textbox', { name: 'hour' });
  await userEvent.fill(time, 'noon');
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('alert')).toBeVisible();
  await userEvent.fill(time, '5.30 pm');
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => contentOf(type)?.time).toBe('05:30 PM');
  // Who empties the day and goes on has changed nothing, and sees so.
  const day = editor(type).getByRole('textbox', { name: 'Date', exact: true });
  // Remembers the day as the field shows it, to compare with after it was emptied and left.
  const shown = (day.element() as HTMLInputElement).value;
  await userEvent.fill(day, '');
  await userEvent.click(time);
  await expect.element(day).toHaveValue(shown);
  await page.getByRole('button', { name: /^Reminder/ }).click();
  await page.getByRole('radio', { name: '1 hour before' }).click();
  await expect.element(page.getByRole('button', { name: 'Reminder 1 hour before' })).toBeVisible();
  await expect.poll(() => contentOf(type)?.reminderId).not.toBe('');
  await editor(type).getByRole('switch', { name: 'End date' }).click();
  await expect.poll(() => contentOf(type)?.isRange).toBe(true);
  const end = editor(type).getByRole('textbox', { name: 'End date' });
  await userEvent.fill(end, 'Jan 1, 2020');
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByText('The end comes before the start.')).toBeVisible();
  // The refused end stays in the field for correction and isn't replaced by the stored one.
  await expect.element(end).toHaveValue('Jan 1, 2020');
  await userEvent.fill(end, 'soon');
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('alert')).toBeVisible();
  await editor(type)
    .getByRole('button', { name: /January 28/ })
    .click();
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  await expect.element(end).toHaveValue('Jan 28, 2065');
  // Another start takes an end along that would come before it, or that nobody has chosen yet.
  await userEvent.fill(day, 'Feb 3, 2065');
  await userEvent.keyboard('{Enter}');
  // The range went from January 24 to 28. With its start on February 3 the old end would come
  // first, so the end moves along and keeps the four days, to February 7.
  await expect.poll(() => contentOf(type)).toMatchObject({ date: 'Feb 3, 2065', endDate: 'Feb 7, 2065' });
  const ends = editor(type).getByRole('switch', { name: 'End date' });
  await ends.click();
  await expect.poll(() => contentOf(type)?.isRange).toBe(false);
  // Switching the end off and on leaves one that nobody has picked, so the next start takes it
  // along until February 20 is clicked.
  await ends.click();
  await userEvent.fill(day, 'Feb 1, 2065');
  await userEvent.keyboard('{Enter}');
  await editor(type)
    .getByRole('button', { name: /February 20,/ })
    .click();
  await expect.poll(() => contentOf(type)).toMatchObject({ date: 'Feb 1, 2065', endDate: 'Feb 20, 2065' });
  await page.getByRole('button', { name: 'Clear date' }).click();
  // A cleared date reads as timestamp zero, not as a missing cell.
  await expect.poll(() => contentOf(type)?.timestamp).toBe(0n);
});
