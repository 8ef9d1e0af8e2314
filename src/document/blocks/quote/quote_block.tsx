/*
 * Draws a quote as a text block inside a blockquote element, with a bar in the place where list
 * items have their number.
 */
import type { BlockComponentBuilders } from '~/editor/services/blocks/block_component_builder.ts';
import { TextBlock } from '~/editor/services/blocks/text_block.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { blockLook } from '../block_look.ts';
import css from './quote_block.module.css';

export default {
  quote: ({ node }) => (
    <blockquote className={css.quote}>
      <TextBlock node={node} configuration={look} marker={<div className={css.bar} />} />
    </blockquote>
  ),
} satisfies BlockComponentBuilders;

/**
 * Declared below its use, which works because the builder above runs after the module has loaded.
 */
const look = blockLook({
  textStyle: () => ({ color: 'var(--text-strong)' }),
  placeholderText: () => t('blockPlaceholders.quote'),
});
