/*
 * Draws a toggle list as an editable heading with an arrow button for its marker. The button asks
 * the block rules whether the list is folded, and a click hands the node to the toggle, which
 * applies the change to the editor state. The icon is the same in both cases; `aria-expanded` is
 * what tells them apart.
 */
import { useId } from 'react';
import type { Node } from '~/editor/core/node.ts';
import type { BlockComponentBuilders } from '~/editor/services/blocks/block_component_builder.ts';
import { isFolded } from '~/editor/services/blocks/block_rules.ts';
import { TextBlock } from '~/editor/services/blocks/text_block.tsx';
import { useEditorState } from '~/editor/services/editor_context.ts';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { blockLook } from '../block_look.ts';
import marker from '../marker.module.css';
import { toggleCollapsed } from './toggle_collapsed.ts';
import css from './toggle_list_block.module.css';

export default {
  toggle_list: ({ node }) => <ToggleList node={node} />,
} satisfies BlockComponentBuilders;

/**
 * Made once for the module, so all toggle lists share the same look object.
 */
const look = blockLook({ placeholderText: () => t('blockPlaceholders.toggleList') });

function ToggleList({ node }: { node: Node }) {
  const state = useEditorState();
  // Joins the button to the heading, whose words are the button's name for screen readers.
  const textId = useId();
  return (
    <TextBlock
      node={node}
      configuration={look}
      textId={textId}
      marker={
        <button
          type="button"
          aria-expanded={!isFolded(state, node)}
          aria-labelledby={textId}
          className={`${marker.marker} ${css.arrow}`}
          onClick={() => toggleCollapsed(state, node)}
        >
          <SvgIcon icon="16x/arrow_down" size={18} />
        </button>
      }
    />
  );
}
