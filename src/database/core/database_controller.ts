import { Broadcast } from '~/base/broadcast.ts';
import { type CoreResult, send } from '~/bridge/dispatch.ts';
import { listen } from '~/bridge/notifications.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { pageKindOf } from '~/workspace/pages/page_kinds.ts';
import { CellMemCache } from './cells/cell_mem_cache.ts';
import { cellTurns } from './cells/cell_turns.ts';
import { type Change, ChangeQueue } from './change_queue.ts';
import { type DatabaseState, nothingShown } from './database_state.ts';
import type { EventMove } from './events/event_list.ts';
import { followView } from './follow_view.ts';
import type { CardMove } from './groups/group_list.ts';
import { readView } from './read_view.ts';
import {
  groupsWithMoves,
  type Move,
  moveOfCard,
  noData,
  stateOf,
  type ViewData,
  withMove,
  without,
  withoutMove,
} from './view_data.ts';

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
    const stops = [
      followView(this.viewId, queue, () => this.#data.layout),
      this.cells.follow(),
      this.#followLayout(),
    ];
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
    return this.#move({ id: fromRowId, targetId: toRowId }, sent);
  }

  /** Puts a field in the place of another. */
  moveField(fromFieldId: string, toFieldId: string): Promise<CoreResult<void>> {
    const sent = send('MoveField', { viewId: this.viewId, fromFieldId, toFieldId });
    return this.#move({ id: fromFieldId, targetId: toFieldId }, sent);
  }

  /** Puts a column of a board in the place of another. The core reports nothing of it: the new order stays. */
  moveGroup(fromGroupId: string, toGroupId: string): Promise<CoreResult<void>> {
    const sent = send('MoveGroup', { viewId: this.viewId, fromGroupId, toGroupId });
    const move = { id: fromGroupId, targetId: toGroupId };
    return this.#move(move, sent, (data) => ({ ...data, groups: groupsWithMoves(data.groups, [move]) }));
  }

  /**
   * Puts a card of a board in the place of another one, or behind all cards of a group. In its own group it must
   * have a target.
   */
  moveCard({ toRowId, ...card }: CardMove & { toRowId: string | undefined }): Promise<CoreResult<void>> {
    const { rowId: fromRowId, fromGroupId, toGroupId } = card;
    const { groups } = this.#state;
    const move = moveOfCard(groups, card, toRowId);
    const request = () =>
      send('MoveGroupRow', { viewId: this.viewId, fromRowId, fromGroupId, toGroupId, toRowId });
    const { fieldId = '' } = groups.find(({ groupId }) => groupId === toGroupId) ?? {};
    const isChanged = fromGroupId !== toGroupId;
    return this.#showWhileSent(
      isChanged
        ? cellTurns().change({ viewId: this.viewId, rowId: fromRowId, fieldId }, request)
        : cellTurns().send(request),
      (data) => ({ ...withMove(data, move), cardMoves: [...data.cardMoves, card] }),
      (data) => ({ ...withoutMove(data, move), cardMoves: without(data.cardMoves, card) }),
    );
  }

  /** Puts an event of a calendar on another day. `sent` changes its date. */
  moveEvent(move: EventMove, sent: Promise<CoreResult<void>>): Promise<CoreResult<void>> {
    return this.#showWhileSent(
      sent,
      (data) => ({ ...data, eventMoves: [...data.eventMoves, move] }),
      (data) => ({ ...data, eventMoves: without(data.eventMoves, move) }),
    );
  }

  #move(
    move: Move,
    sent: Promise<CoreResult<void>>,
    /** What is known once the core has done it, where it reports nothing. */
    done: Change<ViewData> = (data) => data,
  ): Promise<CoreResult<void>> {
    return this.#showWhileSent(
      sent,
      (data) => withMove(data, move),
      (data, isDone) => withoutMove(isDone ? done(data) : data, move),
    );
  }

  /** Shows a change as done while it is on its way to the core. `end` takes it back: what the core reported stays. */
  async #showWhileSent(
    sent: Promise<CoreResult<void>>,
    begin: Change<ViewData>,
    end: (data: ViewData, isDone: boolean) => ViewData,
  ): Promise<CoreResult<void>> {
    const queue = this.#queue;
    this.#apply(begin);
    const result = await runCommand(sent);
    queue.add(() => (data) => end(data, result.kind === 'success'));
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
