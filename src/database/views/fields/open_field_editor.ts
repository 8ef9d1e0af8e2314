import type { DatabaseController } from '../../core/database_controller.ts';
import { pushEditPropertyPage } from './field_pages.ts';
import { openFieldActions } from './field_quick_actions_sheet.tsx';

export interface OpenedField {
  readonly database: DatabaseController;
  readonly fieldId: string;
  /** What shows the field's name: the editor stands beside it where there is room. */
  readonly target: Element;
  /** What is done to a field most, or all that can be changed of it. */
  readonly page?: 'actions' | 'details';
}

/** Opens what can be changed of a field, and answers when it is closed. */
export async function openFieldEditor({ database, fieldId, page = 'actions' }: OpenedField): Promise<void> {
  if (page === 'actions') await openFieldActions({ database, fieldId });
  else pushEditPropertyPage({ viewId: database.viewId, fieldId });
}
