import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { FieldType } from '~proto/field_pb.ts';
import { useCellData } from '../../core/use_database.ts';
import { isInRowDetail } from '../cell_frame.tsx';
import type { EditableCellProps } from '../cell_kind.ts';
import { SheetCell } from '../sheet_cell.tsx';
import { openSelectOptionSheet } from './mobile_select_option_editor.tsx';
import css from './select_option.module.css';
import { SelectOptionValue } from './select_option_value.tsx';

export function EditableSelectOptionCell(props: EditableCellProps) {
  const chosen = useCellData(props, FieldType.SingleSelect, FieldType.MultiSelect)?.selectOptions;
  return (
    <SheetCell {...props} onOpen={() => void openSelectOptionSheet(props)}>
      <SelectOptionValue {...props} />
      {isInRowDetail(props.style) && (
        <>
          {!chosen?.length && <span className={css.empty}>{t('grid.row.textPlaceholder')}</span>}
          <SvgIcon icon="16x/arrow_down" size={20} className={css.arrow} />
        </>
      )}
    </SheetCell>
  );
}
