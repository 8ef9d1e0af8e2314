import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import type { CellProps } from './cell_kind.ts';
import { fieldTypeIcon } from './cell_kinds.ts';
import { EditableCell } from './editable_cell.tsx';
import css from './mobile_row_detail_property.module.css';

/** One property on a row's page: the field's name above its cell. */
export const MobileRowDetailProperty = (cell: CellProps) => (
  <div className={css.property}>
    <div className={css.field}>
      <SvgIcon icon={fieldTypeIcon(cell.field.field.fieldType)} size={16} />
      <StyledText color="inherit" overflow="ellipsis">
        {cell.field.field.name}
      </StyledText>
    </div>
    <EditableCell {...cell} style="mobileRowDetail" />
  </div>
);
