/*
 * Checks in a browser that a block which can't be drawn gives way to a notice, while its
 * neighbours and the blocks nested in it still show. The first test goes from stored data through
 * `documentFromData`, the others hand node JSON to `show` directly. Each ends up in the one editor
 * held by `editor`, which is closed after every test.
 */
import { afterEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { documentFromData } from '~/document/session/document_from_data.ts';
import { type StoredBlock, storedPage } from '~/document/session/testing/stored_page.ts';
import type { NodeJson } from '~/editor/core/node.ts';
import { showEditor } from '~/editor/services/testing/show_editor.tsx';
import { block, table } from '~/editor/services/testing/stored_blocks.ts';
import { customizeEditorStyle } from '../style/editor_style_customizer.ts';

let editor: ReturnType<typeof showEditor>;
afterEach(() => editor.close());

const editorStyle = customizeEditorStyle({ fontSize: 16, fontFamily: 'Poppins' });
const show = (blocks: readonly NodeJson[]) => {
  editor = showEditor(blocks, { editorStyle });
};
const notices = page.getByRole('button', { name: /can't show this block/ });

test('ten broken blocks among ten good ones keep their places, and hide none of the others', async () => {
  // The first is JSON cut short; the others parse but have the wrong shape.
  const broken = ['{"delta":[{"ins', 'null', '[]', '7', '{"delta":[{"insert":"a","attributes":[]}]}'];
  const blocks: Record<string, StoredBlock> = {};
  for (let n = 0; n < 10; n++) {
    blocks[`good ${n}`] = { data: JSON.stringify({ delta: [{ insert: `good ${n}` }] }) };
    // As 2 and 5 share no factor, ten rounds pair each broken text with both types: `null` goes to
    // a divider at n = 1 and to a heading at n = 6.
    blocks[`broken ${n}`] = { ty: ['heading', 'divider'][n % 2]!, data: broken[n % 5]! };
  }
  const stored = storedPage({ page: { children: Object.keys(blocks) }, ...blocks });
  show(documentFromData(stored).root.toJson().children!);
  await expect.element(notices.first()).toBeVisible();
  // The matches come in document order, so good texts must alternate with the empty text of a
  // broken block's menu button.
  const shown = [...document.querySelectorAll('article [dir], article button[aria-haspopup]')];
  expect(shown.map(({ textContent }) => textContent)).toEqual(
    Array.from({ length: 10 }, (_, n) => [`good ${n}`, '']).flat(),
  );
  expect(notices.elements()).toHaveLength(10);
});

// The number is how many notices are expected. The picture is drawn as itself and brings none, yet
// its child must show.
test.each<[string, NodeJson, number]>([
  ['a heading', { type: 'heading', data: {}, children: [block('quote', 'inner')] }, 1],
  ['a page in a page', { type: 'page', children: [block('quote', 'inner')] }, 1],
  ['a picture', { type: 'image', data: { url: 'x' }, children: [block('quote', 'inner')] }, 0],
  ['a table that lacks its size', { ...table(['inner']), data: {} }, 1],
  ['a table that can’t be read', { ...table(['inner']), type: 'unreadable' }, 1],
])('what stands in %s shows below', async (_, stored, count) => {
  show([stored]);
  await expect.element(page.getByText('inner')).toBeVisible();
  expect(notices.elements()).toHaveLength(count);
});

test('blocks that lie deeper than people can put them are all there, with room for their words', async () => {
  let chain = block('quote', 'innermost');
  // Built from the inside out: level 699 ends up outermost, with 700 list items around the quote.
  for (let level = 0; level < 700; level++) chain = block('bulleted_list', `level ${level}`, chain);
  show([chain, block('paragraph', 'after')]);
  await expect.element(page.getByText('after')).toBeInTheDocument();
  const innermost = page.getByText('innermost');
  await expect.element(innermost).toBeInTheDocument();
  // An indent that kept growing with every level would leave no width here.
  expect(innermost.element().getBoundingClientRect().width).toBeGreaterThan(100);
});
