/*
 * Builds a list of sample blocks by walking round a fixed set of thirteen, so index 13 is a
 * heading again. The blocks share their data by reference: `delta` and `below` turn up in many of
 * them, and each repeat is the same object, so a change to one would show in all.
 */
import type { NodeJson } from '~/editor/core/node.ts';

const delta = [{ insert: 'A few words in it, and then some more of them.' }];
const below: NodeJson = { type: 'paragraph', data: { delta } };

/**
 * The table's four cells go column by column: 0 to 3 become column and row (0, 0), (0, 1), (1, 0),
 * (1, 1).
 */
const kinds: readonly NodeJson[] = [
  { type: 'heading', data: { delta, level: 2 } },
  { type: 'paragraph', data: { delta } },
  { type: 'todo_list', data: { delta, checked: true } },
  { type: 'quote', data: { delta } },
  { type: 'bulleted_list', data: { delta }, children: [below] },
  { type: 'numbered_list', data: { delta } },
  { type: 'toggle_list', data: { delta, collapsed: false }, children: [below] },
  { type: 'divider' },
  { type: 'callout', data: { delta, icon: '📌' } },
  {
    type: 'math_equation',
    data: { formula: String.raw`\sum_{n=1}^{\infty} \frac{1}{n^2} = \frac{\pi^2}{6}` },
  },
  { type: 'outline' },
  { type: 'link_preview', data: { url: 'https://example.com/' } },
  {
    type: 'table',
    data: { colsLen: 2, rowsLen: 2 },
    children: [0, 1, 2, 3].map((cell) => ({
      type: 'table/cell',
      data: { colPosition: cell >> 1, rowPosition: cell % 2 },
      children: [below],
    })),
  },
];

/** As many blocks, of each kind that a page without pictures and databases can have. */
export const blocksOfAllKinds = (count: number): NodeJson[] =>
  Array.from({ length: count }, (_, index) => kinds[index % kinds.length]!);
