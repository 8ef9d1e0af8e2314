/*
 * Draws a callout: a coloured box with its emoji and text, wrapped in the buttons for block
 * actions. Blocks nested in a stored callout are drawn after that wrapper, so they get neither its
 * colour nor its mark. A newly picked emoji comes back through a callback, which writes it to the
 * document and then returns to typing.
 */
import { attributeOf } from '~/editor/core/attributes.ts';
import type { Node } from '~/editor/core/node.ts';
import type { BlockComponentBuilders } from '~/editor/services/blocks/block_component_builder.ts';
import { EditorRichText } from '~/editor/services/blocks/editor_rich_text.tsx';
import { BlockIndentedChildren, useTextDirection } from '~/editor/services/blocks/text_block.tsx';
import { useEditorState } from '~/editor/services/editor_context.ts';
import { EditorServiceKeys } from '~/editor/services/editor_service_keys.ts';
import { blockGroundOf } from '../../block_actions/block_color.ts';
import { MobileBlockActionButtons } from '../../block_actions/mobile_block_action_buttons.tsx';
import { blockLook } from '../block_look.ts';
import { calloutIcon } from './callout.ts';
import css from './callout_block.module.css';
import { EmojiIconButton } from './emoji_icon_button.tsx';
import { setCalloutIcon } from './set_callout_icon.ts';

export default {
  callout: ({ node }) => <Callout node={node} />,
} satisfies BlockComponentBuilders;

/**
 * Only the blocks beneath use this look; the callout's own text sets its padding itself.
 */
const look = blockLook();

function Callout({ node }: { node: Node }) {
  const state = useEditorState();
  const direction = useTextDirection(node);
  // A stored attribute can be of another type. Anything but a string leaves data-align off the
  // element.
  const align = attributeOf(node.attributes, 'align');
  // The edit comes first, as it puts the caret behind the text; the keyboard service gets the
  // focus after that.
  const choose = (emoji: string) => {
    setCalloutIcon(state, node, emoji);
    state.services.get(EditorServiceKeys.keyboardService)?.focus();
  };
  return (
    <div className={css.place}>
      <MobileBlockActionButtons node={node} direction={direction}>
        <div
          className={css.callout}
          data-surface
          data-align={typeof align === 'string' ? align : undefined}
          style={blockGroundOf(node)}
        >
          <EmojiIconButton block={node} emoji={calloutIcon(node)} onSelected={choose} />
          <EditorRichText node={node} direction={direction} style={{ padding: '8px 0' }} />
        </div>
      </MobileBlockActionButtons>
      {node.childAt(0) && <BlockIndentedChildren node={node} configuration={look} />}
    </div>
  );
}
