/*
 * Shows three buttons that align a block left, center or right. The choice shown starts from the
 * node's `align` attribute, read by `blockAlignment`; a tap then updates both the buttons and,
 * through a transaction, the node.
 */
import { useState } from 'react';
import type { Alignment } from '~/editor/commands/align_commands.ts';
import { attributeOf } from '~/editor/core/attributes.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { type IconName, SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import css from './alignment_choice.module.css';
import { isInDocument } from './run_block_action.ts';

/**
 * The labels are functions, so they are translated when the buttons render and not when the module
 * loads. The order here is that of the buttons.
 */
const choices: readonly { align: Alignment; label: () => string; icon: IconName }[] = [
  { align: 'left', label: () => t('editor.alignLeft'), icon: '16x/align_left' },
  { align: 'center', label: () => t('editor.alignCenter'), icon: '16x/align_center' },
  { align: 'right', label: () => t('editor.alignRight'), icon: '16x/align_right' },
];

/** Where a block stands that isn't text: in the middle, unless it says otherwise. */
export function blockAlignment({ attributes }: Node): Alignment {
  // A missing or unknown value counts as center: "justify" gives "center".
  const align = attributeOf(attributes, 'align');
  return align === 'left' || align === 'right' ? align : 'center';
}

/** Moves the block at once: people watch it above the sheet. */
export function AlignmentChoice({ state, node }: { state: EditorState; node: Node }) {
  const [chosen, setChosen] = useState(() => blockAlignment(node));
  const choose = (align: Alignment) => {
    // Tapping the current choice applies no transaction. The check of the node comes before
    // `setChosen`, so the buttons never show a change that wasn't made.
    if (align === chosen || !isInDocument(state, node)) return;
    setChosen(align);
    const transaction = createTransaction(state);
    transaction.updateNode(node, { align });
    state.apply(transaction);
  };
  return (
    <div className={css.choices}>
      {choices.map(({ align, label, icon }) => (
        <TapArea key={align} label={label()} aria-pressed={align === chosen} onTap={() => choose(align)}>
          <SvgIcon icon={icon} size={20} />
        </TapArea>
      ))}
    </div>
  );
}
