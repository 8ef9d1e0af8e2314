import { useEffect, useMemo } from 'react';
import { useStore } from '~/base/react.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import { type FieldInfo, isVisible } from '../../core/fields/field_info.ts';
import { takeMadeField } from '../fields/made_field.ts';

interface Properties {
  /** All of a row but its name, in the order of the view's fields. */
  readonly properties: readonly FieldInfo[];
  /** The ids of those that the view hides. */
  readonly hidden: readonly string[];
}

export function useProperties(database: DatabaseController): Properties {
  const fields = useStore(database, (state) => state.fields);
  // What is made on a row's page is seen there: the table beneath stays where it was.
  // biome-ignore lint/correctness/useExhaustiveDependencies: a field may have come
  useEffect(() => void takeMadeField(database.viewId), [database, fields]);
  return useMemo(() => {
    const properties = fields.filter(({ field }) => !field.isPrimary);
    const hidden = properties.filter((field) => !isVisible(field)).map(({ field }) => field.id);
    return { properties, hidden };
  }, [fields]);
}
