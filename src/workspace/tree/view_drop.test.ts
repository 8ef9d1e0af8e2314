/*
 * Checks where a dragged page lands in the page tree and which rows offer a place to drop it. A
 * small table of pages stands in for the view cache, `listRows` turns it into rows, and a row is
 * then handed to `findDrop` with a zone. `findDropAtEnd` needs no row, only the ids of the topmost
 * pages.
 */
import { expect, test } from 'vitest';
import type { DropZone } from '~/ui_kit/drag/drop_zone.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import type { View } from '../views/view_cache.ts';
import { listRows } from './tree_rows.ts';
import { findDrop, findDropAtEnd } from './view_drop.ts';

/** Two documents, the first with a document and a grid inside; the grid has a board as a further view. */
const parents: Record<string, [parent: string, layout?: ViewLayoutPB]> = {
  plans: ['workspace'],
  garden: ['plans'],
  tasks: ['plans', ViewLayoutPB.Grid],
  board: ['tasks', ViewLayoutPB.Board],
  diary: ['workspace'],
};
/**
 * Answers as the cache does for the two methods that the code under test uses. An id missing from
 * the table, such as `workspace`, has no view, which ends the climb through the parents. Children
 * come in the order of the table's keys, so moving an entry there changes the expected places.
 */
const tree = {
  view: (id: string) => {
    const [parentViewId, layout = ViewLayoutPB.Document] = parents[id] ?? [];
    return parentViewId ? ({ id, parentViewId, layout } as View) : undefined;
  },
  childIds: (parentId: string) => Object.keys(parents).filter((id) => parents[id]?.[0] === parentId),
};
const open = (...ids: string[]) => listRows(tree.childIds('workspace'), tree, (id) => ids.includes(id));

test('rows stand below their parents while those are open; a further view of a database never opens', () => {
  // `board` is passed as open too, yet it adds no level below itself.
  const rows = open('plans', 'tasks', 'board').map(({ key, level }) => `${level} ${key}`);
  expect(rows).toEqual(['0 /plans', '1 /plans/garden', '1 /plans/tasks', '2 /plans/tasks/board', '0 /diary']);
  // `garden` is open but its parent `plans` is closed, so only the two topmost rows are left.
  expect(open('garden')).toHaveLength(2);
});

const first = undefined;
// For `garden` before `diary`, the siblings are `plans` and `diary`, so it lands behind `plans`.
// When `plans` itself is dragged there, it is taken out of the siblings first, `diary` moves to
// index 0 and nothing stands before it. `tasks` is open as well, but as a grid it takes nothing
// inside, so "after" means behind it. The last three are null because a page can't land on itself
// or below itself.
test.each<[dragged: string, zone: DropZone, target: string, expected: [string, string | undefined] | null]>([
  ['diary', 'before', 'plans', ['workspace', first]],
  ['garden', 'before', 'diary', ['workspace', 'plans']],
  ['plans', 'before', 'diary', ['workspace', first]],
  ['diary', 'inside', 'garden', ['garden', first]],
  ['garden', 'inside', 'plans', ['plans', 'tasks']],
  ['diary', 'after', 'garden', ['plans', 'garden']],
  ['diary', 'after', 'plans', ['plans', first]],
  ['diary', 'inside', 'tasks', null],
  ['diary', 'after', 'tasks', ['plans', 'tasks']],
  ['diary', 'after', 'board', null],
  ['plans', 'after', 'plans', null],
  ['plans', 'after', 'garden', null],
  ['plans', 'after', 'board', null],
])('%s %s %s lands in %j', (dragged, zone, target, expected) => {
  // With `plans` and `tasks` open each page of the table has a row, so the search finds one for
  // any target above.
  const row = open('plans', 'tasks').find(({ viewId }) => viewId === target)!;
  const drop = findDrop(dragged, row, zone, tree);
  expect(drop ? [drop.newParentId, drop.prevId] : null).toEqual(expected);
});

test('a page that is let go below the tree becomes the last one', () => {
  // `gone` has no view, so the search from the end passes over it and stops at `diary`. Dragging
  // `diary` gives undefined, as it is the last one already.
  const roots = [...tree.childIds('workspace'), 'gone'];
  const end = { newParentId: 'workspace', prevId: 'diary' };
  expect(findDropAtEnd('garden', roots, tree.view)).toEqual(end);
  expect(findDropAtEnd('plans', roots, tree.view)).toEqual(end);
  expect(findDropAtEnd('diary', roots, tree.view)).toBeUndefined();
});

test('there is a place before the first of each list, and behind what lies below an open page', () => {
  const before = open('plans', 'tasks').filter(({ hasPlaceBefore }) => hasPlaceBefore);
  // `tasks` is missing because a drop after the closed `garden` gives the same place as one before
  // `tasks`. `diary` is there because nothing can be dropped after `board`, the row above it.
  expect(before.map(({ viewId }) => viewId)).toEqual(['plans', 'garden', 'board', 'diary']);
});
