import type { BlockType } from '~/editor/core/block_type.ts';
import { isEmptyLine } from '~/editor/core/node_builders.ts';
import { convertToParagraphCommand } from './delete_commands.ts';
import { canOutdent, outdentCommand } from './nesting_commands.ts';

/** Enter in an empty item leaves the list, one level at a time. */
export const leaveFromEmptyItem: NonNullable<BlockType['enter']> = (state, { node: { delta } }) => {
  if (delta?.length !== 0) return false;
  const leave = canOutdent(state) ? outdentCommand : convertToParagraphCommand;
  return leave.execute(state) !== 'ignored';
};

/** Enter in the empty last line of what can be folded away leads out of there, as out of a list. */
export const leaveFromLastLine: NonNullable<BlockType['enter']> = (state, { node }) => {
  const isInFold = node.parent !== null && state.blockTypes.named(node.parent.type)?.foldedBy !== undefined;
  return isInFold && isEmptyLine(node) && !node.next && outdentCommand.execute(state) === 'handled';
};
