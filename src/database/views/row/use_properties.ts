import { useMemo } from 'react';
import { useStore } from '~/base/react.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import { type FieldInfo, isVisible } from '../../core/fields/field_info.ts';

interface Properties {
  /** All of a row but its name, in the order of the view's fields. */
  readonly properties: readonly FieldInfo[];
  readonly hiddenCount: number;
}

export function useProperties(database: DatabaseController): Properties {
  const fields = useStore(database, (state) => state.fields);
  return useMemo(() => {
    const properties = fields.filter(({ field }) => !field.isPrimary);
    return { properties, hiddenCount: properties.filter((field) => !isVisible(field)).length };
  }, [fields]);
}
