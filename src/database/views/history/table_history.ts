import { equals } from '~/base/equals.ts';
import { type CoreResult, send } from '~/bridge/dispatch.ts';
import { readTypeOption } from '~/bridge/protocol/type_options.ts';
import { mayWorkLater } from '~/bridge/unsaved/take_up_text.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { keptWords, takeBackRefused } from '~/ui_kit/draft_text_field/draft.ts';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { currentWriting, t } from '~/ui_kit/translations/index.ts';
import { type FieldPB, FieldType } from '~proto/field_pb.ts';
import type { RowMetaPB } from '~proto/row_pb.ts';
import { emptyCell, giveBack, putIntoCell } from '../../cells/cell_contents.ts';
import type { StoredCell } from '../../cells/cell_kind.ts';
import { textPlaceOf } from '../../cells/ids_of_cell.ts';
import { selectTypes } from '../../cells/select_option/change_options.ts';
import type { CellContext } from '../../core/cells/cell_mem_cache.ts';
import { cellTurns, Turns } from '../../core/cells/cell_turns.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import { isVisible } from '../../core/fields/field_info.ts';
import type { CellTexts } from '../grid/clipboard/pasted_texts.ts';
import { comesTrue } from '../row/has_row.ts';
import { mayDelete } from '../row/may_delete.ts';
import { contentIn, type KeptCell, KeptCells } from './kept_cells.ts';
import { type GoneRow, KeptRows, type NewRow } from './kept_rows.ts';

/** What is undone at once. */
interface Step {
  readonly cells: readonly KeptCell[];
  /** Rows that came with it, and go with it. */
  readonly came?: readonly NewRow[];
  /** Rows that went with it, and come back with it. */
  readonly went?: readonly GoneRow[];
  /** A row that took another place, with the one that stands in its old one. */
  readonly moved?: RowMove | undefined;
  /** The core has taken nothing of it. Who undoes it means nothing that was there before. */
  readonly isRefused?: boolean;
  /** Only begun: somebody has gone into the cell, and may have changed nothing there. */
  readonly isBegun?: boolean;
  readonly onUndone?: () => void;
}

/** A step that was done, with the columns that there were then. */
interface DoneStep extends Step {
  readonly columns: Columns;
}

/** Those that are shown, in their order. */
interface Columns {
  readonly types: string;
  /** Their names, and how they write numbers and dates. */
  readonly looks: string;
  readonly options: readonly string[];
}

interface RowMove {
  readonly rowId: string;
  readonly toRowId: string;
}

/** What has become of a step that was turned back. */
interface Turned {
  /** The way back. */
  readonly back: Step;
  /** What has to wait until its field has its old type again. */
  readonly later: readonly KeptCell[];
  /** Somebody was told or asked, and it stays as it is. */
  readonly isRefused: boolean;
}

/** What has become of a paste. */
export interface Pasted {
  /** The first cell of those that were filled. */
  readonly first: CellContext | undefined;
  /** So many of them had to be left out. */
  readonly leftOut: number;
  /** Resolves when it is undone, which may never be. */
  readonly undone?: Promise<void>;
}

const longest = 100;

/**
 * What people have changed in a table's cells and rows, to be undone and redone. Everything is done in the order in which
 * it was asked for, however long the core takes.
 */
export class TableHistory {
  readonly #done: DoneStep[] = [];
  readonly #undone: DoneStep[] = [];
  readonly #cells: KeptCells;
  readonly #rows: KeptRows;

  constructor(private readonly database: DatabaseController) {
    this.#cells = new KeptCells(database);
    this.#rows = new KeptRows(database, this.#cells);
  }

  /** What was done before somebody left the table stays. */
  forget(): void {
    this.#done.length = 0;
    this.#undone.length = 0;
  }

  /** Called before somebody may change a cell, by whatever means. */
  begin(at: CellContext): void {
    void cellTurns().send(async () => {
      this.#add({ cells: [this.#cells.keep(at)], isBegun: true });
    });
  }

  /** The same for all cells of a row, whose page somebody opens. What they do there is undone at once. */
  beginRow(rowId: string): void {
    void cellTurns().send(async () => {
      this.#add({ cells: this.#rows.cellsOf(rowId), isBegun: true });
    });
  }

  empty(at: CellContext): Promise<void> {
    return cellTurns().hold(async (turns) => {
      const kept = this.#cells.keep(at);
      const reading = await runCommand(kept.before);
      const cell = this.#cells.find(at);
      if (reading.kind === 'failure' || !reading.value || !cell) return;
      const emptied = emptyCell(cell, reading.value.now, turns);
      if (emptied && (await runCommand(emptied)).kind === 'success') this.#add({ cells: [kept] });
    });
  }

  /**
   * Puts texts into the cells from this one on, row by row, each as if it were typed there, but the days and numbers of a
   * column in one way. Where there are no more rows, or `at` names none, new ones are made. The texts are asked for with the
   * types of the columns that they go into.
   */
  paste(
    at: Partial<CellContext>,
    textsFor: (types: readonly FieldType[]) => CellTexts | Promise<CellTexts>,
  ): Promise<Pasted> {
    return cellTurns().hold(async (turns) => {
      const { clarifyColumn } = await import('~/bridge/protocol/clarify_column.ts');
      const { rows, fields } = this.database.state;
      const shown = fields.filter(isVisible).map(({ field }) => field);
      const columns = shown.map(({ id }) => id);
      const firstRow = at.rowId ? rows.findIndex(({ rowId }) => rowId === at.rowId) : rows.length;
      const firstColumn = at.fieldId ? columns.indexOf(at.fieldId) : 0;
      if (firstRow < 0 || firstColumn < 0) return { first: undefined, leftOut: 0 };
      const texts = await textsFor(shown.slice(firstColumn).map(({ fieldType }) => fieldType));
      // A picture, or nothing.
      if (!texts.flat().some((text) => text.trim())) return { first: undefined, leftOut: 0 };
      const known = rows.slice(firstRow, firstRow + texts.length).map(({ rowId }) => rowId);
      const made = await this.#rows.make(texts.length - known.length);
      const rowIds = [...known, ...made];
      const clarify = shown
        .slice(firstColumn)
        .map((field, column) =>
          clarifyColumn(field, () => texts.map((line) => line[column] ?? ''), currentWriting()),
        );
      const wanted = texts.flatMap((line, row) =>
        line.map((written, column) => {
          const [rowId, fieldId] = [rowIds[row], columns[firstColumn + column]];
          const text = clarify[column]?.(written) ?? written;
          return { text, kept: rowId && fieldId ? this.#cells.keep({ rowId, fieldId }) : undefined };
        }),
      );
      const isOne = wanted.length === 1;
      /** Undefined where no text can go. */
      const put = async ({
        text,
        kept,
      }: (typeof wanted)[number]): Promise<CoreResult<unknown> | undefined> => {
        const reading = await kept?.before;
        const cell = kept && this.#cells.find(kept.at);
        if (reading?.kind === 'failure') return reading;
        if (!cell || !reading?.value) return undefined;
        const sent = putIntoCell(
          cell,
          text,
          reading.value.now,
          this.#namesOptions(cell) ? turns : new Turns(),
        );
        return sent && isOne ? runCommand(sent) : sent;
      };
      // An option that one cell brings is there for the others that name it.
      const firstWith = new Map<string, ReturnType<typeof put>>();
      const results = await Promise.all(
        wanted.map((cell) => {
          const key = `${cell.kept?.at.fieldId} ${cell.text}`;
          const first = firstWith.get(key);
          const result = first ? first.then(() => put(cell)) : put(cell);
          if (!first) firstWith.set(key, result);
          return result;
        }),
      );
      const taken = results.map((result) => result?.kind === 'success');
      // Nothing is wrong with the texts then.
      const unsaved = results.find(
        (result) => result?.kind === 'failure' && mayWorkLater(result.failure.code),
      );
      if (unsaved && !isOne) await runCommand(Promise.resolve(unsaved));
      const cells = wanted.flatMap(({ kept }, index) => (kept && taken[index] ? [kept] : []));
      const isRefused = cells.length === 0 && made.length === 0;
      let onUndone = () => {};
      const undone = new Promise<void>((resolve) => {
        onUndone = resolve;
      });
      // What was refused can still be taken back, which changes nothing.
      this.#add({
        cells: isRefused ? wanted.flatMap(({ kept }) => kept ?? []) : cells,
        came: made.map(newRow),
        isRefused,
        onUndone,
      });
      return {
        undone,
        first: wanted[0]?.kept?.at,
        // People were told in the core's own words of a single one, and of a store that takes nothing.
        leftOut:
          isOne || unsaved ? 0 : wanted.filter(({ text }, index) => text.trim() && !taken[index]).length,
      };
    });
  }

  /** Makes a row at the table's end. */
  createRow(): Promise<CoreResult<RowMetaPB>> {
    return cellTurns().hold(async () => {
      const created = await send('CreateRow', { viewId: this.database.viewId });
      if (created.kind === 'success') this.#add({ cells: [], came: [newRow(created.value.id)] });
      return created;
    });
  }

  duplicateRow(rowId: string): Promise<CoreResult<void>> {
    return cellTurns().hold(async () => {
      const { viewId, state } = this.database;
      const known = new Set(state.rows.map((row) => row.rowId));
      const copied = await send('DuplicateRow', { viewId, rowId });
      if (copied.kind === 'failure') return copied;
      const findCopy = () => {
        const { rows } = this.database.state;
        const behind = rows[rows.findIndex((row) => row.rowId === rowId) + 1];
        return behind && !known.has(behind.rowId) ? behind.rowId : undefined;
      };
      await comesTrue(this.database, () => findCopy() !== undefined);
      const copy = findCopy();
      if (copy) this.#add({ cells: [], came: [{ rowId: copy, cells: this.#rows.cellsOf(copy) }] });
      return copied;
    });
  }

  deleteRow(rowId: string): Promise<CoreResult<void>> {
    return cellTurns().hold(async () => {
      const kept = await this.#rows.keep(rowId);
      const deleted = await send('DeleteRow', { viewId: this.database.viewId, rowId });
      if (deleted.kind === 'success' && kept) this.#add({ cells: [], went: [kept] });
      return deleted;
    });
  }

  /** Puts a row in the place of another, at once on the screen. */
  moveRow(rowId: string, toRowId: string): Promise<CoreResult<void>> {
    const back = this.#wayBack({ rowId, toRowId });
    const moved = this.database.moveRow(rowId, toRowId);
    return cellTurns().hold(async () => {
      const result = await moved;
      if (result.kind === 'success' && back) this.#add({ cells: [], moved: back });
      return result;
    });
  }

  /** Answers with a cell that has changed by it. Undefined when there is nothing to show. */
  readonly undo = (): Promise<CellContext | undefined> =>
    cellTurns().hold(async () => {
      await this.#endBegun();
      if (this.#stopsAtColumns()) return undefined;
      return this.#turnLast(this.#done, this.#undone);
    });

  readonly redo = (): Promise<CellContext | undefined> =>
    cellTurns().hold(async () => {
      await this.#endBegun();
      return this.#turnLast(this.#undone, this.#done);
    });

  #add(step: Step): void {
    this.#done.push({ ...step, columns: this.#columns() });
    if (this.#done.length > longest) this.#done.shift();
    if (!step.isBegun && !step.isRefused) this.#undone.length = 0;
  }

  /**
   * Columns are changed past this history. Whoever has just done that means nothing that was there before, unless they
   * go on when they know.
   */
  #stopsAtColumns(): boolean {
    const columns = this.#columns();
    const last = this.#done.at(-1);
    if (!last) return false;
    const { types, looks, options } = last.columns;
    const isSame = types === columns.types && options.every((option) => columns.options.includes(option));
    // A name or a format changes nothing that cells hold. One cell is seen to come back, but a whole sheet would be gone.
    if (isSame && (looks === columns.looks || last.cells.length === 1)) return false;
    this.#done.splice(0, this.#done.length, ...this.#done.map((step) => ({ ...step, columns })));
    showMessage(t('grid.undo.isPastProperties'), { lines: 4 });
    return true;
  }

  #columns(): Columns {
    const shown = this.database.state.fields.filter(isVisible).map(({ field }) => field);
    const hasFormat = ({ fieldType }: FieldPB) =>
      fieldType === FieldType.Number || fieldType === FieldType.DateTime;
    return {
      types: shown.map(({ id, fieldType }) => `${id} ${fieldType}`).join(),
      looks: shown
        .map((field) => `${field.name} ${hasFormat(field) ? field.typeOptionData.join() : ''}`)
        .join(),
      // New ones come with what is typed.
      options: shown
        .flatMap((field) => readTypeOption(field, ...selectTypes)?.options ?? [])
        .map(({ id, name }) => `${id} ${name}`),
    };
  }

  /** Forgets what was begun and has changed nothing. Over what has changed something nothing is redone. */
  async #endBegun(): Promise<void> {
    const steps = [...this.#done];
    const known = await Promise.all(
      steps.map(async (step, index) => {
        if (!step.isBegun) return step;
        const later = steps
          .slice(index + 1)
          .flatMap(({ cells, went = [] }) => [...cells, ...went.flatMap((row) => row.cells)]);
        const became = await Promise.all(step.cells.map((cell) => this.#whatBecameOf(cell, later)));
        const cells = step.cells.filter((_, cell) => became[cell] !== 'same');
        if (cells.length === 0) return undefined;
        return became.includes('changed') ? { ...step, cells, isBegun: false } : step;
      }),
    );
    if (known.some((step, index) => step && step !== steps[index])) this.#undone.length = 0;
    this.#done.splice(0, steps.length, ...known.filter((step) => step !== undefined));
  }

  /** unsure: of another type it may be again what it was, and what was refused may be mended. */
  async #whatBecameOf(cell: KeptCell, later: readonly KeptCell[]): Promise<'same' | 'changed' | 'unsure'> {
    const present = this.#cells.present(cell.at);
    const next =
      later.find(({ at }) => equals(this.#cells.present(at), present)) ?? this.#cells.keep(cell.at);
    const [before, after] = [contentIn(await cell.before), contentIn(await next.before)];
    if (before && after && before.fieldType !== after.fieldType) return 'unsure';
    if (before && after && !equals(before, after)) return 'changed';
    return this.#isRefused(cell) ? 'unsure' : 'same';
  }

  #isRefused({ at }: KeptCell): boolean {
    const cell = this.#cells.find(at);
    return cell !== undefined && keptWords(textPlaceOf(cell))?.isRefused === true;
  }

  /** Turns back the last step that still can be, and puts what undoes that on the other pile. */
  async #turnLast(from: DoneStep[], to: DoneStep[]): Promise<CellContext | undefined> {
    for (let index = from.length - 1; index >= 0; index--) {
      const step = from[index]!;
      const refused = step.cells.find((cell) => this.#isRefused(cell));
      if (refused) takeBackRefused(textPlaceOf(this.#cells.find(refused.at)!));
      if (refused || step.isRefused) {
        step.onUndone?.();
        const others = step.isRefused ? [] : step.cells.filter((cell) => cell !== refused);
        from.splice(index, 1, ...(others.length > 0 ? [{ ...step, cells: others }] : []));
        return this.#placeOf(refused ?? step.cells[0]);
      }
      const turned = await this.#turn(step);
      if (!turned) return undefined;
      step.onUndone?.();
      from.splice(
        index,
        1,
        ...(turned.later.length > 0 ? [{ cells: turned.later, columns: step.columns }] : []),
      );
      const { cells, came, went, moved } = turned.back;
      if (cells.length > 0 || came?.length || went?.length || moved)
        to.push({ ...turned.back, columns: this.#columns() });
      // Who was told that it can't be done means nothing that was there before.
      else if (!turned.isRefused) continue;
      const row = moved?.rowId ?? came?.[0]?.rowId ?? (turned.isRefused && step.came?.[0]?.rowId);
      return this.#placeOf(cells[0] ?? step.cells[0]) ?? (row ? this.#nameOf(row) : undefined);
    }
    return undefined;
  }

  /** Undefined, and nothing has changed, when the core can't be asked. */
  async #turn(step: Step): Promise<Turned | undefined> {
    const { went = [] } = step;
    const came = await this.#rows.bringBack(went);
    // People were told why. What the rows held stays for the next try.
    if (went.length > 0 && came.length === 0) return undefined;
    const ofRows = came.flatMap(({ cells }) => cells);
    const cells = await Promise.all(
      [...ofRows, ...step.cells].map(async (kept) => {
        const present = this.#cells.keep(kept.at);
        const [before, now] = await Promise.all([kept.before, present.before]);
        return { kept, present, before, now };
      }),
    );
    const unreadable = cells.find(({ now }) => now.kind === 'failure');
    if (unreadable) {
      await runCommand(Promise.resolve(unreadable.now));
      return undefined;
    }
    const turned = await Promise.all(
      cells.map(async ({ kept, present, before, now }) => {
        const cell = this.#cells.find(kept.at);
        const content = contentIn(before);
        if (!cell || !content || now.kind === 'failure' || !now.value) return {};
        if (now.value.now.fieldType !== content.fieldType) return { later: kept };
        const sent = giveBack(cell, content, now.value.now, new Turns());
        if (!sent) return {};
        if ((await runCommand(sent)).kind === 'failure') return { isRefused: true };
        // What a row has brought goes with it.
        return ofRows.includes(kept) ? {} : { back: present };
      }),
    );
    const taken = await this.#takeAway(step);
    const moved = step.moved && (await this.#move(step.moved));
    return {
      back: {
        cells: turned.flatMap(({ back }) => back ?? []),
        came,
        went: taken.rows,
        moved: moved === 'refused' ? undefined : moved,
      },
      later: turned.flatMap(({ later }) => later ?? []),
      isRefused: turned.some(({ isRefused }) => isRefused) || taken.areSomeLeft || moved === 'refused',
    };
  }

  /**
   * Somebody may have written there meanwhile, elsewhere than in this table: such rows stay. Of a single one people are
   * asked, as of any row that they delete.
   */
  async #takeAway({ cells, came = [] }: Step): Promise<{ rows: GoneRow[]; areSomeLeft: boolean }> {
    const ids = came.map(({ rowId }) => rowId);
    const isOne = cells.length === 0 && came.length === 1;
    const taken = await Promise.all(
      came.map(async (row) => {
        const kept = await this.#rows.keep(row.rowId, ids);
        if (!kept) return 'gone';
        const mayGo =
          (await this.#rows.isUntouched(row, kept)) ||
          (isOne && (await mayDelete(this.database, kept.rowId)));
        return mayGo && (await this.#rows.takeAway(kept)) ? kept : 'left';
      }),
    );
    return {
      rows: taken.filter((row) => typeof row === 'object'),
      areSomeLeft: taken.includes('left'),
    };
  }

  /** Answers with the way back. Undefined when one of the rows is gone. */
  async #move(move: RowMove): Promise<RowMove | 'refused' | undefined> {
    const rowId = this.#cells.presentRow(move.rowId);
    const toRowId = this.#cells.presentRow(move.toRowId);
    const back = this.#wayBack({ rowId, toRowId });
    if (!back) return undefined;
    return (await this.database.moveRow(rowId, toRowId)).kind === 'success' ? back : 'refused';
  }

  /** What puts a row back after this move. */
  #wayBack({ rowId, toRowId }: RowMove): RowMove | undefined {
    const { rows } = this.database.state;
    const indexOf = (id: string) => rows.findIndex((row) => row.rowId === id);
    const [from, to] = [indexOf(rowId), indexOf(toRowId)];
    const neighbour = from < 0 || to < 0 ? undefined : rows[from + Math.sign(to - from)];
    return neighbour && from !== to ? { rowId, toRowId: neighbour.rowId } : undefined;
  }

  /** Then a cell may make what the next one names. All others are changed side by side. */
  #namesOptions({ field }: StoredCell): boolean {
    const { fieldType } = field.field;
    return fieldType === FieldType.SingleSelect || fieldType === FieldType.MultiSelect;
  }

  #placeOf(kept: KeptCell | undefined): CellContext | undefined {
    return kept && this.#cells.present(kept.at);
  }

  #nameOf(rowId: string): CellContext | undefined {
    const first = this.database.state.fields.find(isVisible);
    return first && this.#cells.present({ rowId, fieldId: first.field.id });
  }
}

const histories = new WeakMap<DatabaseController, TableHistory>();

/** Of all who show the same view, and of the pages of its rows. */
export function historyOf(database: DatabaseController): TableHistory {
  const history = histories.get(database) ?? new TableHistory(database);
  histories.set(database, history);
  return history;
}

const newRow = (rowId: string): NewRow => ({ rowId, cells: [] });
