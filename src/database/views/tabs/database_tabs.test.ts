/*
 * Checks `DatabaseTabs` against a workspace in memory: which views become tabs, in what order, and
 * what is selected when tabs come and go. Each test starts with a new workspace and one table.
 * Views are created and deleted by real commands, and the helpers wait until things have settled
 * before the tabs are looked at.
 */
import { beforeEach, expect, test } from 'vitest';
import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { settled, WorkspaceInMemory } from '~/workspace/testing/workspace_in_memory.ts';
import { viewCacheKey } from '~/workspace/views/view_cache.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { answerOf } from '../../testing/database_in_memory.ts';
import { createLinkedView } from '../view_list/create_linked_view.ts';
import { DatabaseTabs } from './database_tabs.ts';

let tableId: string;
beforeEach(async () => {
  const workspace = await WorkspaceInMemory.start();
  await services.get(viewCacheKey).loadWorkspace(workspace.id);
  const table = { parentViewId: workspace.id, name: 'All', layout: ViewLayoutPB.Grid };
  tableId = answerOf(await send('CreateView', table)).id;
});

/**
 * Without a parent the view is put directly below the table.
 */
async function addView(name: string, parentId = tableId): Promise<string> {
  const created = answerOf(await createLinkedView(parentId, { name, layout: ViewLayoutPB.Grid }));
  await settled();
  return created.id;
}

async function throwAway(viewId: string): Promise<void> {
  await send('DeleteView', { items: [viewId] });
  await settled();
}

test('the tabs are the table and all tables below it, each once, whatever reports them first', async () => {
  const first = await addView('First');
  const tabs = new DatabaseTabs(tableId);
  tabs.follow();
  const below = await addView('Below the first', first);
  await send('CreateView', { parentViewId: tableId, name: 'A document' });
  const second = await addView('Second');
  // Each view is followed at once by those below it, so the one below First comes before Second
  // although it lies deeper. The document shows no table and is left out.
  expect(tabs.state.viewIds).toEqual([tableId, first, below, second]);
  expect(tabs.state.selectedId).toBe(tableId);
});

test('a lost tab leaves the selection alone, the selected one leaves it to the tab before it', async () => {
  // Awaited one by one, so the tabs stand in the order A, B, C.
  const [a, b, c] = [await addView('A'), await addView('B'), await addView('C')];
  const tabs = new DatabaseTabs(tableId, { tabId: c, rowId: 'row' });
  tabs.follow();
  await throwAway(a);
  expect(tabs.state).toEqual({ viewIds: [tableId, b, c], selectedId: c, rowId: 'row' });
  await throwAway(c);
  // Before the loss the tabs were the table, B and C. Of those before C, the last that still
  // exists is B.
  expect(tabs.state.selectedId).toBe(b);
  // An unknown id changes nothing yet: it is only remembered, in case the page tree gets it later.
  tabs.select('nothing');
  expect(tabs.state.selectedId).toBe(b);
  await send('RestoreTrashItem', { id: c });
  await settled();
  // C takes its old place again but not the selection, which had passed to B for good.
  expect(tabs.state).toMatchObject({ viewIds: [tableId, b, c], selectedId: b });
  tabs.select(c);
  // The row belonged to the tab shown first, so an explicit selection drops it, even on the same
  // tab.
  expect(tabs.state).toMatchObject({ selectedId: c, rowId: undefined });
});

test('an address may name a tab that has gone', async () => {
  const gone = await addView('Gone');
  await throwAway(gone);
  // No earlier tabs are known here that could give a neighbour, so the first one, the table
  // itself, is taken.
  expect(new DatabaseTabs(tableId, { tabId: gone }).state.selectedId).toBe(tableId);
});
