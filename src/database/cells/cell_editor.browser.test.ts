/*
 * Calls openCellEditor with an editor whose loading each test ends by hand, so that a click,
 * Escape, going back or a second call falls into the wait. The called keyboard holds what is typed
 * meanwhile, and two tests collect in `put` what is handed back to the cell.
 */
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { pop, pushForResult } from '~/ui_kit/stack/navigation.ts';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { FieldType } from '~proto/field_pb.ts';
import { isEditorForsaken, openCellEditor, type WideCellEditor } from './cell_editor.ts';
import type { CellProps, KeyedEditing } from './cell_kind.ts';

/** An editor that is still on its way. Without a stack, opening it would throw. */
function callEditor(options: KeyedEditing, place: Element = document.body) {
  // Replaced as soon as `loadWide` runs, which openCellEditor does before its first await, so
  // `arrive` works right after the call.
  let load = (_editor: WideCellEditor) => {};
  const loadWide = () => new Promise<WideCellEditor>((resolve) => (load = resolve));
  const cell = { field: { field: { name: 'Date', fieldType: FieldType.DateTime } } } as CellProps;
  const closed = openCellEditor({ openSheet: async () => {}, loadWide }, cell, place, options);
  return { closed, arrive: () => load({ Editor: () => null, width: 100, maxHeight: 100 }) };
}

test('whoever clicks elsewhere before the editor is there leaves the words to the cell, and finds no editor open', async () => {
  await page.viewport(1280, 800);
  const elsewhere = document.body.appendChild(document.createElement('input'));
  const put: string[] = [];
  const { closed, arrive } = callEditor({ typed: '5', put: (words) => put.push(words) });
  await userEvent.keyboard('/4{Tab}tea');
  await userEvent.click(elsewhere);
  await userEvent.keyboard('x');
  arrive();
  // No stack is shown here, so an editor that opened after all would make this reject.
  await closed;
  // The typed 5 comes first, then /4, the Tab kept as a character, and tea. The x came after the
  // click and belongs to the other field.
  expect([put, elsewhere.value]).toEqual([['5/4\ttea'], 'x']);
  elsewhere.remove();
});

test('Escape calls off an editor that isn’t there yet', async () => {
  await page.viewport(1280, 800);
  const cell = document.body.appendChild(document.createElement('input'));
  cell.focus();
  const { closed, arrive } = callEditor({});
  await userEvent.keyboard('{Escape}');
  // Settles though the editor is still loading: Escape wins the race against it, and the arrival
  // that follows changes nothing.
  await closed;
  arrive();
  await userEvent.keyboard('blue');
  expect(cell.value).toBe('blue');
  cell.remove();
});

test('whoever goes back before the editor is there finds none over the page beneath', async () => {
  await page.viewport(1280, 800);
  const hide = showInTest('Home');
  await expect.element(page.getByText('Home')).toBeVisible();
  void pushForResult(() => 'Table');
  const table = page.getByText('Table');
  await expect.element(table).toBeVisible();
  const put: string[] = [];
  const { arrive } = callEditor({ typed: '5', put: (words) => put.push(words) }, table.element());
  await pop();
  arrive();
  // The cell is out of reach by now, so the call is ended and its words, here only the 5, are put
  // directly.
  await expect.poll(() => put).toEqual(['5']);
  expect(page.getByRole('dialog').query()).toBeNull();
  hide();
});

test('whoever has clicked elsewhere and comes back calls the editor anew while it is still loading', async () => {
  await page.viewport(1280, 800);
  const hide = showInTest('Table');
  const table = page.getByText('Table');
  await expect.element(table).toBeVisible();
  expect(isEditorForsaken()).toBe(false);
  const first = callEditor({}, table.element());
  expect(isEditorForsaken()).toBe(false);
  // Takes the focus from the called keyboard while the first editor is still the one awaited,
  // which is what forsaken means.
  (document.activeElement as HTMLElement).blur();
  await expect.poll(isEditorForsaken).toBe(true);
  const second = callEditor({}, table.element());
  // The second call has taken over `coming`, so the first ends here without opening anything or
  // clearing that mark.
  first.arrive();
  await first.closed;
  second.arrive();
  await expect.element(page.getByRole('dialog', { name: 'Date' })).toBeInTheDocument();
  expect(isEditorForsaken()).toBe(false);
  hide();
});
