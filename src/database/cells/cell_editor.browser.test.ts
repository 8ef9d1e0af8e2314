import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { FieldType } from '~proto/field_pb.ts';
import { openCellEditor, type WideCellEditor } from './cell_editor.ts';
import type { CellProps, KeyedEditing } from './cell_kind.ts';

/** An editor that is still on its way. There is no stack here: opening it would throw. */
function callEditor(options: KeyedEditing) {
  let load = (_editor: WideCellEditor) => {};
  const loadWide = () => new Promise<WideCellEditor>((resolve) => (load = resolve));
  const cell = { field: { field: { name: 'Date', fieldType: FieldType.DateTime } } } as CellProps;
  const closed = openCellEditor({ openSheet: async () => {}, loadWide }, cell, document.body, options);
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
  await closed;
  expect([put, elsewhere.value]).toEqual([['5/4\ttea'], 'x']);
  elsewhere.remove();
});

test('Escape calls off an editor that isn’t there yet', async () => {
  await page.viewport(1280, 800);
  const cell = document.body.appendChild(document.createElement('input'));
  cell.focus();
  const { closed, arrive } = callEditor({});
  await userEvent.keyboard('{Escape}');
  await closed;
  arrive();
  await userEvent.keyboard('blue');
  expect(cell.value).toBe('blue');
  cell.remove();
});
