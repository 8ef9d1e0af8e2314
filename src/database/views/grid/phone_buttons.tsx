import { useStore } from '~/base/react.ts';
import { FloatingAddButton, FloatingButton, FloatingButtons } from '~/ui_kit/elements/floating_buttons.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import { openRow } from '../row/open_row.ts';

interface PhoneButtonsProps {
  readonly database: DatabaseController;
  readonly onNewRow: () => void;
}

/** What floats over a grid on a phone: the ways to its first row and to a new one. */
export function PhoneButtons({ database, onNewRow }: PhoneButtonsProps) {
  const { viewId } = database;
  const rowId = useStore(database, ({ rows }) => rows[0]?.rowId);
  return (
    <FloatingButtons>
      {rowId !== undefined && (
        <FloatingButton
          icon="16x/properties"
          label={t('grid.row.openFirst')}
          onTap={() => void openRow({ viewId, rowId })}
        />
      )}
      <FloatingAddButton label={t('grid.row.add')} onTap={onNewRow} />
    </FloatingButtons>
  );
}
