import { fromBinary } from '@bufbuild/protobuf';
import { equals } from '~/base/equals.ts';
import { type CoreResult, send, sendAndRead } from '~/bridge/dispatch.ts';
import { logRefusal } from '~/bridge/log_refusal.ts';
import { listen } from '~/bridge/notifications.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { currentWriting } from '~/ui_kit/translations/index.ts';
import { CellPBSchema } from '~proto/cell_pb.ts';
import { type CellData, readCellData, type Unread, unread } from './cell_data.ts';
import { cellTurns, type Turns } from './cell_turns.ts';

/** Names one cell of a view. */
export interface CellContext {
  readonly fieldId: string;
  readonly rowId: string;
}

/** Several reasons to read a cell within this time lead to one reading; a cell that rushes by to none. */
const loadDelay = 10;
/** So many cells are remembered after they have left the screen. */
const remembered = 5000;
/** How many cells are read at once: so few that other requests to the core hardly wait. */
const readAtOnce = 20;

interface Cell extends CellContext {
  data: CellData | Unread;
  /** How the person wrote numbers and dates when it was read. Who then speaks another language finds them anew. */
  writing: string | undefined;
  readonly listeners: Set<() => void>;
  timer: ReturnType<typeof setTimeout> | undefined;
  stopListening: (() => void) | undefined;
}

interface SavingCell {
  readonly wasTold?: boolean;
  readonly isAgain?: boolean;
  readonly replaced?: string | undefined;
  readonly turns?: Turns;
  readonly step?: symbol;
}

/**
 * The cells of one view, each read when an element first shows it, and again whenever the core has
 * changed it. All elements that show a cell share its value.
 */
export class CellMemCache {
  /** By row and field; those that left the screen last stand at the end. */
  readonly #cells = new Map<string, Cell>();
  /** The last text that is on its way to each cell. */
  readonly #saving = new Map<string, Promise<unknown>>();

  constructor(private readonly viewId: string) {}

  get(context: CellContext): CellData | Unread {
    return this.#cells.get(keyOf(context))?.data ?? unread;
  }

  /** False while a text that was typed there is on its way to the core, or anything else that may change it. */
  isSettled(context: CellContext): boolean {
    return cellTurns().isFree && !this.#saving.has(keyOf(context));
  }

  /** Whether the cell is known as it is now, an empty one included. */
  isRead(context: CellContext): boolean {
    return this.#cells.get(keyOf(context))?.writing === currentWriting();
  }

  /**
   * Reads cells before they are shown, a few at a time, up to as many as are remembered. Printing, for example, can't
   * wait for them.
   */
  async readAhead(contexts: Iterable<CellContext>, signal: AbortSignal): Promise<void> {
    let reading: Promise<unknown>[] = [];
    for (const context of contexts) {
      if (this.#cells.size >= remembered) break;
      if (this.isRead(context)) continue;
      reading.push(this.#load(this.#cellAt(context)));
      if (reading.length < readAtOnce) continue;
      await Promise.all(reading);
      if (signal.aborted) return;
      reading = [];
    }
    await Promise.all(reading);
  }

  /** Calls back when the cell's value has changed, until the function that it returns is called. */
  subscribe(context: CellContext, listener: () => void): () => void {
    const key = keyOf(context);
    const cell = this.#cellAt(context);
    cell.listeners.add(listener);
    cell.stopListening ??= listen(key, {
      DidUpdateCell: (result) => {
        if (result.kind === 'failure') logRefusal(result.failure);
        else this.#loadSoon(cell);
      },
    });
    if (cell.writing !== currentWriting()) this.#loadSoon(cell);
    return () => {
      cell.listeners.delete(listener);
      if (cell.listeners.size === 0) this.#leave(key, cell);
    };
  }

  /** Reads a cell that is shown at once, and tells the person when that fails. */
  async read(context: CellContext): Promise<boolean> {
    const cell = this.#cells.get(keyOf(context));
    return cell !== undefined && (await runCommand(this.#load(cell))).kind === 'success';
  }

  /**
   * Stores a text, a number, a link, or a tick as "Yes" or "No", and tells the person when that fails, unless they were
   * told before. When it is done, the cell shows what the core now holds. What is only tried again is no step to undo.
   */
  async save(
    { fieldId, rowId }: CellContext,
    cellChangeset: string,
    { wasTold = false, isAgain = false, replaced, turns = cellTurns(), step }: SavingCell = {},
  ): Promise<CoreResult<void>> {
    const change = { viewId: this.viewId, fieldId, rowId, cellChangeset };
    const request = () => send('UpdateCell', change);
    const sent = isAgain ? turns.send(request) : turns.change(change, request, step, replaced);
    const key = keyOf(change);
    this.#saving.set(key, sent);
    const saved = await (wasTold ? sent : runCommand(sent));
    const cell = this.#cells.get(key);
    if (saved.kind === 'success' && cell?.listeners.size) await this.#load(cell);
    if (this.#saving.get(key) === sent) this.#saving.delete(key);
    return saved;
  }

  /** Hears which cells the core changes, until the function that it returns is called. */
  follow(): () => void {
    return listen(this.viewId, {
      DidUpdateViewRows: (changes) => {
        if (changes.kind === 'failure' || changes.value.updatedRows.length === 0) return;
        const changed = new Map(changes.value.updatedRows.map((row) => [row.rowId, row.fieldIds]));
        this.refresh(({ rowId, fieldId }) => changed.get(rowId)?.includes(fieldId) ?? false);
      },
      DidUpdateFields: (changes) => {
        if (changes.kind === 'failure' || changes.value.updatedFields.length === 0) return;
        const changed = new Set(changes.value.updatedFields.map(({ id }) => id));
        this.refresh(({ fieldId }) => changed.has(fieldId));
      },
    });
  }

  /** Reads these cells again: at once those that are shown, the others when they are shown next. */
  refresh(isConcerned: (context: CellContext) => boolean): void {
    for (const [key, cell] of this.#cells) {
      if (!isConcerned(cell)) continue;
      if (cell.listeners.size > 0) this.#loadSoon(cell);
      else this.#cells.delete(key);
    }
  }

  #leave(key: string, cell: Cell): void {
    cell.stopListening?.();
    cell.stopListening = undefined;
    if (this.#cells.get(key) !== cell) return;
    this.#cells.delete(key);
    if (cell.timer) {
      clearTimeout(cell.timer);
      cell.timer = undefined;
      return;
    }
    this.#cells.set(key, cell);
    if (this.#cells.size <= remembered) return;
    for (const [oldest, { listeners }] of this.#cells) {
      if (listeners.size === 0) return void this.#cells.delete(oldest);
    }
  }

  #loadSoon(cell: Cell): void {
    cell.timer ??= setTimeout(() => void this.#load(cell), loadDelay);
  }

  async #load(cell: Cell): Promise<CoreResult<unknown>> {
    clearTimeout(cell.timer);
    cell.timer = undefined;
    const { fieldId, rowId } = cell;
    const writing = currentWriting();
    const answer = await sendAndRead(readCell, 'GetCell', { viewId: this.viewId, fieldId, rowId });
    // Where nothing can be read, the former value stays: an empty cell would invite to write over it.
    if (answer.kind === 'failure') {
      logRefusal(answer.failure);
      return answer;
    }
    cell.writing = writing;
    if (!equals(cell.data, answer.value)) this.#show(cell, answer.value);
    return answer;
  }

  #cellAt(context: CellContext): Cell {
    const key = keyOf(context);
    const cell = this.#cells.get(key) ?? newCell(context);
    this.#cells.set(key, cell);
    return cell;
  }

  #show(cell: Cell, data: CellData): void {
    cell.data = data;
    for (const listener of [...cell.listeners]) listener();
  }
}

/** For `sendAndRead`: what the answer to "GetCell" holds. */
export const readCell = (answer: Uint8Array) => readCellData(fromBinary(CellPBSchema, answer));

const keyOf = ({ rowId, fieldId }: CellContext) => `${rowId}:${fieldId}`;

const newCell = ({ fieldId, rowId }: CellContext): Cell => ({
  fieldId,
  rowId,
  data: unread,
  writing: undefined,
  listeners: new Set(),
  timer: undefined,
  stopListening: undefined,
});
