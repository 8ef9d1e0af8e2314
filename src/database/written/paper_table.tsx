import { useEffect } from 'react';
import css from '~/ui_kit/paper/paper.module.css';
import { useIsPrinting } from '~/ui_kit/paper/use_is_printing.ts';
import { t } from '~/ui_kit/translations/index.ts';
import type { DatabaseController } from '../core/database_controller.ts';
import type { DatabaseState } from '../core/database_state.ts';
import { isVisible } from '../core/fields/field_info.ts';
import { useDatabase } from '../core/use_database.ts';
import { writtenCell } from './written_cell.ts';

interface PaperTableProps {
  readonly viewId: string;
  /** Stands above the table; empty where the page has said it. */
  readonly name: string;
}

/** A view of a table on paper: all of its rows one below the other, whatever the screen shows of them. */
export function PaperTable({ viewId, name }: PaperTableProps) {
  const database = useDatabase(viewId);
  useEffect(() => keepRead(database), [database]);
  return useIsPrinting() && <Table database={database} name={name} />;
}

function Table({ database: { state, cells }, name }: { database: DatabaseController; name: string }) {
  const fields = state.fields.filter(isVisible);
  const rows = state.rows.filter(({ rowId }) =>
    fields.every(({ field }) => cells.isRead({ rowId, fieldId: field.id })),
  );
  return (
    <div data-paper>
      <table className={css.table}>
        {name && <caption>{name}</caption>}
        <thead>
          <tr>
            {fields.map(({ field }) => (
              <th key={field.id}>{field.name}</th>
            ))}
          </tr>
        </thead>
        <tbody>
          {rows.map(({ rowId }) => (
            <tr key={rowId}>
              {fields.map((field) => {
                const fieldId = field.field.id;
                return <td key={fieldId}>{writtenCell(cells.get({ rowId, fieldId }), field)}</td>;
              })}
            </tr>
          ))}
        </tbody>
      </table>
      {(rows.length < state.rows.length || state.loadingState.type === 'loading') && (
        <p>{t('grid.row.notAllRead')}</p>
      )}
    </div>
  );
}

/** In milliseconds, after the last change. */
const quietTime = 1000;

/** Nobody can wait for a cell once the browser prints. So all are read as soon as the person leaves the core time. */
function keepRead(database: DatabaseController): () => void {
  let reading = new AbortController();
  let timer: ReturnType<typeof setTimeout>;
  const readSoon = () => {
    reading.abort();
    reading = new AbortController();
    clearTimeout(timer);
    const { signal } = reading;
    timer = setTimeout(() => void database.cells.readAhead(cellsOf(database.state), signal), quietTime);
  };
  readSoon();
  const stop = database.subscribe(readSoon);
  return () => {
    stop();
    clearTimeout(timer);
    reading.abort();
  };
}

function* cellsOf({ fields, rows }: DatabaseState) {
  const shown = fields.filter(isVisible);
  for (const { rowId } of rows) for (const { field } of shown) yield { rowId, fieldId: field.id };
}
