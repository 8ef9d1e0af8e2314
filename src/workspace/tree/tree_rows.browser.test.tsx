/*
 * Counts what React draws again when pages are renamed, added, unfolded and deleted. Each draw
 * leaves a name in the shared `drawn`, which `takeDrawn` empties, so every expectation covers only
 * what came since the one before. The tree relies on `useTreeRows` handing out the same list and
 * the same row objects until they change.
 */
import { memo } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test } from 'vitest';
import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { settled, WorkspaceInMemory } from '../testing/workspace_in_memory.ts';
import { useChildIds, useView } from '../views/use_view.ts';
import { viewCacheKey } from '../views/view_cache.ts';
import { expandedViewsKey } from './expanded_views.ts';
import { type TreeRow, useTreeRows } from './tree_rows.ts';

const drawn: string[] = [];
const takeDrawn = () => drawn.splice(0).sort();

/**
 * `memo` compares `row` by identity; without it each draw of the tree would draw all rows.
 */
const Row = memo(function Row({ row }: { row: TreeRow }) {
  const view = useView(row.viewId);
  drawn.push(view?.name ?? 'nothing');
  return <li>{'- '.repeat(row.level) + view?.name}</li>;
});

function Tree({ workspaceId }: { workspaceId: string }) {
  const rows = useTreeRows(useChildIds(workspaceId) ?? []);
  drawn.push('tree');
  return rows.map((row) => <Row key={row.key} row={row} />);
}

test('a new name draws only its row again, a fold only the rows that it concerns', async () => {
  const workspace = await WorkspaceInMemory.start();
  const create = async (name: string, parentViewId = workspace.id) => {
    const view = await send('CreateView', { parentViewId, name });
    return view.kind === 'success' ? view.value.id : '';
  };
  const plans = await create('Plans');
  const garden = await create('Garden', plans);
  await create('Diary');
  await services.get(viewCacheKey).loadWorkspace(workspace.id);

  const element = document.createElement('ul');
  const root = createRoot(element);
  root.render(<Tree workspaceId={workspace.id} />);
  const lines = () => [...element.children].map(({ textContent }) => textContent);
  await expect.poll(lines).toEqual(['Getting started', 'Plans', 'Diary']);
  takeDrawn();

  await send('UpdateView', { viewId: plans, name: 'Great plans' });
  await expect.poll(lines).toContain('Great plans');
  expect(takeDrawn()).toEqual(['Great plans']);

  // Garden lies inside the folded Plans, so neither it nor its new child is listed. As nothing is
  // to change, there is nothing to poll for, and `settled` gives a wrong draw time to happen.
  await create('Herbs', garden);
  await settled();
  expect(takeDrawn()).toEqual([]);

  // Diary now follows Garden, whose level 1 is greater than its own 0, so its `hasPlaceBefore`
  // turns true and it gets a new row object.
  void services.get(expandedViewsKey).setExpanded(plans, true);
  await expect.poll(lines).toEqual(['Getting started', 'Great plans', '- Garden', 'Diary']);
  // Pages can now be dropped before the next one, too.
  expect(takeDrawn()).toEqual(['Diary', 'Garden', 'Great plans', 'tree']);

  await send('DeleteView', { items: [plans] });
  await settled();
  await expect.poll(lines).toEqual(['Getting started', 'Diary']);
  // Diary may be drawn, as its `hasPlaceBefore` turns false again, but the first row stays equal
  // and keeps its object.
  expect(takeDrawn()).not.toContain('Getting started');
  root.unmount();
});
