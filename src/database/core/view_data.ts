import { moveTo } from '~/base/move_to.ts';
import { type DatabaseState, nothingShown } from './database_state.ts';
import { type EventMove, withEventMoves } from './events/event_list.ts';
import { fieldInfosOf, filterInfosOf, noFields, sortInfosOf, type ViewFields } from './fields/view_fields.ts';
import { type CardMove, inOrderOf, withCardMoves } from './groups/group_list.ts';

/** What the core has reported of a view, and which moves are still on their way to it. */
export interface ViewData extends Omit<DatabaseState, 'fields' | 'filters' | 'sorts'> {
  readonly fields: ViewFields;
  readonly moves: readonly Move[];
  readonly cardMoves: readonly CardMove[];
  readonly eventMoves: readonly EventMove[];
}

/** A row, field or group that goes to another place: shown as done before the core has reported it. */
export interface Move {
  readonly id: string;
  readonly targetId: string;
  /** On which side of the target it goes; without one it takes the target's place. */
  readonly side?: 'before' | 'after';
}

export const noData: ViewData = {
  ...nothingShown,
  fields: noFields,
  moves: [],
  cardMoves: [],
  eventMoves: [],
};

export const withFields = (data: ViewData, changed: Partial<ViewFields>): ViewData => ({
  ...data,
  fields: { ...data.fields, ...changed },
});

export const withMove = (data: ViewData, move: Move | undefined): ViewData =>
  move ? { ...data, moves: [...data.moves, move] } : data;

export const withoutMove = (data: ViewData, move: Move | undefined): ViewData =>
  move ? { ...data, moves: without(data.moves, move) } : data;

export const without = <Item>(list: readonly Item[], item: Item): readonly Item[] =>
  list.filter((each) => each !== item);

/**
 * Where a card goes among all rows, whose order the groups have, too. Without a row to take the place of, it goes
 * behind the last card of its new group; where there is none, it keeps its place.
 */
export function moveOfCard(
  groups: DatabaseState['groups'],
  { rowId: id, fromGroupId, toGroupId }: CardMove,
  toRowId: string | undefined,
): Move | undefined {
  if (toRowId !== undefined) {
    return fromGroupId === toGroupId ? { id, targetId: toRowId } : { id, targetId: toRowId, side: 'before' };
  }
  const targetId = groups.find(({ groupId }) => groupId === toGroupId)?.rowIds.at(-1);
  return targetId === undefined ? undefined : { id, targetId, side: 'after' };
}

/** The core has reported where it stands now. */
export const withMoveReported = (data: ViewData, id: string): ViewData =>
  withoutMove(
    data,
    data.moves.find((move) => move.id === id),
  );

export function stateOf(
  { fields: viewFields, moves, cardMoves, eventMoves, ...data }: ViewData,
  before: DatabaseState,
): DatabaseState {
  const fields = fieldInfosOf(viewFields, before.fields);
  const rows = withMoves(data.rows, moves, ({ rowId }) => rowId);
  return {
    ...data,
    fields: withMoves(fields, moves, ({ field }) => field.id),
    rows,
    groups: inOrderOf(rows, withCardMoves(groupsWithMoves(data.groups, moves), cardMoves)),
    events: withEventMoves(data.events, eventMoves),
    filters: filterInfosOf(viewFields, fields, before.filters),
    sorts: sortInfosOf(viewFields, fields, before.sorts),
  };
}

export const groupsWithMoves = (groups: DatabaseState['groups'], moves: readonly Move[]) =>
  withMoves(groups, moves, ({ groupId }) => groupId);

const withMoves = <Item>(list: readonly Item[], moves: readonly Move[], idOf: (item: Item) => string) =>
  moves.reduce((moved, { id, targetId, side }) => {
    const from = moved.findIndex((item) => idOf(item) === id);
    const target = from < 0 ? from : moved.findIndex((item) => idOf(item) === targetId);
    if (target < 0) return moved;
    const isPassed = target > from;
    const to = { before: isPassed ? target - 1 : target, after: isPassed ? target : target + 1 };
    return moveTo(moved, from, side ? to[side] : target);
  }, list);
