import { useEffect } from 'react';
import { useStore } from '~/base/react.ts';
import { usePage } from '~/ui_kit/stack/use_page.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import type { FieldInfo } from '../../core/fields/field_info.ts';

/** The field that a page or sheet is about. It closes when the field is gone, whoever has deleted it. */
export function useField(database: DatabaseController, fieldId: string): FieldInfo | undefined {
  const page = usePage();
  const field = useStore(database, ({ fields }) => fields.find(({ field }) => field.id === fieldId));
  const isGone = field === undefined;
  useEffect(() => {
    if (isGone) void page.close();
  }, [isGone, page]);
  return field;
}
