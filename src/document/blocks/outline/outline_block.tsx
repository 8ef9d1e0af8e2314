/*
 * Draws the list of a document's headings, or a hint while there are none. The entries come from a
 * store shared by all outlines of the same editor state, which reports changes to headings and so
 * brings about a new render. A tap on an entry passes its heading node to jumpToHeading, which
 * scrolls there and, in an editable document, sets the caret.
 */
import { useStore } from '~/base/react.ts';
import type { Node } from '~/editor/core/node.ts';
import type { BlockComponentBuilders } from '~/editor/services/blocks/block_component_builder.ts';
import { useTextDirection } from '~/editor/services/blocks/text_block.tsx';
import { useBlockBox } from '~/editor/services/blocks/use_drawn_block.ts';
import { useEditorState } from '~/editor/services/editor_context.ts';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { blockGroundOf } from '../../block_actions/block_color.ts';
import { MobileBlockActionButtons } from '../../block_actions/mobile_block_action_buttons.tsx';
import { jumpToHeading } from './jump_to_heading.ts';
import css from './outline_block.module.css';
import { outlineIn } from './outline_entries.ts';

export default {
  outline: ({ node }) => <Outline node={node} />,
} satisfies BlockComponentBuilders;

function Outline({ node }: { node: Node }) {
  const state = useEditorState();
  const direction = useTextDirection(node);
  // The same state gives the same store at each render, so the subscription can stay as it is.
  const entries = useStore(outlineIn(state));
  // One ref serves both faces, the hint and the list, as just one of them is on the page at a
  // time.
  const box = useBlockBox(node, direction);
  // The words are isolated in bdi elements, so that a heading in Arabic among English ones is read
  // in its own direction and doesn't take on that of the block.
  return (
    <div className={css.place}>
      <MobileBlockActionButtons node={node} direction={direction}>
        {entries.length === 0 ? (
          <div ref={box} className={css.empty}>
            <bdi>{t('document.plugins.outline.addHeadingToCreateOutline')}</bdi>
          </div>
        ) : (
          <nav
            ref={box}
            className={css.outline}
            data-surface
            style={blockGroundOf(node)}
            aria-label={t('document.selectionMenu.outline')}
          >
            {entries.map(({ heading, text, level }) => (
              <TapArea
                key={heading.id}
                className={css.entry}
                data-level={level}
                onTap={() => jumpToHeading(state, heading)}
              >
                <bdi>{text}</bdi>
              </TapArea>
            ))}
          </nav>
        )}
      </MobileBlockActionButtons>
    </div>
  );
}
