/*
 * Draws a numbered item as a text block with its number as the marker. The number depends on the
 * siblings, so the marker listens to the parent and works out its label anew when that reports a
 * change.
 */
import { useCallback, useSyncExternalStore } from 'react';
import type { Node } from '~/editor/core/node.ts';
import type { BlockComponentBuilders } from '~/editor/services/blocks/block_component_builder.ts';
import { TextBlock } from '~/editor/services/blocks/text_block.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { blockLook } from '../block_look.ts';
import marker from '../marker.module.css';
import { numberedListLabel } from './numbered_list_label.ts';

export default {
  numbered_list: ({ node }) => (
    <TextBlock node={node} configuration={look} marker={<ItemNumber node={node} />} />
  ),
} satisfies BlockComponentBuilders;

const look = blockLook({ placeholderText: () => t('blockPlaceholders.numberList') });

/** The number follows the siblings: it is drawn again only when it has become another one. */
function ItemNumber({ node }: { node: Node }) {
  // Kept the same between renders, as React would otherwise unsubscribe and subscribe again each
  // time. A node without a parent has nothing to listen to.
  const subscribe = useCallback(
    (changed: () => void) => node.parent?.subscribe(changed) ?? (() => {}),
    [node],
  );
  const label = useSyncExternalStore(subscribe, () => numberedListLabel(node));
  return (
    <div className={marker.marker} style={{ whiteSpace: 'nowrap' }}>
      {label}
    </div>
  );
}
