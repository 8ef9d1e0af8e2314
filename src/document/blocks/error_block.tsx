/*
 * Draws the notice for a block that can't be drawn, and copies the block's content when it is
 * tapped. `withBlocksBelow` wraps the notice so that the blocks nested in the broken one still
 * show beneath it.
 */
import type { Node } from '~/editor/core/node.ts';
import { useBlockBox } from '~/editor/services/blocks/use_drawn_block.ts';
import { writeClipboard } from '~/platform/clipboard.ts';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { MobileBlockActionButtons } from '../block_actions/mobile_block_action_buttons.tsx';
import { withBlocksBelow } from './blocks_below.tsx';
import css from './error_block.module.css';

/** Stands in for a block that this version can't draw. The block itself stays as it is stored. */
export const errorBlock = withBlocksBelow(({ node }) => <ErrorBlock node={node} />);

function ErrorBlock({ node }: { node: Node }) {
  const copy = async () => {
    // The JSON includes the children, so nested blocks are copied along with the broken one.
    // `writeClipboard` answers whether it worked, and the message depends on that: a failed copy
    // is told to the person too.
    const isCopied = await writeClipboard({ text: JSON.stringify(node.toJson()) });
    showMessage(t(isCopied ? 'document.errorBlock.blockContentHasBeenCopied' : 'message.failed'));
  };
  return (
    <div className={css.place}>
      <MobileBlockActionButtons node={node}>
        <div ref={useBlockBox(node)} className={css.block} data-surface>
          <TapArea className={css.button} onTap={() => void copy()}>
            <StyledText color="var(--text-2)" maxLines={Infinity}>
              {t('document.errorBlock.theBlockIsNotSupported')}
            </StyledText>
          </TapArea>
        </div>
      </MobileBlockActionButtons>
    </div>
  );
}
