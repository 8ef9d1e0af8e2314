/*
 * Opens a sheet of actions for one column of a table. The field it was opened with supplies the
 * id, and the database's state tells what that field is now. Most taps close the sheet and then
 * send a command for this view to the core; deleting asks in a dialog first. The name is edited in
 * the sheet itself and saved from its text field, which closes the sheet once it is submitted.
 */
import { longestShortText } from '~/base/short_text.ts';
import { send } from '~/bridge/dispatch.ts';
import { ActionList, BottomSheetActionButton } from '~/ui_kit/action_sheet/action_list.tsx';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { showMobileConfirmDialog } from '~/ui_kit/dialog/mobile_confirm_dialog.tsx';
import { DraftTextField } from '~/ui_kit/draft_text_field/draft_text_field.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { type FieldPB, FieldVisibilityPB, OrderObjectPositionTypePB } from '~proto/field_pb.ts';
import { fieldTypeIcon } from '../../../cells/cell_kinds.ts';
import type { DatabaseController } from '../../../core/database_controller.ts';
import { type FieldInfo, isVisible } from '../../../core/fields/field_info.ts';
import { useDatabaseState } from '../../../core/use_database.ts';
import css from './field_actions.module.css';

/** What can be done to a field and its column: a new name, neighbours, hiding, a copy, its end. */
function FieldActions({ database, field: opened, close }: FieldActionsProps & { close: () => void }) {
  const { viewId } = database;
  const isOpened = (other: FieldInfo) => other.field.id === opened.field.id;
  // Follows the state, so a new name or type shows while the sheet is open. If the field is no
  // longer in the list, the one the sheet was opened with is drawn instead.
  const field = useDatabaseState(database, ({ fields }) => fields.find(isOpened)) ?? opened;
  const { id: fieldId, name, isPrimary, fieldType } = field.field;
  // Serves both the label and the tap: with three hidden fields the label is given 3, and a tap
  // sends three UpdateFieldSettings commands, one for each.
  const hidden = database.state.fields.filter((other) => !isVisible(other));
  // `objectId` is the neighbour that the position is relative to. For the primary field only After
  // is offered.
  const insert = (position: OrderObjectPositionTypePB) =>
    runCommand(send('CreateField', { viewId, fieldPosition: { position, objectId: fieldId } }));
  // Takes the visibility first and the field second, so that the same function serves this one
  // field and can be handed to `hidden.map`.
  const setVisibility = (visibility: FieldVisibilityPB) => (other: FieldInfo) =>
    runCommand(send('UpdateFieldSettings', { viewId, fieldId: other.field.id, visibility }));
  // The sheet is told to close before the act starts, so the dialog for deleting is asked for only
  // after that. Nobody waits for what the act returns.
  const closeAnd = (act: () => unknown) => () => {
    close();
    act();
  };

  return (
    <>
      <div className={css.name}>
        <SvgIcon icon={fieldTypeIcon(fieldType)} size={20} color="var(--icon-2)" />
        <DraftTextField
          aria-label={t('grid.field.name')}
          text={name}
          place={{ kind: 'fieldName', viewId, fieldId }}
          maxLength={longestShortText}
          onSave={(text) => runCommand(send('UpdateField', { viewId, fieldId, name: text.trim() }))}
          onSubmitted={close}
        />
      </div>
      <ActionList>
        {!isPrimary && (
          <BottomSheetActionButton
            icon="16x/m_field_hide"
            label={t('grid.field.hide')}
            onTap={closeAnd(() => setVisibility(FieldVisibilityPB.AlwaysHidden)(field))}
          />
        )}
        {!isPrimary && (
          <BottomSheetActionButton
            icon="16x/m_filed_insert_left"
            label={t('grid.field.insertLeft')}
            onTap={closeAnd(() => insert(OrderObjectPositionTypePB.Before))}
          />
        )}
        <BottomSheetActionButton
          icon="16x/m_filed_insert_right"
          label={t('grid.field.insertRight')}
          onTap={closeAnd(() => insert(OrderObjectPositionTypePB.After))}
        />
        {hidden.length > 0 && (
          <BottomSheetActionButton
            icon="24x/show"
            label={t('grid.rowPage.showHiddenFields', { count: hidden.length })}
            onTap={closeAnd(() => hidden.map(setVisibility(FieldVisibilityPB.AlwaysShown)))}
          />
        )}
        {!isPrimary && (
          <BottomSheetActionButton
            icon="16x/m_field_copy"
            label={t('button.duplicate')}
            onTap={closeAnd(() => runCommand(send('DuplicateField', { viewId, fieldId })))}
          />
        )}
        {!isPrimary && (
          <BottomSheetActionButton
            icon="16x/m_field_delete"
            label={t('button.delete')}
            isDangerous
            onTap={closeAnd(() => deleteField(viewId, field.field))}
          />
        )}
      </ActionList>
    </>
  );
}

/** What people wrote in its column is gone with it, so it asks. */
async function deleteField(viewId: string, { id, name }: FieldPB): Promise<void> {
  const isSure = await showMobileConfirmDialog({
    title: name,
    caption: t('grid.field.deleteFieldPromptMessage'),
    confirmLabel: t('button.delete'),
    confirmColor: 'var(--danger)',
  });
  // Without a yes nothing is sent and the field stays.
  if (isSure) await runCommand(send('DeleteField', { viewId, fieldId: id }));
}

interface FieldActionsProps {
  readonly database: DatabaseController;
  readonly field: FieldInfo;
}

export const openFieldActions = (props: FieldActionsProps): Promise<void> =>
  openSheet((close) => <FieldActions {...props} close={close} />, {
    title: props.field.field.name,
    withDragHandle: true,
    followKeyboard: true,
  });
