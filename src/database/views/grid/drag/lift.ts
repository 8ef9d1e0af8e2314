import { moveTo } from '~/base/move_to.ts';

/** A row or field that is being dragged: the place it had, and the one it would take. */
export interface Lift {
  readonly id: string;
  readonly from: number;
  readonly to: number;
}

/** The list as it will be once the lifted item is put down. */
export function withLift<Item>(
  list: readonly Item[],
  lift: Lift | undefined,
  idOf: (item: Item) => string,
): readonly Item[] {
  const from = lift ? list.findIndex((item) => idOf(item) === lift.id) : -1;
  return lift && from >= 0 && from !== lift.to ? moveTo(list, from, lift.to) : list;
}
