import type { CSSProperties } from 'react';
import { attributeOf } from '~/editor/core/attributes.ts';
import type { Node } from '~/editor/core/node.ts';
import type { BlockComponentConfiguration } from '~/editor/services/blocks/block_component_builder.ts';
import {
  type BlockComponentBuilders,
  errorBlockComponentBuilderKey,
} from '~/editor/services/blocks/block_component_renderer.tsx';
import { dividerBlockComponentBuilder } from '~/editor/services/blocks/divider_block.tsx';
import { standardBlockComponentBuilders } from '~/editor/services/blocks/standard_block_component_builders.ts';
import {
  bulletedListBlockComponentBuilder,
  headingBlockComponentBuilder,
  numberedListBlockComponentBuilder,
  paragraphBlockComponentBuilder,
  quoteBlockComponentBuilder,
  todoListBlockComponentBuilder,
} from '~/editor/services/blocks/text_block_builders.tsx';
import { errorBlockComponentBuilder } from '../blocks/error_block.tsx';
import { documentFontSize } from './editor_style_customizer.ts';

/** Every marker stands in a column of 26, so that nested text lines up with its parent's. */
const configuration: Partial<BlockComponentConfiguration> = {
  padding: () => '5px 0',
  indentPadding: () => '26px',
};

/** By how much a heading is larger than the text, from level 1 down. */
const headingGrowth = [16, 12, 8, 4, 2];

function headingStyle(level: number): CSSProperties {
  const growth = headingGrowth[level - 1] ?? 0;
  return {
    fontSize: `calc(${documentFontSize} + ${growth}px)`,
    lineHeight: `calc(${documentFontSize} + ${growth + 8}px)`,
    fontWeight: 600,
    color: 'var(--text-strong)',
  };
}

/** What is done recedes as a whole, its bold words too. */
const todoStyle = ({ attributes }: Node): CSSProperties =>
  attributeOf(attributes, 'checked') === true ? ({ '--bold-ink': 'currentColor' } as CSSProperties) : {};

/** All blocks that a document can show, by their type. What isn't here is shown as not supported. */
export const blockComponentBuilderMap: BlockComponentBuilders = {
  ...standardBlockComponentBuilders,
  paragraph: paragraphBlockComponentBuilder({ configuration }),
  todo_list: todoListBlockComponentBuilder({
    configuration: { ...configuration, textStyle: todoStyle },
  }),
  bulleted_list: bulletedListBlockComponentBuilder({ configuration }),
  numbered_list: numberedListBlockComponentBuilder({ configuration }),
  quote: quoteBlockComponentBuilder({
    configuration: { ...configuration, textStyle: () => ({ color: 'var(--text-strong)' }) },
  }),
  heading: headingBlockComponentBuilder({
    configuration: { ...configuration, padding: () => '12px 0 4px' },
    textStyleByLevel: headingStyle,
  }),
  divider: dividerBlockComponentBuilder({ configuration, height: 28 }),
  [errorBlockComponentBuilderKey]: errorBlockComponentBuilder({ configuration }),
};
