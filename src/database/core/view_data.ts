import { moveTo } from '~/base/move_to.ts';
import { type DatabaseState, nothingShown } from './database_state.ts';
import { fieldInfosOf, filterInfosOf, noFields, sortInfosOf, type ViewFields } from './fields/view_fields.ts';

/** What the core has reported of a view, and which moves are still on their way to it. */
export interface ViewData extends Omit<DatabaseState, 'fields' | 'filters' | 'sorts'> {
  readonly fields: ViewFields;
  readonly moves: readonly Move[];
}

/** A row or field that goes to the place of another: shown as done before the core has reported it. */
export interface Move {
  readonly id: string;
  readonly targetId: string;
}

export const noData: ViewData = { ...nothingShown, fields: noFields, moves: [] };

export const withFields = (data: ViewData, changed: Partial<ViewFields>): ViewData => ({
  ...data,
  fields: { ...data.fields, ...changed },
});

export const withMove = (data: ViewData, move: Move): ViewData => ({ ...data, moves: [...data.moves, move] });

export const withoutMove = (data: ViewData, move: Move | undefined): ViewData =>
  move ? { ...data, moves: data.moves.filter((each) => each !== move) } : data;

/** The core has reported where it stands now. */
export const withMoveReported = (data: ViewData, id: string): ViewData =>
  withoutMove(
    data,
    data.moves.find((move) => move.id === id),
  );

export function stateOf(
  { fields: viewFields, moves, ...data }: ViewData,
  before: DatabaseState,
): DatabaseState {
  const fields = fieldInfosOf(viewFields, before.fields);
  return {
    ...data,
    fields: withMoves(fields, moves, ({ field }) => field.id),
    rows: withMoves(data.rows, moves, ({ rowId }) => rowId),
    filters: filterInfosOf(viewFields, fields, before.filters),
    sorts: sortInfosOf(viewFields, fields, before.sorts),
  };
}

const withMoves = <Item>(list: readonly Item[], moves: readonly Move[], idOf: (item: Item) => string) =>
  moves.reduce((moved, { id, targetId }) => {
    const from = moved.findIndex((item) => idOf(item) === id);
    const to = from < 0 ? from : moved.findIndex((item) => idOf(item) === targetId);
    return to < 0 ? moved : moveTo(moved, from, to);
  }, list);
