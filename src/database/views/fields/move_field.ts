import { useStore } from '~/base/react.ts';
import { openMoveSheet } from '~/ui_kit/action_sheet/move_sheet.tsx';
import type { DatabaseController } from '../../core/database_controller.ts';
import { type FieldInfo, isVisible } from '../../core/fields/field_info.ts';

/** Lets people put a field elsewhere among those that are shown, or hidden, like it. The first one stays the first. */
export const openMoveField = (
  database: DatabaseController,
  { field: { id, name } }: FieldInfo,
): Promise<void> =>
  openMoveSheet({
    id,
    name,
    useOrder: () => {
      const fields = useStore(database, (state) => state.fields);
      const own = fields.find(({ field }) => field.id === id);
      return fields
        .filter((info) => own && !info.field.isPrimary && isVisible(info) === isVisible(own))
        .map(({ field }) => field.id);
    },
    takePlaceOf: (otherId) => void database.moveField(id, otherId),
  });
