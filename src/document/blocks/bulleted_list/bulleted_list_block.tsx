/*
 * Draws a bulleted list item as a text block with a marker in front, whose shape follows from how
 * deeply the item is nested.
 */
import type { Node } from '~/editor/core/node.ts';
import type { BlockComponentBuilders } from '~/editor/services/blocks/block_component_builder.ts';
import { TextBlock } from '~/editor/services/blocks/text_block.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { blockLook } from '../block_look.ts';
import { countAncestors } from '../count_ancestors.ts';
import marker from '../marker.module.css';
import css from './bulleted_list_block.module.css';

export default {
  bulleted_list: ({ node }) => <TextBlock node={node} configuration={look} marker={<Bullet node={node} />} />,
} satisfies BlockComponentBuilders;

const look = blockLook({ placeholderText: () => t('blockPlaceholders.bulletList') });

/** Drawn, as every phone has its own idea of such signs. */
const bullets = [css.disc, css.circle, css.square];

function Bullet({ node }: { node: Node }) {
  // The shapes repeat after three levels: counts of 0, 1 and 2 give disc, circle and square, and 3
  // % 3 = 0 gives the disc again.
  const bullet = bullets[countAncestors(node, 'bulleted_list') % bullets.length];
  return (
    <div className={marker.marker}>
      <span className={`${css.bullet} ${bullet}`} role="img" aria-label="•" />
    </div>
  );
}
