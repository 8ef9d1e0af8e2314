import type { ReactNode } from 'react';
import { t } from '../translations/index.ts';
import { ActionList, BottomSheetActionButton } from './action_list.tsx';

export type BlockActionBottomSheetType = 'insertAbove' | 'insertBelow' | 'duplicate' | 'delete';

interface BlockActionSheetBodyProps {
  onAction: (action: BlockActionBottomSheetType) => void;
  /** Further actions, before the one that deletes. */
  extraTiles?: ReactNode;
}

/** What can be done with a block of a page, or with a row of a table. */
export function BlockActionSheetBody({ onAction, extraTiles }: BlockActionSheetBodyProps) {
  return (
    <ActionList>
      <BottomSheetActionButton
        icon="16x/arrow_up"
        label={t('button.insertAbove')}
        onTap={() => onAction('insertAbove')}
      />
      <BottomSheetActionButton
        icon="16x/arrow_down"
        label={t('button.insertBelow')}
        onTap={() => onAction('insertBelow')}
      />
      <BottomSheetActionButton
        icon="16x/m_field_copy"
        label={t('button.duplicate')}
        onTap={() => onAction('duplicate')}
      />
      {extraTiles}
      <BottomSheetActionButton
        icon="16x/m_delete"
        label={t('button.delete')}
        isDangerous
        onTap={() => onAction('delete')}
      />
    </ActionList>
  );
}
