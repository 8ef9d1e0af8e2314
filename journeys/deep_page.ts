import type { Block } from './paste_blocks.ts';

const kinds = ['paragraph', 'bulleted_list', 'numbered_list', 'todo_list', 'toggle_list', 'quote', 'callout'];

/** The deepest that is drawn: twenty fractions in each other. */
const formula = `${'\\frac{1}{'.repeat(20)}x${'}'.repeat(20)}`;

const line = (type: string, text: string, children: readonly Block[] = []): Block => ({
  type,
  data: { delta: [{ insert: text }], checked: false },
  children,
});

const lowest = (type: string): Block => ({
  type,
  data: { delta: [{ insert: `${type} ` }, { insert: '$', attributes: { formula } }], checked: false },
});

const tableAround = (block: Block): Block => ({
  type: 'table',
  data: { colsLen: 1, rowsLen: 1, colDefaultWidth: 80, rowDefaultHeight: 40, colMinimumWidth: 40 },
  children: [{ type: 'table/cell', data: { colPosition: 0, rowPosition: 0 }, children: [block] }],
});

function within(levels: number, around: (block: Block) => Block, inmost: Block): Block {
  let block = inmost;
  for (let level = 0; level < levels; level++) block = around(block);
  return block;
}

/** Each kind of block in itself, as deep as blocks can lie in each other, with the deepest formula at its end. */
export const deepPage: readonly Block[] = [
  ...kinds.map((type) => within(99, (block) => line(type, '.', [block]), lowest(type))),
  within(49, tableAround, lowest('paragraph')),
];

/** Runs in the page. How many of these kinds are drawn down to their innermost block. */
export const endsInSight = (): number => document.querySelectorAll('article .katex').length;
