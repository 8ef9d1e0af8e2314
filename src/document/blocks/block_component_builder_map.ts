import type { BlockComponentBuilders } from '~/editor/services/blocks/block_component_builder.ts';
import { errorBlockComponentBuilderKey } from '~/editor/services/blocks/block_component_renderer.tsx';
import { errorBlock } from './error_block.tsx';

/** Each block's folder has a file that draws it. */
const drawings = import.meta.glob<BlockComponentBuilders>('./*/*_block.tsx', {
  eager: true,
  import: 'default',
});

/** What draws the blocks of a document, by their type. What isn't here is shown as not supported. */
export const blockComponentBuilderMap: BlockComponentBuilders = {
  ...Object.assign({}, ...Object.values(drawings)),
  [errorBlockComponentBuilderKey]: errorBlock,
};
