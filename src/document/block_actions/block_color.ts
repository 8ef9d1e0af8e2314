import type { CSSProperties } from 'react';
import { attributeOf, textUnder } from '~/editor/core/attributes.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { groundOf } from '~/editor/services/blocks/ground.ts';
import { addressOf } from '~/ui_kit/stack/address.ts';
import { pushForResult } from '~/ui_kit/stack/navigation.ts';
import type { BlockColor } from '~/ui_kit/theme/block_colors.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { isInDocument } from './run_block_action.ts';

/** What lies behind a block that people can colour, and inks that can be read on it. */
export const blockGroundOf = (node: Node): CSSProperties =>
  groundOf(attributeOf(node.attributes, 'bgColor')) ?? { background: 'var(--sunken)' };

/** Asks for a colour on a page of its own. */
export async function chooseBlockColor(state: EditorState, node: Node): Promise<void> {
  const title = t('document.plugins.optionAction.color');
  const color = textUnder(node.attributes, 'bgColor');
  const chosen = await pushForResult<BlockColor>(
    addressOf('/color_picker', { title, ...(color && { color }) }),
  );
  if (!chosen || !isInDocument(state, node)) return;
  const transaction = createTransaction(state);
  transaction.updateNode(node, { bgColor: chosen.id });
  state.apply(transaction);
}
