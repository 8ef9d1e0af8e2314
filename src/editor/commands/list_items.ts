import type { Attributes } from '~/editor/core/attributes.ts';
import type { BlockType } from '~/editor/core/block_type.ts';
import { insertNewLine } from '~/editor/core/insert_new_line.ts';
import { isEmptyLine } from '~/editor/core/node_builders.ts';
import { convertToParagraphCommand } from './delete_commands.ts';
import { outdentCommand, outdentedPath } from './nesting_commands.ts';

/**
 * Enter goes on with the list: the next item gets these attributes. In an empty item it leaves the list
 * instead, one level at a time.
 */
export const goOnWithItem =
  (attributes: Attributes = {}): NonNullable<BlockType['enter']> =>
  (state, { node: { type, delta } }) => {
    if (!delta) return false;
    if (delta.length === 0) {
      const leave = outdentedPath(state) ? outdentCommand : convertToParagraphCommand;
      return leave.execute(state) !== 'ignored';
    }
    insertNewLine(state, {
      makeNode: (line) => line.copyWith({ type, attributes: { ...line.attributes, ...attributes } }),
    });
    return true;
  };

/** Enter in the empty last line of what can be folded away leads out of there, as out of a list. */
export const leaveFromLastLine: NonNullable<BlockType['enter']> = (state, { node }) => {
  const isInFold = node.parent !== null && state.blockTypes.named(node.parent.type)?.foldedBy !== undefined;
  return isInFold && isEmptyLine(node) && !node.next && outdentCommand.execute(state) === 'handled';
};
