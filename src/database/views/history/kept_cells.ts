import { makeSuccess } from '~/base/result.ts';
import { type CoreResult, sendAndRead } from '~/bridge/dispatch.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { type KeptContent, keepContent } from '../../cells/cell_contents.ts';
import type { StoredCell } from '../../cells/cell_kind.ts';
import type { CellData } from '../../core/cells/cell_data.ts';
import { type CellContext, readCell } from '../../core/cells/cell_mem_cache.ts';
import type { DatabaseController } from '../../core/database_controller.ts';

/** What a cell holds at some moment. Undefined for one that is gone. */
type Reading = { readonly now: CellData; readonly content: KeptContent } | undefined;

export interface KeptCell {
  readonly at: CellContext;
  readonly before: Promise<CoreResult<Reading>>;
}

/** Keeps what cells hold, and finds them again in the rows that stand for deleted ones. */
export class KeptCells {
  readonly #madeAnew = new Map<string, string>();

  constructor(private readonly database: DatabaseController) {}

  keep(at: CellContext): KeptCell {
    return { at, before: this.#read(at) };
  }

  find(at: CellContext): StoredCell | undefined {
    const { rowId, fieldId } = this.present(at);
    const { database } = this;
    const field = database.state.fields.find(({ field }) => field.id === fieldId);
    return field && { database, field, row: { rowId } };
  }

  /** Where the cell is now. */
  present({ rowId, fieldId }: CellContext): CellContext {
    return { rowId: this.presentRow(rowId), fieldId };
  }

  presentRow(rowId: string): string {
    const anew = this.#madeAnew.get(rowId);
    return anew === undefined ? rowId : this.presentRow(anew);
  }

  replaceRow(goneId: string, rowId: string): void {
    this.#madeAnew.set(goneId, rowId);
  }

  async #read(at: CellContext): Promise<CoreResult<Reading>> {
    const { viewId } = this.database;
    const answer = await sendAndRead(readCell, 'GetCell', { viewId, ...this.present(at) });
    const cell = this.find(at);
    if (answer.kind === 'failure') {
      return answer.failure.code === ErrorCode.RecordNotFound ? makeSuccess(undefined) : answer;
    }
    return makeSuccess(cell && { now: answer.value, content: keepContent(cell, answer.value) });
  }
}

export const contentIn = (reading: CoreResult<Reading>): KeptContent | undefined =>
  reading.kind === 'success' ? reading.value?.content : undefined;
