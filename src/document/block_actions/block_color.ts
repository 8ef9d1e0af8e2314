import { attributeOf } from '~/editor/core/attributes.ts';
import { parseColorString } from '~/editor/core/color_string.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { addressOf } from '~/ui_kit/stack/address.ts';
import { pushForResult } from '~/ui_kit/stack/navigation.ts';
import type { BlockColor } from '~/ui_kit/theme/block_colors.ts';
import { type Argb, contrast, cssColor } from '~/ui_kit/theme/hex_color.ts';
import { tintColor, tintOfId } from '~/ui_kit/theme/nuvex_tint.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { isInDocument } from './run_block_action.ts';

/** What lies behind a block that people can colour, and what can be read on it. CSS colours. */
export interface BlockGround {
  readonly background: string;
  readonly ink: string;
}

const quiet: BlockGround = { background: 'var(--sunken)', ink: 'var(--text)' };
const inks: readonly Argb[] = [0xff1f2329, 0xfff3f3f8];

export function blockGroundOf(node: Node): BlockGround {
  const stored = attributeOf(node.attributes, 'bgColor');
  if (typeof stored !== 'string') return quiet;
  const tint = tintOfId(stored);
  if (tint) return { background: tintColor(tint), ink: 'var(--on-tint)' };
  // Documents from elsewhere hold colours that are the same by day and by night.
  const color = parseColorString(stored);
  if (color === null || color >>> 24 === 0) return quiet;
  const [dark, light] = inks as [Argb, Argb];
  const ink = contrast(color, dark) >= contrast(color, light) ? dark : light;
  return { background: cssColor(color), ink: cssColor(ink) };
}

/** Asks for a colour on a page of its own. */
export async function chooseBlockColor(state: EditorState, node: Node): Promise<void> {
  const title = t('document.plugins.optionAction.color');
  const chosen = await pushForResult<BlockColor>(addressOf('/color_picker', { title }));
  if (!chosen || !isInDocument(state, node)) return;
  const transaction = createTransaction(state);
  transaction.updateNode(node, { bgColor: chosen.id });
  state.apply(transaction);
}
