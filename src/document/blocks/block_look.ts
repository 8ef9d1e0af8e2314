import type { BlockComponentConfiguration } from '~/editor/services/blocks/block_component_builder.ts';

/** How the text of blocks looks, wherever a block doesn't say otherwise. */
export const blockLook = (own: Partial<BlockComponentConfiguration> = {}): BlockComponentConfiguration => ({
  padding: () => '5px 0',
  // Every marker stands in a column of 26, so that nested text lines up with its parent's.
  indentPadding: () => '26px',
  textStyle: () => ({}),
  placeholderText: () => ' ',
  placeholderTextStyle: () => ({ color: 'var(--text-off)' }),
  ...own,
});
