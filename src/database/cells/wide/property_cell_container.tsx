import { FieldType } from '~proto/field_pb.ts';
import type { CellProps } from '../cell_kind.ts';
import { CellPlace } from '../cell_place.tsx';
import css from './property_cell_container.module.css';
import { URLAccessories } from './url_accessories.tsx';

/** A property's cell beside its name. Under the mouse it lights up and offers what else can be done with it. */
export function PropertyCellContainer(cell: CellProps) {
  const { fieldType } = cell.field.field;
  return (
    <CellPlace
      {...cell}
      style="desktopRowDetail"
      // A checklist's bar has a ground of its own.
      className={fieldType === FieldType.Checklist ? css.place : `${css.place} ${css.lit}`}
    >
      {fieldType === FieldType.URL && (
        <div className={css.accessories}>
          <URLAccessories {...cell} />
        </div>
      )}
    </CellPlace>
  );
}
