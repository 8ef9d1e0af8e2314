import type { CSSProperties } from 'react';
import { type Argb, cssColor, parseColorString } from '~/base/color_text.ts';
import { attributeOf } from '~/editor/core/attributes.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { addressOf } from '~/ui_kit/stack/address.ts';
import { pushForResult } from '~/ui_kit/stack/navigation.ts';
import type { BlockColor } from '~/ui_kit/theme/block_colors.ts';
import { contrast, mix } from '~/ui_kit/theme/color_mixing.ts';
import { tintColor, tintOfId } from '~/ui_kit/theme/nuvex_tint.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { isInDocument } from './run_block_action.ts';

/** What lies behind a block that people can colour, and inks that can be read on it. */
export const blockGroundOf = (node: Node): CSSProperties =>
  groundOf(attributeOf(node.attributes, 'bgColor')) ?? { background: 'var(--sunken)' };

/** A ground of the stored colour, and inks that can be read on it; null for none. */
export function groundOf(stored: unknown): CSSProperties | null {
  const tint = typeof stored === 'string' && tintOfId(stored);
  if (tint) return ground(tintColor(tint), 'var(--on-tint)');
  // People choose other colours, too, and documents from elsewhere hold some: the same by day and by night.
  const color = typeof stored === 'string' ? parseColorString(stored) : null;
  if (color === null || color >>> 24 === 0) return null;
  const [byDay, byNight] = [whitePage, darkPage].map((page) => inkOn(mix(page, color, (color >>> 24) / 255)));
  return ground(cssColor(color), byDay === byNight ? byDay! : `light-dark(${byDay}, ${byNight})`);
}

const whitePage = 0xffffffff;
const darkPage = 0xff1a202c;
const darkInk = 0xff1f2329;
const lightInk = 0xfff3f3f8;

const inkOn = (color: Argb): string =>
  cssColor(contrast(color, darkInk) > contrast(color, lightInk) ? darkInk : lightInk);

const ground = (background: string, ink: string) =>
  ({ background, color: ink, '--text-strong': ink, '--text-2': ink }) as CSSProperties;

/** Asks for a colour on a page of its own. */
export async function chooseBlockColor(state: EditorState, node: Node): Promise<void> {
  const title = t('document.plugins.optionAction.color');
  const chosen = await pushForResult<BlockColor>(addressOf('/color_picker', { title }));
  if (!chosen || !isInDocument(state, node)) return;
  const transaction = createTransaction(state);
  transaction.updateNode(node, { bgColor: chosen.id });
  state.apply(transaction);
}
