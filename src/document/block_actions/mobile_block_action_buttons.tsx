import { type ReactNode, useState } from 'react';
import type { Node } from '~/editor/core/node.ts';
import type { TextDirection } from '~/editor/services/blocks/text_direction.ts';
import { useEditorView } from '~/editor/services/editor_context.ts';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { openBlockActionSheet } from './block_action_sheet.tsx';
import css from './mobile_block_action_buttons.module.css';

interface MobileBlockActionButtonsProps {
  node: Node;
  /** Without them, a tap anywhere on the block opens the sheet. */
  withThreeDots?: boolean;
  /** In which the block is read: the three dots stand at its end. */
  direction?: TextDirection;
  /** What the block looks like, without the room around it. */
  children: ReactNode;
}

/** Gives a block the three dots behind which stands all that can be done with it as a whole. */
export function MobileBlockActionButtons({
  node,
  withThreeDots = true,
  direction,
  children,
}: MobileBlockActionButtonsProps) {
  const { editable } = useEditorView();
  const { isOpen, open } = useBlockActionSheet(node);
  return (
    <div className={isOpen ? `${css.block} ${css.marked}` : css.block} dir={direction}>
      {children}
      {editable && (
        <TapArea
          className={withThreeDots ? css.dots : css.wholeBlock}
          label={t('document.plugins.action')}
          aria-haspopup="dialog"
          onTap={() => void open()}
        >
          {withThreeDots && <SvgIcon icon="16x/three-dots" size={20} />}
        </TapArea>
      )}
    </div>
  );
}

/** Opens what can be done with a block. Meanwhile the block is marked. */
export function useBlockActionSheet(node: Node): { isOpen: boolean; open: () => Promise<void> } {
  const { state } = useEditorView();
  const [isOpen, setOpen] = useState(false);
  const open = async () => {
    setOpen(true);
    await openBlockActionSheet(state, node);
    setOpen(false);
  };
  return { isOpen, open };
}
