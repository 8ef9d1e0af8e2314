import { Broadcast } from '~/base/broadcast.ts';
import { type CoreResult, send } from '~/bridge/dispatch.ts';
import { listen } from '~/bridge/notifications.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { pageKindOf } from '~/workspace/pages/page_kinds.ts';
import { CellMemCache } from './cells/cell_mem_cache.ts';
import { type Change, ChangeQueue } from './change_queue.ts';
import { type DatabaseState, nothingShown } from './database_state.ts';
import { followView } from './follow_view.ts';
import { readView } from './read_view.ts';
import { noData, stateOf, type ViewData, withMove, withoutMove } from './view_data.ts';

/**
 * One open view of a database: its fields, rows, groups and settings as the core last reported them.
 * Answers and notifications go through one queue, so that each change meets the state it was made for.
 */
export class DatabaseController {
  readonly cells: CellMemCache;
  readonly #changes = new Broadcast<void>();
  #data = noData;
  #state = nothingShown;
  #queue = new ChangeQueue<ViewData>(() => {});
  #stopFollowing = () => {};

  constructor(readonly viewId: string) {
    this.cells = new CellMemCache(viewId);
  }

  get state(): DatabaseState {
    return this.#state;
  }

  /** Calls back after each change of the state, until the function that it returns is called. */
  readonly subscribe = this.#changes.subscribe;

  /** Reads the view, and follows it from then on. The state tells of a failure; then it can be opened again. */
  readonly open = async (): Promise<CoreResult<void>> => {
    this.#reset();
    const queue = new ChangeQueue<ViewData>(this.#apply);
    this.#queue = queue;
    const stops = [followView(this.viewId, queue), this.cells.follow(), this.#followLayout()];
    this.#stopFollowing = () => {
      for (const stop of stops) stop();
    };
    const successOrFail = await readView(this.viewId, queue);
    queue.add(() => (data) => ({ ...data, loadingState: { type: 'finish', successOrFail } }));
    return successOrFail;
  };

  async close(): Promise<void> {
    this.#reset();
    await send('CloseView', { value: this.viewId });
  }

  /** Puts a row in the place of another. */
  moveRow(fromRowId: string, toRowId: string): Promise<CoreResult<void>> {
    const sent = send('MoveRow', { viewId: this.viewId, fromRowId, toRowId });
    return this.#move(fromRowId, toRowId, sent);
  }

  /** Puts a field in the place of another. */
  moveField(fromFieldId: string, toFieldId: string): Promise<CoreResult<void>> {
    const sent = send('MoveField', { viewId: this.viewId, fromFieldId, toFieldId });
    return this.#move(fromFieldId, toFieldId, sent);
  }

  async #move(id: string, targetId: string, sent: Promise<CoreResult<void>>): Promise<CoreResult<void>> {
    const queue = this.#queue;
    const move = { id, targetId };
    this.#apply((data) => withMove(data, move));
    const result = await runCommand(sent);
    queue.add(() => (data) => withoutMove(data, move));
    return result;
  }

  readonly #apply = (change: Change<ViewData>): void => {
    this.#data = change(this.#data);
    this.#state = stateOf(this.#data, this.#state);
    this.#changes.emit();
  };

  /** Another layout has groups and settings of its own. */
  #followLayout(): () => void {
    return listen(this.viewId, {
      DidUpdateView: (view) => {
        const { layout } = this.#data;
        if (view.kind === 'failure' || layout === undefined) return;
        if (pageKindOf(view.value).databaseLayout !== layout) void this.open();
      },
    });
  }

  #reset(): void {
    this.#stopFollowing();
    this.#stopFollowing = () => {};
    this.#queue.stop();
    this.cells.refresh(() => true);
    this.#apply(() => noData);
  }
}
