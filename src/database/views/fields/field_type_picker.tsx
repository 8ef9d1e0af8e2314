import { MobileButtonGrid } from '~/ui_kit/pickers/mobile_button_grid.tsx';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import type { FieldType } from '~proto/field_pb.ts';
import { fieldTypeIcon } from '../../cells/cell_kinds.ts';
import { fieldTypeColor, fieldTypeDisplayName, fieldTypePickerOrder } from './field_types.ts';
import css from './fields.module.css';

/**
 * Lets people choose a type of field. The sheet stays open until `onPicked` closes it; the page behind it stays
 * bright.
 */
export const openFieldTypePicker = (
  title: string,
  onPicked: (type: FieldType, close: () => void) => void,
): Promise<void> =>
  openSheet(
    (close) => (
      <div className={css.types}>
        <MobileButtonGrid
          items={fieldTypePickerOrder.map((type) => ({
            value: type,
            icon: fieldTypeIcon(type),
            label: fieldTypeDisplayName(type),
            backgroundColor: fieldTypeColor(type),
          }))}
          onTap={(type) => onPicked(type, close)}
        />
      </div>
    ),
    {
      title,
      withDragHandle: true,
      withHeader: true,
      withCloseButton: true,
      withDivider: false,
      draggable: true,
      backgroundColor: 'var(--raised)',
      backdropColor: 'transparent',
    },
  );
