import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { showMobileConfirmDialog } from '~/ui_kit/dialog/mobile_confirm_dialog.tsx';
import type { IconName } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { type View, viewCacheKey } from '~/workspace/views/view_cache.ts';
import { viewNameInSentence } from '~/workspace/views/view_icon.tsx';
import { FieldVisibilityPB } from '~proto/field_pb.ts';
import { type FieldInfo, isVisible } from '../../core/fields/field_info.ts';
import type { FieldPlace } from '../../core/fields/save_field.ts';
import { makeField } from './made_field.ts';

export interface FieldAction {
  readonly icon: IconName;
  readonly title: string;
  /** For what can't be undone. */
  readonly asksFirst?: boolean;
  readonly run: () => void;
}

/** Hides or shows a field, copies it, or ends it. Nothing of this can be done to the first field of a table. */
export function fieldActions(
  viewId: string,
  field: FieldInfo,
): [hide: FieldAction, copy: FieldAction, end: FieldAction] {
  const { id: fieldId, name } = field.field;
  const place = { viewId, fieldId };
  const isShown = isVisible(field);
  return [
    {
      icon: isShown ? '16x/m_field_hide' : '24x/show',
      title: t(isShown ? 'grid.field.hide' : 'grid.field.show'),
      run: () => void setFieldVisibility(place, !isShown),
    },
    {
      icon: '16x/m_field_copy',
      title: t('button.duplicate'),
      run: () => void makeField(viewId, runCommand(send('DuplicateField', place))),
    },
    {
      icon: '16x/m_field_delete',
      title: t('button.delete'),
      asksFirst: true,
      run: () => void deleteField(place, name),
    },
  ];
}

export function setFieldVisibility(place: FieldPlace, isShown: boolean) {
  const visibility = isShown ? FieldVisibilityPB.AlwaysShown : FieldVisibilityPB.AlwaysHidden;
  return runCommand(send('UpdateFieldSettings', { ...place, visibility }));
}

/** What people wrote in its column is gone with it, so it asks. */
async function deleteField(place: FieldPlace, name: string): Promise<void> {
  const dependents = (await arrangedViews(place)).map((view) =>
    t('grid.field.deleteFieldDependent', { name: viewNameInSentence(view) }),
  );
  const isSure = await showMobileConfirmDialog({
    title: name,
    caption: [t('grid.field.deleteFieldPromptMessage'), ...dependents].join(' '),
    confirmLabel: t('button.delete'),
    confirmColor: 'var(--danger)',
  });
  if (isSure) await runCommand(send('DeleteField', place));
}

/** The boards and calendars that get another field when this one goes. None when the core can't tell. */
async function arrangedViews(place: FieldPlace): Promise<View[]> {
  const found = await send('GetArrangedViews', place);
  if (found.kind === 'failure') return [];
  const views = await Promise.all(found.value.items.map((id) => services.get(viewCacheKey).load(id)));
  return views.flatMap((view) => (view.kind === 'success' ? view.value : []));
}
