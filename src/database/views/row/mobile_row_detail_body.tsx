import { memo, useEffect, useRef, useState } from 'react';
import { isKeyboardCalled } from '~/platform/call_keyboard.ts';
import type { CellHandle } from '../../cells/cell_kind.ts';
import { EditableCell } from '../../cells/editable_cell.tsx';
import type { DatabaseController } from '../../core/database_controller.ts';
import type { RowInfo } from '../../core/rows/row_info.ts';
import { useDatabaseState } from '../../core/use_database.ts';
import css from './mobile_row_detail_body.module.css';
import { MobileRowDetailPropertyList } from './mobile_row_detail_property_list.tsx';
import { RowNotes } from './row_notes.tsx';

export interface RowDetailProps {
  readonly database: DatabaseController;
  readonly row: RowInfo;
  /** False for a neighbour of the row on screen. */
  readonly isShown: boolean;
  /** People who look at hidden properties want them in the next row, too. */
  readonly showsHidden: boolean;
  readonly onToggleHidden: () => void;
  /** Where the toolbar of the notes stands. */
  readonly toolbarPlace: HTMLElement | null;
}

/** What a row's page holds: its name, its properties and, once it is on screen, its notes. */
export const MobileRowDetailBody = memo(function MobileRowDetailBody({
  database,
  row,
  isShown,
  toolbarPlace,
  ...hidden
}: RowDetailProps) {
  return (
    <div className={css.body}>
      <RowTitle database={database} row={row} />
      <MobileRowDetailPropertyList database={database} row={row} {...hidden} />
      <div className={css.notes}>
        {isShown && <RowNotes database={database} row={row} toolbarPlace={toolbarPlace} />}
      </div>
    </div>
  );
});

/** The row's name, which can be written in. In a new row that begins at once. */
function RowTitle({ database, row }: Pick<RowDetailProps, 'database' | 'row'>) {
  const primary = useDatabaseState(database, ({ fields }) => fields.find(({ field }) => field.isPrimary));
  const cell = useRef<CellHandle>(null);
  const [isNew] = useState(isKeyboardCalled);
  useEffect(() => {
    if (isNew) cell.current?.requestFocus();
  }, [isNew]);
  return (
    primary && (
      <h1
        className={css.title}
        onKeyDown={(event) => {
          if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
          event.preventDefault();
          (event.target as HTMLElement).blur();
        }}
      >
        <EditableCell ref={cell} database={database} row={row} field={primary} style="rowTitle" />
      </h1>
    )
  );
}
