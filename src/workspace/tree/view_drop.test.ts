import { expect, test } from 'vitest';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import type { View } from '../views/view_cache.ts';
import { listRows } from './tree_rows.ts';
import { findDrop } from './view_drop.ts';

/** Two documents, the first with a document and a grid inside; the grid has a board as a further view. */
const parents: Record<string, [parent: string, layout?: ViewLayoutPB]> = {
  plans: ['workspace'],
  garden: ['plans'],
  tasks: ['plans', ViewLayoutPB.Grid],
  board: ['tasks', ViewLayoutPB.Board],
  diary: ['workspace'],
};
const tree = {
  view: (id: string) => {
    const [parentViewId, layout = ViewLayoutPB.Document] = parents[id] ?? [];
    return parentViewId ? ({ id, parentViewId, layout } as View) : undefined;
  },
  childIds: (parentId: string) => Object.keys(parents).filter((id) => parents[id]?.[0] === parentId),
};
const open = (...ids: string[]) => listRows(tree.childIds('workspace'), tree, (id) => ids.includes(id));

test('rows stand below their parents while those are open; a further view of a database never opens', () => {
  const rows = open('plans', 'tasks', 'board').map(({ key, level }) => `${level} ${key}`);
  expect(rows).toEqual(['0 /plans', '1 /plans/garden', '1 /plans/tasks', '2 /plans/tasks/board', '0 /diary']);
  expect(open('garden')).toHaveLength(2);
});

const first = undefined;
test.each<[dragged: string, target: string, offset: number, expected: [string, string | undefined] | null]>([
  ['diary', 'plans', -6, ['workspace', first]],
  ['plans', 'diary', -6, ['diary', first]],
  ['diary', 'garden', 0, ['garden', first]],
  ['garden', 'plans', 5, ['plans', 'tasks']],
  ['diary', 'garden', 10, ['plans', 'garden']],
  ['diary', 'plans', 10, ['plans', first]],
  ['diary', 'tasks', 0, null],
  ['diary', 'tasks', 10, ['plans', 'tasks']],
  ['diary', 'board', 10, null],
  ['plans', 'plans', 10, null],
  ['plans', 'garden', 10, null],
  ['plans', 'board', 10, null],
])('%s over %s at %i lands in %j', (dragged, target, offset, expected) => {
  const row = open('plans', 'tasks').find(({ viewId }) => viewId === target)!;
  const drop = findDrop(dragged, row, { offset, rowHeight: 48 }, tree);
  expect(drop ? [drop.newParentId, drop.prevId] : null).toEqual(expected);
});
