/*
 * Draws the head of a board column and starts what can be done with that column. The flag
 * isRenaming decides whether the name stands there as text or as a field: a tap on the name or the
 * sheet's rename action sets it, and the field clears it again through onDone. The sheet itself
 * changes nothing, it answers with a word, and openActions then renames, hides or moves. Hiding
 * goes through showGroup and moving through openMoveColumn, while adding a card is left to the
 * parent by onAdd. A new name is sent to the core by the field, which closes when that has worked.
 */
import { useState } from 'react';
import { send } from '~/bridge/dispatch.ts';
import { belongsToWord } from '~/platform/belongs_to_word.ts';
import { ActionRow, IconLabelActionButton } from '~/ui_kit/action_sheet/action_list.tsx';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { DraftTextField } from '~/ui_kit/draft_text_field/draft_text_field.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { FieldType } from '~proto/field_pb.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import type { FieldInfo } from '../../core/fields/field_info.ts';
import css from './board.module.css';
import { type BoardColumn, isTicked } from './board_columns.ts';
import { openMoveColumn } from './move_column.ts';
import { showGroup } from './show_group.ts';

interface MobileBoardGroupHeaderProps {
  readonly database: DatabaseController;
  readonly column: BoardColumn;
  readonly groupingField: FieldInfo | undefined;
  readonly onAdd: () => void;
}

/** Names a column, and has what can be done with it. */
export function MobileBoardGroupHeader({
  database,
  column,
  groupingField,
  onAdd,
}: MobileBoardGroupHeaderProps) {
  const [isRenaming, setRenaming] = useState(false);
  const { group, name } = column;
  // While the grouping field is still undefined this is false, so the column is treated as one
  // without a tick.
  const isTick = groupingField?.field.fieldType === FieldType.Checkbox;
  // Decides both whether a tap on the name opens the field and whether the sheet offers renaming.
  // A default group, or either group of a checkbox field, gets a plain name and a sheet with two
  // actions; another group gets three.
  const hasOwnName = !group.isDefault && !isTick;
  const openActions = async () => {
    // Resolves with the word that a button hands to close, so a tap on the hide button makes
    // action 'hide'. An answer that is none of the three words leaves the column as it is.
    const action = await openSheet<'rename' | 'hide' | 'move'>(
      (close) => (
        <ActionRow>
          {hasOwnName && (
            <IconLabelActionButton
              icon="16x/edit"
              label={t('board.column.renameColumn')}
              onTap={() => close('rename')}
            />
          )}
          <IconLabelActionButton
            icon="16x/hide"
            label={t('board.column.hideColumn')}
            onTap={() => close('hide')}
          />
          <IconLabelActionButton
            icon="16x/drag_element"
            label={t('button.move')}
            onTap={() => close('move')}
          />
        </ActionRow>
      ),
      {
        title: t('board.column.groupActions'),
        withHeader: true,
        withCloseButton: true,
        withDragHandle: true,
        withDivider: false,
        backgroundColor: 'var(--raised)',
        padding: '12px 16px 0',
      },
    );
    if (action === 'rename') setRenaming(true);
    // The last argument is the wanted visibility. For a default group showGroup turns it into
    // hideUngroupedColumn: true in the board's setting, for others into visible: false on the
    // group.
    if (action === 'hide') await showGroup(database, group, false);
    if (action === 'move') await openMoveColumn(database, column);
  };

  return (
    <header className={css.header}>
      {isTick && (
        <SvgIcon icon={isTicked(group.groupId) ? '16x/check_filled' : '16x/uncheck'} size={18} keepColors />
      )}
      {isRenaming ? (
        <GroupNameField database={database} column={column} onDone={() => setRenaming(false)} />
      ) : (
        <StyledText
          as="h2"
          className={css.name}
          fontWeight={600}
          color="var(--text-strong)"
          overflow="ellipsis"
        >
          {hasOwnName ? <TapArea onTap={() => setRenaming(true)}>{name}</TapArea> : name}
        </StyledText>
      )}
      <TapArea label={t('board.column.groupActions')} onTap={() => void openActions()}>
        <SvgIcon icon="16x/details_horizontal" size={20} color="var(--icon-2)" />
      </TapArea>
      <TapArea label={t('board.column.createNewCard')} takesDoubleTapAsOne onTap={onAdd}>
        <SvgIcon icon="16x/add" size={20} color="var(--icon-2)" />
      </TapArea>
    </header>
  );
}

interface GroupNameFieldProps {
  readonly database: DatabaseController;
  readonly column: BoardColumn;
  readonly onDone: () => void;
}

/** Two groups can't share a name: one that is refused stays in the field, to be mended. */
function GroupNameField({ database: { viewId }, column: { group, name }, onDone }: GroupNameFieldProps) {
  const { groupId, fieldId } = group;
  // Saves what the field hands over and passes the outcome back to it. The field is closed from
  // here on success, so a failure leaves the typed text where it is.
  const rename = async (typed: string) => {
    const wanted = typed.trim();
    // An empty or unchanged name sends no command and counts as a success, which closes the field
    // with the old name kept. For a group named Done, typing " Done " is trimmed to "Done" and
    // ends the same way.
    const isOther = wanted !== '' && wanted !== name;
    const done = isOther
      ? await runCommand(send('UpdateGroup', { viewId, groupId, fieldId, name: wanted }))
      : ({ kind: 'success' } as const);
    if (done.kind === 'success') onDone();
    return done;
  };
  return (
    <DraftTextField
      className={css.nameField}
      text={name}
      place={{ kind: 'groupName', viewId, groupId }}
      savesInPauses={false}
      givesBack
      onSave={rename}
      autoFocus
      aria-label={t('board.column.renameColumn')}
      onBlur={({ target }) => {
        // Leaving the field closes it here if nothing was changed. With other text in it, closing
        // is up to rename, which knows whether the core has accepted the name.
        if (target.value === name) onDone();
      }}
      onSubmitted={(typed) => {
        // Submitting the unchanged name closes the field as well. The text is compared untrimmed
        // here, so a name with a space added is closed by rename instead.
        if (typed === name) onDone();
      }}
      onKeyDown={({ key, nativeEvent }) => {
        // Escape closes the field without calling rename, unless the key press belongs to a word
        // that is still being put together.
        if (key === 'Escape' && !belongsToWord(nativeEvent)) onDone();
      }}
    />
  );
}
