import type { ReactNode } from 'react';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { EditorServiceKeys } from '~/editor/services/editor_service_keys.ts';
import { BottomSheetActionButton } from '~/ui_kit/action_sheet/action_list.tsx';
import { BlockActionSheetBody } from '~/ui_kit/action_sheet/block_action_sheet_body.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { isKeyWalk } from '~/ui_kit/stack/key_walk.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { blockTypes } from '../blocks/block_types.ts';
import { AboveTheText, keepTextsPlace } from '../toolbar/open_text_sheet.tsx';
import { AlignmentChoice } from './alignment_choice.tsx';
import css from './block_action_sheet.module.css';
import { blockGroundOf, chooseBlockColor } from './block_color.ts';
import { runBlockAction } from './run_block_action.ts';

/**
 * Offers all that can be done with a block as a whole, and does what is chosen. The caret goes first: the sheet
 * is for the block, which stays in sight above it.
 */
export async function openBlockActionSheet(state: EditorState, node: Node): Promise<void> {
  const goBack = keepTextsPlace(state);
  void state.updateSelectionWithReason(null, { extraInfo: {} });
  const choice = openSheet<() => void>(
    (close) => (
      <AboveTheText>
        {typeOf(node)?.hasAlignment && <AlignmentChoice state={state} node={node} />}
        <BlockActionSheetBody
          onAction={(action) => close(() => runBlockAction(state, node, action))}
          extraTiles={ownRows(state, node, close)}
        />
      </AboveTheText>
    ),
    {
      title: t('document.plugins.action'),
      withHeader: true,
      withDivider: false,
      withDragHandle: true,
      backgroundColor: 'var(--raised)',
    },
  );
  requestAnimationFrame(() => state.services.get(EditorServiceKeys.scrollService)?.revealBlock(node));
  const run = await choice;
  goBack();
  run?.();
  // Where there is a caret now, people write on.
  // The focus would be lost with the button that has opened the sheet.
  const isGone = node.root !== state.document.root;
  if (state.selection || (isGone && isKeyWalk())) {
    state.services.get(EditorServiceKeys.keyboardService)?.focus();
  }
}

const typeOf = (node: Node) => blockTypes.find(({ type }) => type === node.type);

/** The rows that only this kind of block has. */
function ownRows(state: EditorState, node: Node, close: (run: () => void) => void): ReactNode[] {
  const type = typeOf(node);
  const offered = type?.actions?.filter(({ isOffered }) => isOffered?.(node) ?? true) ?? [];
  const rows = offered.map(({ label, icon, run }) => (
    <BottomSheetActionButton
      key={label}
      icon={icon}
      label={t(label)}
      onTap={() => close(() => run(state, node))}
    />
  ));
  if (type?.hasColor) {
    rows.push(
      <BottomSheetActionButton
        key="color"
        icon="24x/m_color"
        label={t('document.plugins.optionAction.color')}
        onTap={() => close(() => void chooseBlockColor(state, node))}
      >
        <span data-sample className={css.color} style={{ background: blockGroundOf(node).background }} />
        <SvgIcon icon="16x/arrow_right" size={20} />
      </BottomSheetActionButton>,
    );
  }
  return rows;
}
