import { memo } from 'react';
import { EditorLog } from '~/editor/core/editor_log.ts';
import type { Node } from '~/editor/core/node.ts';
import type { BlockComponentRenderer } from './block_component_renderer.tsx';
import css from './node_view.module.css';
import { useBlockFrame } from './use_drawn_block.ts';
import { useNode } from './use_node.ts';

interface NodeViewProps {
  node: Node;
  renderer: BlockComponentRenderer;
}

/** One block with all that it contains. It is drawn again when its own node changes, and only then. */
export const NodeView = memo(function NodeView({ node, renderer }: NodeViewProps) {
  useNode(node);
  const frame = useBlockFrame(node);
  EditorLog.debug('editor', () => `node is rebuilding...: type: ${node.type} `);
  const builder = renderer.builderOf(node);
  const item = renderer.isListItem(node) ? { role: 'listitem', id: listItemId(node) } : undefined;
  return (
    <div ref={frame} data-id={node.parent ? node.id : undefined} {...item}>
      {builder ? builder({ node }) : <div className={css.placeholder}>placeholder</div>}
    </div>
  );
});

/** By this the list finds it to which it belongs. */
export const listItemId = ({ id }: Node): string => `item-${id}`;
