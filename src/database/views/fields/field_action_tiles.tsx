import type { ReactNode } from 'react';
import { send } from '~/bridge/dispatch.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { showMobileConfirmDialog } from '~/ui_kit/dialog/mobile_confirm_dialog.tsx';
import { type IconName, SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { NuvexOptionTile } from '~/ui_kit/option_tile/nuvex_option_tile.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { FieldVisibilityPB } from '~proto/field_pb.ts';
import { type FieldInfo, isVisible } from '../../core/fields/field_info.ts';
import type { FieldPlace } from '../../core/fields/save_field.ts';

interface FieldActionTileProps {
  readonly icon: IconName;
  readonly title: string;
  readonly isFirst?: boolean;
  readonly isDangerous?: boolean;
  readonly onTap: () => void;
}

export const FieldActionTile = ({
  icon,
  title,
  isFirst = false,
  isDangerous,
  onTap,
}: FieldActionTileProps) => (
  <NuvexOptionTile.Text
    title={title}
    textColor={isDangerous ? 'var(--danger)' : undefined}
    leading={<SvgIcon icon={icon} size={20} color={isDangerous ? 'var(--danger)' : undefined} />}
    showTopBorder={isFirst}
    onTap={onTap}
  />
);

interface FieldActionTilesProps {
  readonly viewId: string;
  readonly field: FieldInfo;
  /** Called before anything is done but asked. */
  readonly onChosen: () => void;
  readonly isFirst?: boolean;
  /** Stand between hiding and copying. */
  readonly children?: ReactNode;
}

/** Hides or shows a field, copies it, or ends it. The first field of a table can have none of this. */
export function FieldActionTiles({
  viewId,
  field,
  onChosen,
  isFirst = true,
  children,
}: FieldActionTilesProps) {
  const { id: fieldId, isPrimary, name } = field.field;
  if (isPrimary) return children;
  const place = { viewId, fieldId };
  const isShown = isVisible(field);
  return (
    <div>
      <FieldActionTile
        icon={isShown ? '16x/m_field_hide' : '24x/show'}
        title={t(isShown ? 'grid.field.hide' : 'grid.field.show')}
        isFirst={isFirst}
        onTap={() => {
          onChosen();
          void setFieldVisibility(place, !isShown);
        }}
      />
      {children}
      <FieldActionTile
        icon="16x/m_field_copy"
        title={t('button.duplicate')}
        onTap={() => {
          onChosen();
          void runCommand(send('DuplicateField', place));
        }}
      />
      <FieldActionTile
        icon="16x/m_field_delete"
        title={t('button.delete')}
        isDangerous
        onTap={() => void deleteField(place, name)}
      />
    </div>
  );
}

export function setFieldVisibility(place: FieldPlace, isShown: boolean) {
  const visibility = isShown ? FieldVisibilityPB.AlwaysShown : FieldVisibilityPB.AlwaysHidden;
  return runCommand(send('UpdateFieldSettings', { ...place, visibility }));
}

/** What people wrote in its column is gone with it, so it asks. */
async function deleteField(place: FieldPlace, name: string): Promise<void> {
  const isSure = await showMobileConfirmDialog({
    title: name,
    caption: t('grid.field.deleteFieldPromptMessage'),
    confirmLabel: t('button.delete'),
    confirmColor: 'var(--danger)',
  });
  if (isSure) await runCommand(send('DeleteField', place));
}
