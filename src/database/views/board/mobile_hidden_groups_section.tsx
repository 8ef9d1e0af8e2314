/*
 * Draws the part of the board that lists its hidden groups, folded up or open. Whether it is
 * folded comes from the board's layout setting, and a tap on the fold button writes the opposite
 * back through setBoard instead of changing local state. Each group is an item that can be opened
 * to see its cards, moved among the hidden ones, or shown again after a question. Drags in the
 * list are reported to the ReorderArea around it, where the kind "hidden" ends up in moveGroup and
 * not in moveCard.
 */
import { useState } from 'react';
import { useStore } from '~/base/react.ts';
import { showMobileConfirmDialog } from '~/ui_kit/dialog/mobile_confirm_dialog.tsx';
import { ReorderList } from '~/ui_kit/drag/reorder_list.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import type { BoardLayoutSettingPB } from '~proto/database_pb.ts';
import { CardCell } from '../../cells/card_cell.tsx';
import type { DatabaseController } from '../../core/database_controller.ts';
import { openRow } from '../row/open_row.ts';
import css from './board.module.css';
import type { BoardColumn } from './board_columns.ts';
import { openMoveColumn } from './move_column.ts';
import { setBoard, showGroup } from './show_group.ts';

interface MobileHiddenGroupsSectionProps {
  readonly database: DatabaseController;
  readonly hidden: readonly BoardColumn[];
  readonly setting: BoardLayoutSettingPB | undefined;
}

/**
 * The id under which a dragged item is reported, which the board passes on to moveGroup. It has to
 * be the group's id for that reason.
 */
const idOf = ({ group }: BoardColumn) => group.groupId;
const nameOf = ({ name }: BoardColumn) => name;

/** The columns that aren't on the board. They can be looked into, put in order and shown again. */
export function MobileHiddenGroupsSection({ database, hidden, setting }: MobileHiddenGroupsSectionProps) {
  // Before the setting has arrived it isn't known whether the section is folded, and setBoard
  // would have nothing to change, so nothing is drawn.
  if (!setting) return null;
  const { collapseHiddenGroups: isCollapsed } = setting;
  // The attribute data-collapsed is left out when the section is open. A plain false would be
  // written as the text "false", and a style that asks whether the attribute is there would still
  // apply.
  return (
    <section
      className={css.hidden}
      data-collapsed={isCollapsed || undefined}
      aria-label={t('board.hiddenGroupSection.sectionTitle')}
    >
      <TapArea
        className={css.fold}
        label={t('board.hiddenGroupSection.sectionTitle')}
        aria-expanded={!isCollapsed}
        onTap={() => void setBoard(database, { collapseHiddenGroups: !isCollapsed })}
      >
        <SvgIcon
          icon={isCollapsed ? '16x/hamburger_s' : '16x/pull_left_outlined'}
          size={isCollapsed ? 16 : 20}
          color="var(--icon-2)"
        />
      </TapArea>
      {!isCollapsed && (
        <div className={css.hiddenGroups}>
          <StyledText as="h2" className={css.hiddenTitle} fontWeight={500} color="var(--text-strong)">
            {t('board.hiddenGroupSection.sectionTitle')}
          </StyledText>
          <ReorderList kind="hidden" listId="hidden" items={hidden} idOf={idOf} nameOf={nameOf}>
            {(column) => (
              <MobileHiddenGroupItem database={database} column={column} canMove={hidden.length > 1} />
            )}
          </ReorderList>
        </div>
      )}
    </section>
  );
}

interface MobileHiddenGroupItemProps {
  readonly database: DatabaseController;
  readonly column: BoardColumn;
  /** Whether there are others to put it before or behind. */
  readonly canMove: boolean;
}

/**
 * One hidden group: its name, which unfolds its cards, and the buttons that move it and show it.
 * The cards are drawn from the column's rows while it is open, and a tap on one opens that row's
 * page.
 */
function MobileHiddenGroupItem({ database, column, canMove }: MobileHiddenGroupItemProps) {
  // Kept per item and not saved, so a group starts folded whenever its item is mounted anew.
  const [isOpen, setOpen] = useState(false);
  // A card here shows just the primary field, not those that cards on the board show. While no
  // such field is found, an opened group lists no cards.
  const nameField = useStore(database, (state) => state.fields.find(({ field }) => field.isPrimary));
  // Asks first and changes nothing unless the answer is yes. The button for moving has no such
  // question.
  const show = async () => {
    const isConfirmed = await showMobileConfirmDialog({
      title: t('board.mobile.unhideGroup'),
      caption: t('board.mobile.unhideGroupContent'),
      confirmLabel: t('button.yes'),
    });
    // With true, showGroup sets hideUngroupedColumn to false for a default group, and sends
    // visible: true for another one.
    if (isConfirmed) await showGroup(database, column.group, true);
  };
  return (
    <>
      <div className={css.hiddenGroup}>
        <TapArea className={css.hiddenName} aria-expanded={isOpen} onTap={() => setOpen(!isOpen)}>
          <SvgIcon icon={isOpen ? '16x/arrow_down' : '16x/arrow_right'} size={16} color="var(--icon-2)" />
          <StyledText fontWeight={500} lineHeight={18} maxLines={2} color="var(--text-strong)">
            {column.name}
          </StyledText>
        </TapArea>
        {canMove && (
          <TapArea label={t('button.move')} onTap={() => void openMoveColumn(database, column)}>
            <SvgIcon icon="16x/drag_element" size={16} color="var(--icon-2)" />
          </TapArea>
        )}
        <TapArea label={t('board.mobile.showColumn', { name: column.name })} onTap={() => void show()}>
          <SvgIcon icon="24x/hide" size={20} color="var(--icon-2)" />
        </TapArea>
      </div>
      {isOpen &&
        nameField &&
        column.rows.map((row) => (
          <TapArea
            key={row.rowId}
            className={css.hiddenCard}
            onTap={() => void openRow({ viewId: database.viewId, rowId: row.rowId })}
          >
            <CardCell database={database} row={row} field={nameField} />
          </TapArea>
        ))}
    </>
  );
}
