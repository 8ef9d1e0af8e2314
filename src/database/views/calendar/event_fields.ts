import { useMemo } from 'react';
import { useStore } from '~/base/react.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import { type FieldInfo, isVisible } from '../../core/fields/field_info.ts';

/** The fields of an event as people read a day: its name, the time, the rest. */
export function inOrderOfEvent(fields: readonly FieldInfo[], dateFieldId: string | undefined): FieldInfo[] {
  const rank = ({ field }: FieldInfo) => (field.isPrimary ? 0 : field.id === dateFieldId ? 1 : 2);
  return fields.toSorted((a, b) => rank(a) - rank(b));
}

/** What the cards of a calendar show. */
export function useCardFields(database: DatabaseController): readonly FieldInfo[] {
  const fields = useStore(database, (state) => state.fields);
  const dateFieldId = useStore(database, (state) => state.layoutSetting?.calendar?.fieldId);
  return useMemo(() => inOrderOfEvent(fields.filter(isVisible), dateFieldId), [fields, dateFieldId]);
}
