/*
 * Draws a heading as an ordinary text block inside an element that tells assistive technology its
 * level. The level also picks the font size and the placeholder, through the functions given to
 * `blockLook`.
 */
import type { CSSProperties } from 'react';
import { textUnder } from '~/editor/core/attributes.ts';
import type { Node } from '~/editor/core/node.ts';
import type { BlockComponentBuilders } from '~/editor/services/blocks/block_component_builder.ts';
import { TextBlock } from '~/editor/services/blocks/text_block.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { documentFontSize } from '../../style/editor_style_customizer.ts';
import { blockLook } from '../block_look.ts';

export default {
  heading: ({ node }) => (
    // biome-ignore lint/a11y/useSemanticElements: a document may have more levels than HTML
    <div role="heading" aria-level={levelOf(node)}>
      <TextBlock node={node} configuration={look} />
    </div>
  ),
} satisfies BlockComponentBuilders;

/**
 * Takes the level as it is stored, without the limit of 6 used for writing HTML, so a level of 9
 * is announced as 9.
 */
const levelOf = (node: Node) => Number(textUnder(node.attributes, 'level'));

const look = blockLook({
  padding: () => '12px 0 4px',
  textStyle: (node) => headingStyle(levelOf(node)),
  placeholderText: (node) => t('blockPlaceholders.heading', { level: levelOf(node) }),
});

/** By how much a heading is larger than the text, from level 1 down. */
const growth = [16, 12, 8, 4, 2];

function headingStyle(level: number): CSSProperties {
  // Level 2 adds 12px to the font size and 20px to the line height. From level 6 on nothing is
  // added to the size, and the weight and colour set the heading apart.
  const larger = growth[level - 1] ?? 0;
  return {
    fontSize: `calc(${documentFontSize} + ${larger}px)`,
    lineHeight: `calc(${documentFontSize} + ${larger + 8}px)`,
    fontWeight: 600,
    color: 'var(--text-strong)',
  };
}
