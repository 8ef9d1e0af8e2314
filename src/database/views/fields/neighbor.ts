import { isReversed } from '~/ui_kit/elements/is_reversed.ts';
import { type FieldPB, OrderObjectPositionTypePB } from '~proto/field_pb.ts';

/** The field beside which a new one shall stand, by its id. */
export interface Neighbor {
  readonly before?: string | undefined;
  readonly after?: string | undefined;
}

/** The places on the screen to the left and to the right of a field, as far as another one can stand there. */
export function placesBeside({
  id,
  isPrimary,
}: FieldPB): [left: Neighbor | undefined, right: Neighbor | undefined] {
  // No field comes before the first one.
  const before = isPrimary ? undefined : { before: id };
  const after = { after: id };
  return isReversed() ? [after, before] : [before, after];
}

/** The place as the core is told it. Without a neighbour the field comes last. */
export function positionOf({ before, after }: Neighbor) {
  const { Before, After } = OrderObjectPositionTypePB;
  if (before) return { position: Before, objectId: before };
  return after ? { position: After, objectId: after } : undefined;
}
