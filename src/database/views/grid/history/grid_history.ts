import { equals } from '~/base/equals.ts';
import { makeSuccess } from '~/base/result.ts';
import { type CoreResult, send, sendAndRead } from '~/bridge/dispatch.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { keptWords, takeBackRefused } from '~/ui_kit/draft_text_field/draft.ts';
import { currentWriting } from '~/ui_kit/translations/index.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import {
  emptyCell,
  giveBack,
  type KeptContent,
  keepContent,
  putIntoCell,
} from '../../../cells/cell_contents.ts';
import type { StoredCell } from '../../../cells/cell_kind.ts';
import { textPlaceOf } from '../../../cells/ids_of_cell.ts';
import type { CellData } from '../../../core/cells/cell_data.ts';
import { type CellContext, readCell } from '../../../core/cells/cell_mem_cache.ts';
import { cellTurns, Turns } from '../../../core/cells/cell_turns.ts';
import type { DatabaseController } from '../../../core/database_controller.ts';
import { isVisible } from '../../../core/fields/field_info.ts';
import { readRow } from '../../row/read_row.ts';
import type { CellTexts } from '../clipboard/pasted_texts.ts';

/** What a cell holds at some moment. Undefined for one that is gone. */
type Reading = { readonly now: CellData; readonly content: KeptContent } | undefined;

interface KeptCell {
  readonly at: CellContext;
  readonly before: Promise<CoreResult<Reading>>;
}

/** What is undone at once. */
interface Step {
  readonly cells: readonly KeptCell[];
  /** Rows that came with it, and go with it. */
  readonly rows: readonly string[];
  /** The core has taken nothing of it. Who undoes it means nothing that was there before. */
  readonly isRefused?: boolean;
  /** Only begun: somebody has gone into the cell, and may have changed nothing there. */
  readonly isBegun?: boolean;
  readonly onUndone?: () => void;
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
 * What people have changed in a grid's cells, to be undone and redone. Everything is done in the order in which it was
 * asked for, however long the core takes.
 */
export class GridHistory {
  readonly #done: Step[] = [];
  readonly #undone: Step[] = [];
  /** The rows that stand for deleted ones since their step was redone. */
  readonly #madeAnew = new Map<string, string>();

  constructor(private readonly database: DatabaseController) {}

  /** Called before somebody may change a cell, by whatever means. */
  begin(at: CellContext): void {
    void cellTurns().send(async () => {
      this.#add({ cells: [this.#keep(at)], rows: [], isBegun: true });
    });
  }

  empty(at: CellContext): Promise<void> {
    return cellTurns().hold(async (turns) => {
      const kept = this.#keep(at);
      const reading = await runCommand(kept.before);
      const cell = this.#find(at);
      if (reading.kind === 'failure' || !reading.value || !cell) return;
      const emptied = emptyCell(cell, reading.value.now, turns);
      if (emptied && (await runCommand(emptied)).kind === 'success') this.#add({ cells: [kept], rows: [] });
    });
  }

  /**
   * Puts texts into the cells from this one on, row by row, each as if it were typed there, but the days and numbers of a
   * column in one way. Where there are no more rows, or `at` is undefined, new ones are made.
   */
  paste(at: CellContext | undefined, pasted: CellTexts | Promise<CellTexts>): Promise<Pasted> {
    return cellTurns().hold(async (turns) => {
      const [texts, { clarifyColumn }] = await Promise.all([
        pasted,
        import('~/bridge/protocol/clarify_column.ts'),
      ]);
      // A picture, or nothing.
      if (!texts.flat().some((text) => text.trim())) return { first: undefined, leftOut: 0 };
      const { rows, fields } = this.database.state;
      const shown = fields.filter(isVisible).map(({ field }) => field);
      const columns = shown.map(({ id }) => id);
      const firstRow = at ? rows.findIndex(({ rowId }) => rowId === at.rowId) : rows.length;
      const firstColumn = at ? columns.indexOf(at.fieldId) : 0;
      if (firstRow < 0 || firstColumn < 0) return { first: undefined, leftOut: 0 };
      const known = rows.slice(firstRow, firstRow + texts.length).map(({ rowId }) => rowId);
      const made = await this.#makeRows(texts.length - known.length);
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
          return { text, kept: rowId && fieldId ? this.#keep({ rowId, fieldId }) : undefined };
        }),
      );
      const isOne = wanted.length === 1;
      const put = async ({ text, kept }: (typeof wanted)[number]) => {
        const reading = await kept?.before;
        const cell = kept && this.#find(kept.at);
        if (!cell || reading?.kind !== 'success' || !reading.value) return false;
        const sent = putIntoCell(
          cell,
          text,
          reading.value.now,
          this.#namesOptions(cell) ? turns : new Turns(),
        );
        return sent !== undefined && (await (isOne ? runCommand(sent) : sent)).kind === 'success';
      };
      // An option that one cell brings is there for the others that name it.
      const firstWith = new Map<string, Promise<boolean>>();
      const taken = await Promise.all(
        wanted.map((cell) => {
          const key = `${cell.kept?.at.fieldId} ${cell.text}`;
          const first = firstWith.get(key);
          const isTaken = first ? first.then(() => put(cell)) : put(cell);
          if (!first) firstWith.set(key, isTaken);
          return isTaken;
        }),
      );
      const cells = wanted.flatMap(({ kept }, index) => (kept && taken[index] ? [kept] : []));
      const isRefused = cells.length === 0 && made.length === 0;
      let onUndone = () => {};
      const undone = new Promise<void>((resolve) => {
        onUndone = resolve;
      });
      // What was refused can still be taken back, which changes nothing.
      this.#add({
        cells: isRefused ? wanted.flatMap(({ kept }) => kept ?? []) : cells,
        rows: made,
        isRefused,
        onUndone,
      });
      return {
        undone,
        first: wanted[0]?.kept?.at,
        // A single one was told of in the core's own words.
        leftOut: isOne ? 0 : wanted.filter(({ text }, index) => text.trim() && !taken[index]).length,
      };
    });
  }

  /** Answers with a cell that has changed by it. Undefined when there is nothing to undo. */
  readonly undo = (): Promise<CellContext | undefined> =>
    cellTurns().hold(async () => {
      await this.#endBegun();
      return this.#turnLast(this.#done, this.#undone);
    });

  readonly redo = (): Promise<CellContext | undefined> =>
    cellTurns().hold(async () => {
      await this.#endBegun();
      return this.#turnLast(this.#undone, this.#done);
    });

  #add(step: Step): void {
    this.#done.push(step);
    if (this.#done.length > longest) this.#done.shift();
    if (!step.isBegun && !step.isRefused) this.#undone.length = 0;
  }

  /** Forgets what was begun and has changed nothing. Over what has changed something nothing is redone. */
  async #endBegun(): Promise<void> {
    const steps = [...this.#done];
    const known = await Promise.all(
      steps.map(async (step, index) => {
        const [cell] = step.cells;
        if (!step.isBegun || !cell) return step;
        const later = steps.slice(index + 1).flatMap(({ cells }) => cells);
        const next =
          later.find(({ at }) => equals(this.#present(at), this.#present(cell.at))) ?? this.#keep(cell.at);
        const [before, after] = [contentIn(await cell.before), contentIn(await next.before)];
        // Of another type it may be again what it was.
        if (before && after && before.fieldType !== after.fieldType) return step;
        if (before && after && !equals(before, after)) return { ...step, isBegun: false };
        return this.#isRefused(cell) ? step : undefined;
      }),
    );
    if (known.some((step, index) => step && step !== steps[index])) this.#undone.length = 0;
    this.#done.splice(0, steps.length, ...known.filter((step) => step !== undefined));
  }

  #isRefused({ at }: KeptCell): boolean {
    const cell = this.#find(at);
    return cell !== undefined && keptWords(textPlaceOf(cell))?.isRefused === true;
  }

  /** Turns back the last step that still can be, and puts what undoes that on the other pile. */
  async #turnLast(from: Step[], to: Step[]): Promise<CellContext | undefined> {
    for (let index = from.length - 1; index >= 0; index--) {
      const step = from[index]!;
      const refused = step.cells.find((cell) => this.#isRefused(cell));
      if (refused) takeBackRefused(textPlaceOf(this.#find(refused.at)!));
      if (refused || step.isRefused) {
        step.onUndone?.();
        from.splice(index, 1);
        return this.#placeOf(refused ?? step.cells[0]);
      }
      const turned = await this.#turn(step, from === this.#undone);
      if (!turned) return undefined;
      step.onUndone?.();
      from.splice(index, 1, ...(turned.later.length > 0 ? [{ cells: turned.later, rows: [] }] : []));
      const { cells, rows } = turned.back;
      if (cells.length > 0 || rows.length > 0) to.push(turned.back);
      // Who was told that it can't be done means nothing that was there before.
      else if (!turned.isRefused) continue;
      return this.#placeOf(cells[0] ?? step.cells[0]);
    }
    return undefined;
  }

  /**
   * `back` is the way back, `later` what has to wait until its field has its old type again. Undefined, and nothing has
   * changed, when the core can't be asked.
   */
  async #turn(
    step: Step,
    isRedone: boolean,
  ): Promise<{ back: Step; later: readonly KeptCell[]; isRefused: boolean } | undefined> {
    if (isRedone) await this.#makeRows(step.rows.length, step.rows);
    const cells = await Promise.all(
      step.cells.map(async (kept) => {
        const present = this.#keep(kept.at);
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
        const cell = this.#find(kept.at);
        const content = contentIn(before);
        if (!cell || !content || now.kind === 'failure' || !now.value) return {};
        if (now.value.now.fieldType !== content.fieldType) return { later: kept };
        const sent = giveBack(cell, content, now.value.now, new Turns());
        if (!sent) return {};
        return (await runCommand(sent)).kind === 'success' ? { back: present } : { isRefused: true };
      }),
    );
    const rows = isRedone ? step.rows : await this.#deleteRows(step.rows);
    return {
      back: { cells: turned.flatMap(({ back }) => back ?? []), rows },
      later: turned.flatMap(({ later }) => later ?? []),
      isRefused: turned.some(({ isRefused }) => isRefused),
    };
  }

  /** New rows at the table's end, also in the stead of some that are gone. */
  async #makeRows(count: number, insteadOf: readonly string[] = []): Promise<string[]> {
    const { viewId } = this.database;
    const made = await Promise.all(
      Array.from({ length: Math.max(0, count) }, () => send('CreateRow', { viewId })),
    );
    const refused = made.find(({ kind }) => kind === 'failure');
    if (refused) await runCommand(Promise.resolve(refused));
    const ids = made.flatMap((row) => (row.kind === 'success' ? [row.value.id] : []));
    ids.forEach((id, index) => {
      const old = insteadOf[index];
      if (old) this.#madeAnew.set(old, id);
    });
    return ids;
  }

  /** Somebody may have written there meanwhile: only empty ones go. */
  async #deleteRows(rows: readonly string[]): Promise<string[]> {
    const { viewId } = this.database;
    const gone = await Promise.all(
      rows.map(async (id) => {
        const { rowId } = this.#present({ rowId: id, fieldId: '' });
        const { isEmpty } = await readRow(this.database, rowId);
        return isEmpty && (await send('DeleteRow', { viewId, rowId })).kind === 'success';
      }),
    );
    return rows.filter((_, index) => gone[index]);
  }

  /** Then a cell may make what the next one names. All others are changed side by side. */
  #namesOptions({ field }: StoredCell): boolean {
    const { fieldType } = field.field;
    return fieldType === FieldType.SingleSelect || fieldType === FieldType.MultiSelect;
  }

  #keep(at: CellContext): KeptCell {
    return { at, before: this.#read(at) };
  }

  async #read(at: CellContext): Promise<CoreResult<Reading>> {
    const { viewId } = this.database;
    const answer = await sendAndRead(readCell, 'GetCell', { viewId, ...this.#present(at) });
    const cell = this.#find(at);
    if (answer.kind === 'failure') {
      return answer.failure.code === ErrorCode.RecordNotFound ? makeSuccess(undefined) : answer;
    }
    return makeSuccess(cell && { now: answer.value, content: keepContent(cell, answer.value) });
  }

  #find(at: CellContext): StoredCell | undefined {
    const { rowId, fieldId } = this.#present(at);
    const { database } = this;
    const field = database.state.fields.find(({ field }) => field.id === fieldId);
    return field && { database, field, row: { rowId } };
  }

  #placeOf(kept: KeptCell | undefined): CellContext | undefined {
    return kept && this.#present(kept.at);
  }

  /** Where the cell is now. */
  #present({ rowId, fieldId }: CellContext): CellContext {
    const anew = this.#madeAnew.get(rowId);
    return anew === undefined ? { rowId, fieldId } : this.#present({ rowId: anew, fieldId });
  }
}

const contentIn = (reading: CoreResult<Reading>): KeptContent | undefined =>
  reading.kind === 'success' ? reading.value?.content : undefined;
