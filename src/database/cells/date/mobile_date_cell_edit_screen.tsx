/*
 * Shows the date editor of one cell, which the page's parameters name by view, row and field.
 * Control goes down in steps: the screen waits for the database to be open, NamedCell looks up the
 * row and the field, and KnownDate reads the cell before it draws the editor. When the row or the
 * field can't be found, the page asks to be closed and draws no editor.
 */
import { useCallback } from 'react';
import { useLoading, useStore } from '~/base/react.ts';
import { NuvexAppBar } from '~/ui_kit/app_bar/nuvex_app_bar.tsx';
import { Waiting } from '~/ui_kit/elements/waiting.tsx';
import { useCloseOnce, usePage } from '~/ui_kit/stack/use_page.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { FieldType } from '~proto/field_pb.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import { useCellData, useDatabase } from '../../core/use_database.ts';
import { WhenOpen } from '../../views/when_open.tsx';
import type { CellProps } from '../cell_kind.ts';
import { DateCellEditor } from './date_cell_editor.tsx';
import css from './mobile_date_cell_edit_screen.module.css';

/** The date of a cell as a page of its own. */
export function MobileDateCellEditScreen() {
  const { parameters } = usePage();
  const database = useDatabase(parameters.get('viewId') ?? '');
  return (
    <main className={css.page}>
      <NuvexAppBar titleText={t('titleBar.date')} />
      <div className={css.body}>
        <WhenOpen database={database}>
          <NamedCell
            database={database}
            rowId={parameters.get('rowId')}
            fieldId={parameters.get('fieldId')}
          />
        </WhenOpen>
      </div>
    </main>
  );
}

interface NamedCellProps {
  readonly database: DatabaseController;
  readonly rowId: string | null;
  readonly fieldId: string | null;
}

function NamedCell({ database, rowId, fieldId }: NamedCellProps) {
  const row = useStore(database, ({ rows }) => rows.find((each) => each.rowId === rowId));
  // A field that has become another type counts as gone, since this editor is for dates alone.
  const field = useStore(database, ({ fields }) =>
    fields.find(({ field }) => field.id === fieldId && field.fieldType === FieldType.DateTime),
  );
  // This also runs when a row or field disappears while the page is open, because both are looked
  // up in the database's present state.
  useCloseOnce(!row || !field);
  return row && field && <KnownDate database={database} row={row} field={field} />;
}

/** The calendar opens at the date's month, so the date is read first. */
function KnownDate(cell: CellProps) {
  useCellData(cell, FieldType.DateTime);
  const { cells } = cell.database;
  const { rowId } = cell.row;
  const { id: fieldId } = cell.field.field;
  // The function stays the same until the cells, the row or the field change, so drawing again
  // doesn't hand over a new one to load.
  const [isRead] = useLoading(useCallback(() => cells.read({ rowId, fieldId }), [cells, rowId, fieldId]));
  return isRead === undefined ? <Waiting /> : <DateCellEditor {...cell} />;
}
