import { logError } from '~/bridge/log.ts';
import { watchReach } from '~/ui_kit/stack/watch_reach.ts';
import { hasMouse } from '~/ui_kit/wide/is_wide.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import { pushEditPropertyPage } from './field_pages.ts';
import { openFieldActions } from './field_quick_actions_sheet.tsx';

interface OpenedField {
  readonly database: DatabaseController;
  readonly fieldId: string;
  /** What shows the field's name: under a mouse the editor stands beside it. */
  readonly target: Element;
  /** What is done to a field most, or all that can be changed of it. */
  readonly page?: 'actions' | 'details';
  /** Nobody has named the field yet: all of it is still to be set. */
  readonly isNew?: boolean;
}

/**
 * Opens what can be changed of a field. Once it is closed, it answers with the id of the field that was made beside
 * this one, if any was, and if it wants a name.
 */
export async function openFieldEditor({
  target,
  isNew = false,
  page = isNew ? 'details' : 'actions',
  ...field
}: OpenedField): Promise<string | undefined> {
  // What can't be loaded has its sheet, which is there already.
  const isInReach = watchReach(target);
  const wide = hasMouse() ? await import('./wide/open_field_popover.tsx').catch(logError) : undefined;
  if (!isInReach()) return undefined;
  if (wide) return wide.openFieldPopover({ ...field, target, page, isNew });
  if (page === 'actions') await openFieldActions(field);
  else pushEditPropertyPage({ viewId: field.database.viewId, fieldId: field.fieldId });
  return undefined;
}
