import { equals } from '~/base/equals.ts';
import { type CoreResult, send } from '~/bridge/dispatch.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { OrderObjectPositionTypePB } from '~proto/field_pb.ts';
import type { RowMetaPB } from '~proto/row_pb.ts';
import { keepContent } from '../../cells/cell_contents.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import { hasRow } from '../row/has_row.ts';
import { contentIn, type KeptCell, type KeptCells } from './kept_cells.ts';

/** A row as it came. */
export interface NewRow {
  readonly rowId: string;
  /** What it came with. All others were empty. */
  readonly cells: readonly KeptCell[];
}

/** A row as it went. */
export interface GoneRow extends NewRow {
  readonly meta: RowMetaPB;
  /** The row that stood behind it. */
  readonly next: string | undefined;
}

/** Takes rows away and brings them back, as long as they hold nothing that can't be brought back. */
export class KeptRows {
  constructor(
    private readonly database: DatabaseController,
    private readonly cells: KeptCells,
  ) {}

  cellsOf(rowId: string): readonly KeptCell[] {
    return this.database.state.fields.map(({ field }) => this.cells.keep({ rowId, fieldId: field.id }));
  }

  /** Undefined when the row is gone already, or the core can't be asked. `others` go with it. */
  async keep(id: string, others: readonly string[] = []): Promise<GoneRow | undefined> {
    const { viewId, state } = this.database;
    const rowId = this.cells.presentRow(id);
    const going = new Set([rowId, ...others.map((other) => this.cells.presentRow(other))]);
    const place = state.rows.findIndex((row) => row.rowId === rowId);
    const next = state.rows.slice(place + 1).find((row) => !going.has(row.rowId))?.rowId;
    const cells = this.cellsOf(rowId);
    const meta = await send('GetRowMeta', { viewId, rowId });
    await Promise.all(cells.map(({ before }) => before));
    return meta.kind === 'success' ? { rowId, cells, meta: meta.value, next } : undefined;
  }

  /** Whether nobody has changed the row since it came. */
  async isUntouched({ cells }: NewRow, { cells: present, meta }: GoneRow): Promise<boolean> {
    if (!meta.isDocumentEmpty) return false;
    const same = await Promise.all(
      present.map(async ({ at, before }) => {
        const cell = this.cells.find(at);
        const now = contentIn(await before);
        const first = cells.find((kept) => kept.at.fieldId === at.fieldId);
        if (!cell || !now) return true;
        const empty = keepContent(cell, { fieldType: now.fieldType, value: undefined });
        const then = (first && contentIn(await first.before)) ?? empty;
        return then.fieldType !== now.fieldType || equals(then, now);
      }),
    );
    return same.every(Boolean);
  }

  async takeAway({ rowId }: GoneRow): Promise<boolean> {
    const { viewId } = this.database;
    return (await runCommand(send('DeleteRow', { viewId, rowId }))).kind === 'success';
  }

  /** Makes empty rows at the table's end, and answers with their ids. */
  async make(count: number): Promise<string[]> {
    const { viewId } = this.database;
    const made = await allOrTold(
      Array.from({ length: Math.max(0, count) }, () => send('CreateRow', { viewId })),
    );
    return made.flatMap((row) => (row.kind === 'success' ? row.value.id : []));
  }

  /** Makes new rows, empty ones, in the places of those that are gone. */
  async bringBack(rows: readonly GoneRow[]): Promise<NewRow[]> {
    const made = await allOrTold(rows.map((row) => this.#make(row)));
    const brought = made.flatMap((row, index) => {
      if (row.kind === 'failure') return [];
      const { rowId, cells } = rows[index]!;
      this.cells.replaceRow(rowId, row.value.id);
      return { rowId: row.value.id, cells };
    });
    if (rows.some(({ meta }) => !meta.isDocumentEmpty)) showMessage(t('grid.row.isBackWithoutNotes'));
    const last = brought.at(-1);
    if (last) await hasRow(this.database, last.rowId);
    return brought;
  }

  async #make({ next, meta: { icon, cover } }: GoneRow): Promise<CoreResult<RowMetaPB>> {
    const { viewId } = this.database;
    const objectId = next && this.cells.presentRow(next);
    const rowPosition = objectId ? { position: OrderObjectPositionTypePB.Before, objectId } : undefined;
    const before = await send('CreateRow', { viewId, rowPosition });
    // Its neighbour may be gone.
    const made = before.kind === 'failure' && rowPosition ? await send('CreateRow', { viewId }) : before;
    if (made.kind === 'success' && (icon ?? cover)) {
      await send('UpdateRowMeta', { viewId, id: made.value.id, iconUrl: icon, coverUrl: cover });
    }
    return made;
  }
}

/** Where some are refused, people are told once. */
async function allOrTold<Value>(sent: readonly Promise<CoreResult<Value>>[]): Promise<CoreResult<Value>[]> {
  const results = await Promise.all(sent);
  const refused = results.find(({ kind }) => kind === 'failure');
  if (refused) await runCommand(Promise.resolve(refused));
  return results;
}
