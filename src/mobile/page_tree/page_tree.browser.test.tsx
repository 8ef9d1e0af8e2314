/*
 * Draws the page tree in a real browser and checks what only layout can show: where a dropped page
 * lands, and whether the end of a long name stays in sight. Pages are made in a workspace in
 * memory and loaded into the cache before the tree is shown.
 */
import { afterEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { atRest, centreOf, pointerInTest } from '~/ui_kit/stack/pointer_in_test.ts';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { WorkspaceInMemory } from '~/workspace/testing/workspace_in_memory.ts';
import { expandedViewsKey } from '~/workspace/tree/expanded_views.ts';
import { useChildIds } from '~/workspace/views/use_view.ts';
import { viewCacheKey } from '~/workspace/views/view_cache.ts';
import { PageTree } from './page_tree.tsx';

let hide = () => {};
afterEach(() => hide());

/**
 * Reads the root ids through a hook, so the tree follows the cache after each drop.
 */
const Tree = ({ workspaceId }: { workspaceId: string }) => (
  <PageTree rootIds={useChildIds(workspaceId) ?? []} label="Pages" indent={16} isDraggable actions={[]} />
);

test('the line below an empty page takes what goes into that page, and its lower edge what goes behind', async () => {
  const { id } = await WorkspaceInMemory.start();
  for (const name of ['Folder', 'Plan', 'List']) await send('CreateView', { parentViewId: id, name });
  const cache = services.get(viewCacheKey);
  await cache.loadWorkspace(id);
  const folder = cache.childIds(id)!.find((child) => cache.view(child)?.name === 'Folder')!;
  // The line for an empty page is drawn only while that page is expanded.
  await services.get(expandedViewsKey).setExpanded(folder, true);
  hide = showInTest(<Tree workspaceId={id} />);
  const hint = page.getByText('No pages inside');
  // Lifts the named row and lets it go `offset` pixels below the centre of the hint. The hint is
  // measured anew for each drop, since the rows may have moved.
  const drop = async (name: string, offset: number) => {
    await expect.element(hint).toBeVisible();
    const { x, y } = centreOf(hint.element());
    const mouse = pointerInTest('mouse');
    await mouse.down(centreOf(page.getByRole('treeitem', { name }).element()));
    await mouse.moveTo({ x, y: y + offset });
    await mouse.up();
    await atRest(document.body);
  };
  // Gives each row as its level and name, so that one comparison covers both order and nesting.
  const outline = () =>
    page
      .getByRole('treeitem')
      .elements()
      .map((item) => `${item.getAttribute('aria-level')} ${item.getAttribute('aria-label')}`);
  // 20 pixels below the centre is the lower edge: List goes behind Folder on the same level, and
  // so before Plan. Folder stays empty, which keeps the hint there for the second drop.
  await drop('List', 20);
  await expect.poll(outline).toEqual(['1 Getting started', '1 Folder', '1 List', '1 Plan']);
  // The centre means into the page: Plan becomes a child of Folder, on level 2, and the hint goes
  // away.
  await drop('Plan', 0);
  await expect.poll(outline).toEqual(['1 Getting started', '1 Folder', '2 Plan', '1 List']);
});

test('a copy differs from its original also when its name is cut off', async () => {
  const { id } = await WorkspaceInMemory.start();
  const copies = [
    ['Packing list for the night train to Lisbon', '(copy)'],
    ['قائمة الأمتعة لرحلة القطار الليلي إلى لشبونة', '(نسخة)'],
  ] as const;
  for (const words of copies) await send('CreateView', { parentViewId: id, name: words.join(' ') });
  await services.get(viewCacheKey).loadWorkspace(id);
  hide = showInTest(<Tree workspaceId={id} />);
  for (const [name, sign] of copies) {
    const row = page.getByRole('treeitem', { name });
    await expect.element(row).toBeVisible();
    const texts = document.createTreeWalker(row.element(), NodeFilter.SHOW_TEXT);
    // The name may be spread over several text nodes, so this walks on to the one that holds the
    // sign.
    while (!texts.nextNode()?.textContent?.includes(sign));
    const { textContent } = texts.currentNode;
    const place = document.createRange();
    place.setStart(texts.currentNode, textContent!.indexOf(sign));
    place.setEnd(texts.currentNode, textContent!.length);
    // The range covers only the sign. Its rectangle is where the text is laid out, even if an
    // ancestor clips it, so a sign that is cut off would reach past the button.
    const { left, right } = place.getBoundingClientRect();
    const button = (name: string) => row.getByRole('button', { name }).element().getBoundingClientRect();
    // The same limits hold for the Arabic name, because the row itself still runs from left to
    // right.
    expect(left).toBeGreaterThanOrEqual(button('Show the pages inside').right);
    expect(right).toBeLessThanOrEqual(button('More actions').left);
  }
});
