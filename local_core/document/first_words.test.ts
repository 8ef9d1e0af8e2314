/*
 * Tests the first words that stand in for a missing page name. Most tests take the name away from
 * a page, apply steps to its document and read `firstWords` from the view.
 */
import { expect, test } from 'vitest';
import { TestCore } from '../testing/test_core.ts';
import { insert, remove, TestDocument, update } from './testing/test_document.ts';

const paragraph = (...delta: unknown[]) => ({ data: JSON.stringify({ delta }) });
const mention = { insert: '$', attributes: { mention: { type: 'page', page_id: 'other' } } };

async function unnamedPage() {
  const document = await TestDocument.open();
  const { core, id: viewId } = document;
  await core.send('UpdateView', { viewId, name: '' });
  const { pageId } = await document.read();
  const firstWords = async () => (await document.core.send('GetView', { value: viewId })).firstWords;
  return { document, viewId, pageId, firstWords };
}

// The limit is 80 UTF-16 units. Sixteen times `word` with 15 spaces between makes 79. Of the long
// word, `a` and 39 emoji of two units each make 79, since a 40th would end at 81 and be split.
test.each([
  [
    'the first line that says something',
    [paragraph(), paragraph({ insert: ' \n  Milk and\tbread \nEggs' })],
    'Milk and bread',
  ],
  ['without mentions and formulas', [paragraph(mention), paragraph({ insert: 'With ' }, mention)], 'With'],
  [
    'whatever its look',
    [paragraph({ insert: 'To', attributes: { bold: true } }, { insert: ' do' })],
    'To do',
  ],
  [
    'past what has no text',
    [{ ty: 'image', data: '{"url":"a"}' }, { data: '{broken "delta"' }, paragraph({ insert: 'Sea' })],
    'Sea',
  ],
  ['whole words of a long line', [paragraph({ insert: 'word '.repeat(1000) })], `${'word '.repeat(15)}word`],
  [
    'as much of a long word as fits, with whole letters',
    [paragraph({ insert: `a${'👋'.repeat(60)}` })],
    `a${'👋'.repeat(39)}`,
  ],
  ['nothing of a page without words', [paragraph()], ''],
])('keeps %s', async (_, blocks, words) => {
  const { document, pageId, firstWords } = await unnamedPage();
  // Each block names the one before it, so the page keeps the order of the array.
  await document.apply(...blocks.map((block, i) => insert(`b${i}`, pageId, i ? `b${i - 1}` : '', block)));
  expect(await firstWords()).toBe(words);
});

test('follows the text, also that of blocks in others, and is silent while there is a name', async () => {
  const { document, viewId, pageId, firstWords } = await unnamedPage();
  await document.apply(
    insert('a', pageId, '', paragraph({ insert: 'First' })),
    insert('b', pageId, 'a', paragraph()),
    insert('c', 'b', '', paragraph({ insert: 'Inside' })),
    insert('d', pageId, 'b', paragraph({ insert: 'Last' })),
  );
  document.core.takeNotifications();
  await document.apply(update('a', paragraph({ insert: 'Former' }).data));
  // New first words bring no notification of their own.
  expect(document.core.takeNotificationNames()).toEqual([`DidReceiveUpdate @${viewId}`]);
  expect(await firstWords()).toBe('Former');
  await document.apply(remove('a'));
  // `b` has no text itself, so its child `c` is asked before its sibling `d`.
  expect(await firstWords()).toBe('Inside');
  await document.core.send('UpdateView', { viewId, name: 'Plans' });
  expect(await firstWords()).toBe('');
  // A name of nothing but spaces counts as none. The words are there again without another step,
  // also after reopening.
  await document.core.send('UpdateView', { viewId, name: ' ' });
  document.core = await document.core.reopen();
  expect(await firstWords()).toBe('Inside');
});

test('a copy is named by the words of its original, and has them, too', async () => {
  const core = await TestCore.withGuest();
  const { views } = await core.send('ReadCurrentWorkspace');
  await core.send('UpdateView', { viewId: views[0]!.id, name: '' });
  await core.send('DuplicateView', { id: views[0]!.id });
  const { views: both } = await core.send('ReadCurrentWorkspace');
  // The original has no name, so the copy's is made from its first words.
  expect(both.map(({ name }) => name)).toEqual(['', 'Welcome (copy)']);
  // Only without a name does the copy show the words that it has itself.
  await core.send('UpdateView', { viewId: both[1]!.id, name: '' });
  const after = await core.send('ReadCurrentWorkspace');
  expect(after.views.map(({ firstWords }) => firstWords)).toEqual(['Welcome', 'Welcome']);
});
