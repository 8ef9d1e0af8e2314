/*
 * Lays out samples of the action list, the block actions, the paired buttons and the swipe row for
 * viewing in the gallery. It keeps no state, and every action ends in the same empty callback.
 * Labels are fixed English words, except in `BlockActionSheetBody`, which takes its own from the
 * translations. Deleting is marked by `isDangerous` in the list, but by a colour given with the
 * action in the swipe row.
 */
import { StyledText } from '../elements/styled_text.tsx';
import { Sample } from '../gallery/sample.tsx';
import { SwipeRow } from '../swipe/swipe_row.tsx';
import { ActionList, ActionRow, BottomSheetActionButton, IconLabelActionButton } from './action_list.tsx';
import { BlockActionSheetBody } from './block_action_sheet_body.tsx';

/**
 * A real function rather than undefined, because `BottomSheetActionButton` marks itself as
 * disabled when it has no `onTap`.
 */
const nothing = () => {};

export default function ActionSheets() {
  return (
    <>
      <Sample name="ActionList of BottomSheetActionButtons">
        <div style={{ flex: 1 }}>
          <ActionList>
            <BottomSheetActionButton icon="16x/m_rename" label="Rename" onTap={nothing} />
            <BottomSheetActionButton icon="16x/m_delete" label="Delete" isDangerous onTap={nothing} />
          </ActionList>
        </div>
      </Sample>
      <Sample name="BlockActionSheetBody">
        <div style={{ flex: 1 }}>
          <BlockActionSheetBody onAction={nothing} />
        </div>
      </Sample>
      <Sample name="ActionRow of IconLabelActionButtons">
        <div style={{ flex: 1 }}>
          <ActionRow>
            <IconLabelActionButton icon="24x/m_delete" label="Delete all" onTap={nothing} />
            <IconLabelActionButton icon="24x/m_restore" label="Restore all" onTap={nothing} />
          </ActionRow>
        </div>
      </Sample>
      <Sample name="SwipeRow: pull it to the left with a finger">
        <div style={{ flex: 1 }}>
          <SwipeRow
            actions={[
              { icon: '16x/delete', iconSize: 30, label: 'Delete', color: '#f44336', onTap: nothing },
              {
                icon: '16x/three-dots-vertical',
                iconSize: 28,
                label: 'More',
                color: '#9e9e9e',
                onTap: nothing,
              },
            ]}
          >
            <StyledText fontSize={18} lineHeight={48}>
              Sunday recipes
            </StyledText>
          </SwipeRow>
        </div>
      </Sample>
    </>
  );
}
