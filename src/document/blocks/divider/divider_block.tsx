/*
 * Draws a divider as an `hr` within the mobile action buttons, here without their three dots, and
 * gives `useBlockBox` the element around the line, not the line itself.
 */
import type { Node } from '~/editor/core/node.ts';
import type { BlockComponentBuilders } from '~/editor/services/blocks/block_component_builder.ts';
import { useBlockBox } from '~/editor/services/blocks/use_drawn_block.ts';
import { MobileBlockActionButtons } from '../../block_actions/mobile_block_action_buttons.tsx';
import css from './divider_block.module.css';

export default {
  divider: ({ node }) => <Divider node={node} />,
} satisfies BlockComponentBuilders;

const Divider = ({ node }: { node: Node }) => (
  <div className={css.place}>
    <MobileBlockActionButtons node={node} withThreeDots={false}>
      <div ref={useBlockBox(node)} className={css.divider}>
        <hr className={css.line} />
      </div>
    </MobileBlockActionButtons>
  </div>
);
