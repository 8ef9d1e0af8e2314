import { Node } from '~/editor/core/node.ts';
import type { AppliedOperation } from '~/editor/core/operation.ts';
import type { DateMention } from '~/notifications/date_mention.ts';
import { mentionKey } from '../mention.ts';
import { mentionsIn, type PlacedMention } from '../mentions_in.ts';

/** A date in a text that reminds, whether or not its reminder has an id yet. */
export interface RemindedDate extends PlacedMention {
  readonly mention: { readonly type: 'date' } & DateMention;
}

const reminds = (place: PlacedMention): place is RemindedDate =>
  place.mention.type === 'date' && place.mention.reminderOption !== 'none';

/** All in these blocks and beneath them. */
export const remindedDatesIn = (nodes: readonly Node[]): RemindedDate[] =>
  nodes.flatMap(mentionsIn).filter(reminds);

/** Those in a text that the block has, or had. Most texts have no mention, and each key asks for this. */
export function remindedDatesInText(node: Node, delta: unknown): RemindedDate[] {
  if (!Array.isArray(delta) || !delta.some((run) => run?.attributes?.[mentionKey])) return [];
  const places = remindedDatesIn([new Node({ type: '', attributes: { delta } })]);
  return places.map((place) => ({ ...place, node }));
}

/** The dates that remind where an edit has changed something, as they were and as it has left them. */
export interface RemindedStep {
  readonly before: readonly RemindedDate[];
  readonly after: readonly RemindedDate[];
}

export function remindedStep(operation: AppliedOperation): RemindedStep {
  switch (operation.op) {
    case 'insert':
      return { before: [], after: remindedDatesIn(operation.nodes) };
    case 'delete':
      return { before: remindedDatesIn(operation.nodes), after: [] };
    case 'update': {
      const { node, oldAttributes, attributes } = operation;
      return {
        before: remindedDatesInText(node, oldAttributes.delta),
        after: remindedDatesInText(node, attributes.delta),
      };
    }
  }
}
