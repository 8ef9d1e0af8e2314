import { useCallback, useRef, useSyncExternalStore } from 'react';
import type { EditorState } from '~/editor/core/editor_state.ts';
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
import { isSameOutline, type OutlineEntry, outlineOf } from './outline_entries.ts';

export default {
  outline: ({ node }) => <Outline node={node} />,
} satisfies BlockComponentBuilders;

function Outline({ node }: { node: Node }) {
  const state = useEditorState();
  const direction = useTextDirection(node);
  const entries = useOutline(state);
  const box = useBlockBox(node, direction);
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

/** The document's headings as they are while people write. It stays the same list while nothing in it changes. */
function useOutline(state: EditorState): readonly OutlineEntry[] {
  const last = useRef<readonly OutlineEntry[]>([]);
  const subscribe = useCallback(
    (changed: () => void) => state.transactionStream.subscribe(({ time }) => time === 'after' && changed()),
    [state],
  );
  return useSyncExternalStore(subscribe, () => {
    const now = outlineOf(state.document, state.blockTypes);
    if (!isSameOutline(last.current, now)) last.current = now;
    return last.current;
  });
}
