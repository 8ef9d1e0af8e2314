/*
 * Checks what a table or a mentioned page becomes when it is copied and pasted. The database runs
 * in memory, and each paste goes into a fresh editor, so one copy can be tried before and after
 * its page is deleted. While the page exists or lies in the trash, the paste refers to it; once it
 * is gone for good, the paste falls back on what the copy wrote down.
 */
import { expect, test } from 'vitest';
import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { answerOf, DatabaseInMemory } from '~/database/testing/database_in_memory.ts';
import { Node } from '~/editor/core/node.ts';
import { caretAt, position } from '~/editor/core/selection.ts';
import { plainTextOf } from '~/editor/formats/plain_text.ts';
import { readForms } from '~/editor/formats/written_forms.ts';
import { contentOf } from '~/editor/services/clipboard/complete_copy.ts';
import { copiedContent } from '~/editor/services/clipboard/copy_selection.ts';
import { pasteContent } from '~/editor/services/clipboard/paste_content.ts';
import { editorWith } from '~/editor/services/testing/check_edit.ts';
import { block } from '~/editor/services/testing/stored_blocks.ts';
import { viewCacheKey } from '~/workspace/views/view_cache.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';

test('a copied table is the table itself, until that is gone for good: then its rows are there all the same', async () => {
  const { grid } = await DatabaseInMemory.start();
  const { viewId } = grid;
  const [name] = grid.state.fields.map(({ field }) => field.id);
  const [{ rowId }] = [grid.state.rows[0]!];
  // The angle brackets show whether the text of a cell is escaped in HTML: it must come back as
  // letters, not as bold text.
  await send('UpdateCell', { viewId, rowId, fieldId: name!, cellChangeset: '<b>Tea' });
  const table = { type: 'grid', data: { view_id: viewId } };
  const state = editorWith([block('paragraph', 'a'), table, block('paragraph', 'b')], {
    start: position([0], 0),
    end: position([2], 1),
  });
  const { copied } = copiedContent(state)!;
  // Has to come before contentOf, which builds the text at once and can't wait for rows. What is
  // read here is kept for each node and picked up there.
  await readForms(copied.blocks, state.blockTypes);
  const content = contentOf(copied, state.blockTypes);
  // The table gives a line of field names and three rows. Only the first cell is filled, so the
  // other two rows are nothing but tabs.
  expect(content.text).toBe('a\nName\tStatus\tDate\n<b>Tea\t\t\n\t\t\n\t\t\nb');

  const paste = async (html = content.html!) => {
    const target = editorWith([block('paragraph', '')], caretAt([0]));
    await pasteContent(target, { ...content, html });
    return target.document.root.children;
  };
  expect((await paste())[1]!.toJson()).toEqual(table);
  await send('DeleteView', { items: [viewId] });
  // The table is in the trash, and the core restores it.
  expect((await paste())[1]!.toJson()).toEqual(table);
  answerOf(await send('PermanentlyDeleteAllTrashItem'));
  // Many programs keep no attribute that they don't know.
  for (const html of [undefined, content.html!.replace(/ data-[\w-]+="[^"]*"/g, '')]) {
    // For undefined the default of the parameter steps in, which is the HTML as it was copied. The
    // second round has lost its data attributes.
    const simple = (await paste(html))[1]!;
    expect(simple.type).toBe('table');
    // Three fields, and four rows with the line of names.
    expect(simple.attributes).toMatchObject({ colsLen: 3, rowsLen: 4 });
    expect(simple.childAt(1)?.childAt(0)?.delta?.toPlainText()).toBe('<b>Tea');
  }
});

test('a page that a text names is a link to it, until it is gone for good: then its name is there all the same', async () => {
  const { grid } = await DatabaseInMemory.start();
  const { viewId } = grid;
  answerOf(await send('UpdateView', { viewId, name: 'Lesson plan' }));
  // The copy below is not awaited, so the name of the page has to be at hand by then.
  await services.get(viewCacheKey).load(viewId);
  const mention = { insert: '$', attributes: { bold: true, mention: { type: 'page', page_id: viewId } } };
  const text = { type: 'paragraph', data: { delta: [{ insert: 'see ' }, mention] } };
  // "see " has four letters and the mention counts as one, so the selection ends at 5.
  const content = copiedContent(editorWith([text], { start: position([0], 0), end: position([0], 5) }))!;
  const paste = async () => {
    const target = editorWith([block('paragraph', '')], caretAt([0]));
    await pasteContent(target, content);
    return target.document.toJson().document.children;
  };
  expect(await paste()).toEqual([text]);
  await send('DeleteView', { items: [viewId] });
  expect(await paste()).toEqual([text]);
  answerOf(await send('PermanentlyDeleteAllTrashItem'));
  // The mention is dropped, but the other attributes of its letter stay.
  const words = { insert: 'Lesson plan', attributes: { bold: true } };
  expect(await paste()).toEqual([{ ...text, data: { delta: [{ insert: 'see ' }, words] } }]);
});

test('a copy waits for no table', async () => {
  const { grid, core } = await DatabaseInMemory.start();
  const node = new Node({ type: 'grid', attributes: { view_id: grid.viewId } });
  const types = editorWith([]).blockTypes;
  const end = new AbortController();
  const told = readForms([node], types, end.signal);
  end.abort();
  // Reading was stopped before its end, yet the promise is fulfilled, with a message instead of an
  // error.
  expect([...(await told)]).toEqual(['Some rows are missing: there was no time to read them all.']);
  core.refuse('GetCell', ErrorCode.RocksdbIOError);
  expect([...(await readForms([node], types))]).toHaveLength(1);
  core.allow('GetCell');
  // The same node is read again after a failure, and now nothing is reported missing.
  expect([...(await readForms([node], types))]).toEqual([]);
  expect(plainTextOf([node], types)).toBe('Name\tStatus\tDate\n\t\t\n\t\t\n\t\t');
});
