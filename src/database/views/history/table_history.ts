import { services } from '~/base/services.ts';
import { type CoreResult, send } from '~/bridge/dispatch.ts';
import type { NewRowPlace } from '~/bridge/unsaved/stored_texts.ts';
import { askWhile } from '~/platform/ask_before_closing.ts';
import { keptWords, takeBackRefused } from '~/ui_kit/draft_text_field/draft.ts';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { sayLoading } from '~/ui_kit/message_bar/say_loading.ts';
import { t } from '~/ui_kit/translations/index.ts';
import type { RowMetaPB } from '~proto/row_pb.ts';
import { textPlaceOf } from '../../cells/ids_of_cell.ts';
import type { CellContext } from '../../core/cells/cell_mem_cache.ts';
import { type CellChange, cellTurns, type Turns } from '../../core/cells/cell_turns.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import { isVisible } from '../../core/fields/field_info.ts';
import { openDatabasesKey } from '../../core/open_databases.ts';
import { comesTrue } from '../row/has_row.ts';
import { tellFirst, wayBackOf } from './changed_rows.ts';
import { type Columns, columnsOf, holdTheSame } from './columns.ts';
import { findCell, giveBackRefused, keepCell } from './kept_cells.ts';
import { DoneStep, keyOf, Step } from './step.ts';
import { turnBack } from './turn_back.ts';

const longest = 100;

/** Those that keep steps at the moment. */
const following = new Set<TableHistory>();

/**
 * The steps in which people have changed a table's cells and rows, to be undone and redone. Of cells it hears by itself:
 * whatever changes them says so (`cell_turns.ts`), and all that is done in one held turn is one step. Rows are made, copied,
 * deleted and moved here. The other views of the table hear of those that come and go.
 */
export class TableHistory {
  readonly #done: DoneStep[] = [];
  readonly #undone: DoneStep[] = [];
  /** Changes that the core hasn't answered yet. */
  readonly #underWay = new Set<Promise<unknown>>();
  #followers = 0;
  #stopFollowing = () => {};

  constructor(private readonly database: DatabaseController) {}

  /** From now on steps are kept, until the function that it returns is called. What was done before that stays. */
  follow(): () => void {
    this.#followers += 1;
    if (this.#followers === 1) this.#stopFollowing = cellTurns().follow(this.#keepChange);
    following.add(this);
    return () => {
      this.#followers -= 1;
      if (this.#followers > 0) return;
      this.#stopFollowing();
      following.delete(this);
      this.#done.length = 0;
      this.#undone.length = 0;
    };
  }

  /**
   * The same, while the view stays open, whoever looks at it: a closed one would no longer know which columns and rows
   * there are.
   */
  keep(): () => void {
    const letGo = services.get(openDatabasesKey).hold(this.database.viewId);
    const endFollowing = this.follow();
    return () => {
      endFollowing();
      letGo();
    };
  }

  get #isFollowing(): boolean {
    return this.#followers > 0;
  }

  /** Whether a row that is deleted now can come back: in this view, or in another one of the table. */
  get keepsRows(): boolean {
    return this.#ofTable.length > 0;
  }

  /** Rows come and go in all views of the table. */
  get #ofTable(): readonly TableHistory[] {
    const { viewId, state } = this.database;
    return [...following].filter((history) => history.#isOfTable(viewId, state.fields[0]?.field.id));
  }

  /** Makes a row: an empty one at the table's end, unless `row` says otherwise. */
  createRow(row?: NewRowPlace): Promise<CoreResult<RowMetaPB>> {
    return cellTurns().hold((turns) => this.#createRow(turns, row));
  }

  /** The same for several that belong to the step of these turns. Answers with their ids. */
  async createRows(count: number, turns: Turns): Promise<string[]> {
    const sent = Array.from({ length: Math.max(0, count) }, () => this.#createRow(turns));
    const created = await Promise.all(sent);
    await tellFirst(created);
    return created.flatMap((row) => (row.kind === 'success' ? row.value.id : []));
  }

  async #createRow(turns: Turns, row?: NewRowPlace): Promise<CoreResult<RowMetaPB>> {
    const created = await send('CreateRow', { ...row, viewId: this.database.viewId });
    if (created.kind === 'success') {
      const { id: rowId } = created.value;
      this.#addToTable(turns, ({ came }) => came.set(rowId, { rowId, hasNotes: false }));
    }
    return created;
  }

  duplicateRow(rowId: string): Promise<CoreResult<void>> {
    return cellTurns().hold(async (turns) => {
      const { viewId, state } = this.database;
      const known = new Set(state.rows.map((row) => row.rowId));
      const copied = await send('DuplicateRow', { viewId, rowId });
      if (copied.kind === 'failure') return copied;
      const findCopy = () => {
        const { rows } = this.database.state;
        const behind = rows[rows.findIndex((row) => row.rowId === rowId) + 1];
        return behind && !known.has(behind.rowId) ? behind : undefined;
      };
      await comesTrue(this.database, () => findCopy() !== undefined);
      const copy = findCopy();
      if (copy) {
        const row = { rowId: copy.rowId, hasNotes: !copy.rowMeta.isDocumentEmpty };
        this.#addToTable(turns, ({ came }) => came.set(row.rowId, row));
      }
      return copied;
    });
  }

  deleteRow(rowId: string): Promise<CoreResult<void>> {
    return cellTurns().hold(async (turns) => {
      const deleted = await send('DeleteRow', { viewId: this.database.viewId, rowId });
      if (deleted.kind === 'success') this.#addToTable(turns, ({ went }) => went.push(rowId));
      return deleted;
    });
  }

  /** Puts a row in the place of another, at once on the screen. */
  moveRow(rowId: string, toRowId: string): Promise<CoreResult<void>> {
    const back = wayBackOf(this.database, { rowId, toRowId });
    const moved = this.database.moveRow(rowId, toRowId);
    return cellTurns().hold(async (turns) => {
      const result = await moved;
      if (result.kind === 'success' && back) {
        this.#add(turns, (step) => {
          step.moved = back;
        });
      }
      return result;
    });
  }

  /**
   * Resolves when the step of these turns is undone, which may never be. The undo ends there, and doesn't go on to the
   * step before, also when the core has taken nothing of this one.
   */
  whenUndone(turns: Turns): Promise<void> {
    return new Promise((resolve) => this.#stepOf(turns.step)?.onUndone.push(resolve));
  }

  /** Answers with a cell that has changed by it. Undefined when there is nothing to show. */
  readonly undo = (): Promise<CellContext | undefined> =>
    this.#turn(() => (this.#stopsAtColumns() ? undefined : this.#turnLast(this.#done, this.#undone)));

  readonly redo = (): Promise<CellContext | undefined> =>
    this.#turn(() => this.#turnLast(this.#undone, this.#done));

  /** A sheet takes a while. It is turned back to its end, wherever people go meanwhile. */
  #turn(turn: () => Promise<CellContext | undefined> | undefined): Promise<CellContext | undefined> {
    const release = this.keep();
    const turned = cellTurns().hold(async () => {
      await Promise.all(this.#underWay);
      return turn();
    });
    return sayLoading(askWhile(turned)).finally(release);
  }

  readonly #keepChange = ({ cell, step: id, replaced, isTaken }: CellChange): void => {
    const done = this.#isOfTable(cell.viewId, cell.fieldId) && this.#stepOf(id);
    if (!done) return;
    const { step } = done;
    const key = keyOf(cell);
    if (!step.came.has(cell.rowId) && !step.cells.has(key))
      step.cells.set(key, keepCell(this.database, cell, replaced));
    const underWay = isTaken.then((isTaken) => {
      this.#underWay.delete(underWay);
      if (isTaken) this.#take(done);
    });
    this.#underWay.add(underWay);
  };

  /** Whether a view shows the same table, of which this is a column. */
  #isOfTable(viewId: string, fieldId?: string): boolean {
    const { database } = this;
    return viewId === database.viewId || database.state.fields.some(({ field }) => field.id === fieldId);
  }

  #addToTable(turns: Turns, change: (step: Step) => void): void {
    for (const history of this.#ofTable) history.#add(turns, change);
  }

  #add(turns: Turns, change: (step: Step) => void): void {
    const done = this.#stepOf(turns.step);
    if (!done) return;
    change(done.step);
    this.#take(done);
  }

  #take(done: DoneStep): void {
    done.isTaken = true;
    // A new change ends what can be redone.
    this.#undone.length = 0;
  }

  /** The step with this id, or a new one. Undefined while no steps are kept. */
  #stepOf(id = Symbol()): DoneStep | undefined {
    if (!this.#isFollowing) return undefined;
    const last = this.#done.at(-1);
    if (last?.id === id) return last;
    const step = new DoneStep(id, columnsOf(this.database));
    this.#done.push(step);
    if (this.#done.length > longest) this.#done.shift();
    return step;
  }

  /** This history doesn't have changes of columns. The first Ctrl+Z after one only says so; the next one undoes. */
  #stopsAtColumns(): boolean {
    const last = this.#done.at(-1);
    if (!last) return false;
    const columns = columnsOf(this.database);
    const isKnown = (then: Columns) =>
      // After a mere new name or format, a step of one cell is undone at once, as people see what comes back.
      holdTheSame(then, columns) && (then.looks === columns.looks || last.step.cells.size === 1);
    if (isKnown(last.columns) || (last.toldOf && isKnown(last.toldOf))) return false;
    for (const step of this.#done) step.toldOf = columns;
    showMessage(t('grid.undo.isPastProperties'), { lines: 4, isAtOnce: true });
    return true;
  }

  /** Turns back the last step that still can be, and puts what undoes that on the other pile. */
  async #turnLast(from: DoneStep[], to: DoneStep[]): Promise<CellContext | undefined> {
    for (let last = from.at(-1); last; last = from.at(-1)) {
      if (from === this.#done) {
        const words = this.#takeBackRefused(last.step, true);
        if (!words.isEmpty) {
          to.push(this.#turnedBack(words));
          if (!last.isTaken) {
            from.pop();
            for (const tell of last.onUndone) tell();
            await this.#giveBackRefused(last.step, words);
          }
          return this.#placeOf(words, last.step);
        }
      }
      const turned = await turnBack(this.database, last.step);
      if (turned.type === 'stays') return undefined;
      from.pop();
      for (const tell of last.onUndone) tell();
      const { back } = turned;
      if (!back.isEmpty) to.push(this.#turnedBack(back));
      // A step that is done again lies over them.
      const stood = this.#takeBackRefused(last.step, !last.isTaken);
      const hasWords = last.isTaken && (await this.#giveBackRefused(last.step, back, stood));
      const isRefused = !last.isTaken && last.onUndone.length > 0;
      if (!back.isEmpty || turned.isIncomplete || isRefused || hasWords)
        return this.#placeOf(back, last.step);
    }
    return undefined;
  }

  /** A step that leads back to where people were. */
  #turnedBack(step: Step): DoneStep {
    const done = new DoneStep(Symbol(), columnsOf(this.database), step);
    done.isTaken = true;
    return done;
  }

  /**
   * Takes back words that the core has refused, and that still stand in their cells. Answers with the way back to them.
   * With `onlyNew`, those that stood there before the step stay.
   */
  #takeBackRefused({ cells }: Step, onlyNew = false): Step {
    const back = new Step();
    for (const [key, { at, refused }] of cells) {
      const cell = findCell(this.database, at);
      if (!cell) continue;
      const words = keptWords(textPlaceOf(cell));
      if (!words?.isRefused || (onlyNew && words.left === refused)) continue;
      back.cells.set(key, keepCell(this.database, at));
      takeBackRefused(textPlaceOf(cell));
    }
    return back;
  }

  /** What was written over such words was undone. Answers whether there are any that haven't stood there until now. */
  async #giveBackRefused({ cells }: Step, back: Step, stood?: Step): Promise<boolean> {
    const given = [...cells].map(async ([key, cell]) => {
      const isGiven = await giveBackRefused(this.database, cell, back.cells.get(key));
      return isGiven && stood?.cells.get(key)?.refused !== cell.refused;
    });
    return (await Promise.all(given)).includes(true);
  }

  #placeOf(back: Step, step: Step): CellContext | undefined {
    const [cell] = [...back.cells.values(), ...step.cells.values()];
    const rowId = back.moved?.rowId ?? [...back.came.keys()].at(-1) ?? [...step.came.keys()][0];
    const first = this.database.state.fields.find(isVisible);
    return cell?.at ?? (rowId && first ? { rowId, fieldId: first.field.id } : undefined);
  }
}

const histories = new WeakMap<DatabaseController, TableHistory>();

/** Shared by all that show the same view, and by the pages of its rows. */
export function historyOf(database: DatabaseController): TableHistory {
  const history = histories.get(database) ?? new TableHistory(database);
  histories.set(database, history);
  return history;
}
