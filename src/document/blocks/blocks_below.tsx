import type { BlockComponentBuilder } from '~/editor/services/blocks/block_component_builder.ts';
import { BlockIndentedChildren } from '~/editor/services/blocks/text_block.tsx';
import { blockLook } from './block_look.ts';

const look = blockLook();

/**
 * For a block that has no place for others, such as a picture. No edit puts any there; those that a stored one holds
 * all the same show below it.
 */
export const withBlocksBelow =
  (draw: BlockComponentBuilder): BlockComponentBuilder =>
  ({ node }) => (
    <>
      {draw({ node })}
      {node.childAt(0) && <BlockIndentedChildren node={node} configuration={look} />}
    </>
  );
