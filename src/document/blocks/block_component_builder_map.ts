import type {
  BlockComponentBuilder,
  BlockComponentBuilders,
} from '~/editor/services/blocks/block_component_builder.ts';
import { errorBlockComponentBuilderKey } from '~/editor/services/blocks/block_component_renderer.tsx';
import { blockTypes } from './block_types.ts';
import { withBlocksBelow } from './blocks_below.tsx';
import { errorBlock } from './error_block.tsx';

/** Each block's folder has a file that draws it. */
const drawings = import.meta.glob<BlockComponentBuilders>('./*/*_block.tsx', {
  eager: true,
  import: 'default',
});

/** Lines of text show what stands beneath them, and frames what they hold. */
const showsOthers = (type: string): boolean =>
  blockTypes.some((known) => known.type === type && (known.isFrame || (known.hasText && !known.isMultiline)));

const complete = ([type, draw]: [string, BlockComponentBuilder]) =>
  [type, showsOthers(type) ? draw : withBlocksBelow(draw)] as const;

/** What draws the blocks of a document, by their type. What isn't here is shown as not supported. */
export const blockComponentBuilderMap: BlockComponentBuilders = {
  ...Object.fromEntries(
    Object.values(drawings)
      .flatMap(Object.entries<BlockComponentBuilder>)
      .map(complete),
  ),
  [errorBlockComponentBuilderKey]: errorBlock,
};
