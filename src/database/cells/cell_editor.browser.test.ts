import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { FieldType } from '~proto/field_pb.ts';
import { openCellEditor, type WideCellEditor } from './cell_editor.ts';
import type { CellProps } from './cell_kind.ts';

test('whoever clicks elsewhere before the editor is there leaves the words to the cell, and finds no editor open', async () => {
  await page.viewport(1280, 800);
  const elsewhere = document.body.appendChild(document.createElement('input'));
  let load = (_editor: WideCellEditor) => {};
  const editor = {
    openSheet: async () => {},
    loadWide: () => new Promise<WideCellEditor>((resolve) => (load = resolve)),
  };
  const cell = { field: { field: { name: 'Date', fieldType: FieldType.DateTime } } } as CellProps;
  const put: string[] = [];
  const closed = openCellEditor(editor, cell, document.body, { typed: '5', put: (words) => put.push(words) });
  await userEvent.keyboard('/4{Tab}tea');
  await userEvent.click(elsewhere);
  await userEvent.keyboard('x');
  load({ Editor: () => null, width: 100, maxHeight: 100 });
  await closed;
  expect([put, elsewhere.value]).toEqual([['5/4\ttea'], 'x']);
  elsewhere.remove();
});
