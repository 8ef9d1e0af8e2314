import { useEffect } from 'react';
import css from '~/ui_kit/paper/paper.module.css';
import { useIsPrinting } from '~/ui_kit/paper/use_is_printing.ts';
import { t } from '~/ui_kit/translations/index.ts';
import type { DatabaseController } from '../core/database_controller.ts';
import type { DatabaseState } from '../core/database_state.ts';
import { isVisible } from '../core/fields/field_info.ts';
import { useDatabase } from '../core/use_database.ts';
import { isLongWord, lettersOnPaper } from './letters_on_paper.ts';
import { keepAtHand } from './tables_at_hand.ts';
import { type WrittenTable, writtenNow } from './written_now.ts';

interface PaperTableProps {
  readonly viewId: string;
  /** Stands above the table; empty where the page has said it. */
  readonly name: string;
}

/** A view of a table on paper: all of its rows one below the other, whatever the screen shows of them. */
export function PaperTable({ viewId, name }: PaperTableProps) {
  const database = useDatabase(viewId);
  useEffect(() => keepRead(database), [database]);
  useEffect(() => keepAtHand(viewId, () => writtenNow(database)), [viewId, database]);
  return useIsPrinting() && <Table table={writtenNow(database)} name={name} />;
}

function Table({ table: { lines, isWhole }, name }: { table: WrittenTable; name: string }) {
  const [names = [], ...rows] = lines;
  // Nothing moves or comes on paper, and two columns or rows may say the same.
  const inOrder = (cells: readonly string[], Cell: 'th' | 'td') =>
    cells.map((text, column) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: as above
      <Cell key={column} className={letters && !isLongWord(text) ? css.whole : undefined}>
        {text}
      </Cell>
    ));
  const letters = lettersOnPaper(lines);
  return (
    <div data-paper>
      <table className={css.table} style={{ fontSize: letters }}>
        {name && <caption>{name}</caption>}
        <thead>
          <tr>{inOrder(names, 'th')}</tr>
        </thead>
        <tbody>
          {rows.map((cells, row) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: as above
            <tr key={row}>{inOrder(cells, 'td')}</tr>
          ))}
        </tbody>
      </table>
      {!isWhole && <p>{t('grid.row.notAllRead')}</p>}
    </div>
  );
}

/** In milliseconds, after the last change. */
const quietTime = 1000;

/** Reads all cells once the table has been quiet for a while: printing and copying can't wait for them. */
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
