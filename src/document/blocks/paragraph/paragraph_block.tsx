/*
 * Draws a paragraph as a bare text block, with no marker and its placeholder set to null.
 */
import type { BlockComponentBuilders } from '~/editor/services/blocks/block_component_builder.ts';
import { TextBlock } from '~/editor/services/blocks/text_block.tsx';
import { blockLook } from '../block_look.ts';

const look = blockLook();

export default {
  paragraph: ({ node }) => <TextBlock node={node} configuration={look} placeholder={null} />,
} satisfies BlockComponentBuilders;
