import { services } from '~/base/services.ts';
import { tableAtHand } from '~/database/written/tables_at_hand.ts';
import { attributeOf } from '~/editor/core/attributes.ts';
import type { Node } from '~/editor/core/node.ts';
import { isPageThere } from '~/workspace/pages/is_page_there.ts';
import { tableBlocks } from '~/workspace/pages/page_kinds.ts';
import { pushViewPage } from '~/workspace/pages/push_view_page.ts';
import { viewCacheKey } from '~/workspace/views/view_cache.ts';
import type { DocumentBlockType } from '../document_block_type.ts';

/** What makes and chooses tables is loaded when somebody wants one. */
const adding = () => import('./add_table.tsx');

/** One for each way to show a table. The table itself is a page of its own: the block only names it. */
export const databaseViews: readonly DocumentBlockType[] = tableBlocks.map((block) => ({
  type: block.type,
  hasText: false,
  takesChildren: false,
  toRows: (node) => written.get(node) ?? tableAtHand(viewIdOf(node))?.lines,
  readForms: async (node, signal) => (await import('./written_rows.ts')).readRows(node, written, signal),
  shows: viewIdOf,
  isThere: (node) => isPageThere(viewIdOf(node)),
  actions: [
    { label: 'document.plugins.database.open', icon: '16x/full_view', run: (_, node) => openTable(node) },
  ],
  tiles: [
    {
      label: block.newLabel,
      icon: block.icon,
      keywords: [block.type, 'database', ...(block.keyword ? [block.keyword] : [])],
      color: 'green',
      layout: block.layout,
      insert: async (state) => (await adding()).addNewTable(state, block),
    },
    {
      label: block.linkedLabel,
      icon: block.icon,
      keywords: [block.type, 'referenced'],
      color: 'aqua',
      layout: block.layout,
      insert: async (state) => (await adding()).addLinkedTable(state, block),
    },
  ],
}));

/** The rows of the tables, as they were last read for other programs. */
const written = new WeakMap<Node, readonly (readonly string[])[]>();

/** The page that the block shows; empty when it names none. */
export function viewIdOf({ attributes }: Node): string {
  const viewId = attributeOf(attributes, 'view_id');
  return typeof viewId === 'string' ? viewId : '';
}

function openTable(node: Node): void {
  const view = services.get(viewCacheKey).view(viewIdOf(node));
  if (view) void pushViewPage(view);
}
