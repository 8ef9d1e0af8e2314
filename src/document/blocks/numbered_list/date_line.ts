import { turnBlocks } from '~/editor/commands/turn_block.ts';
import type { Caret } from '~/editor/core/caret.ts';
import { Delta } from '~/editor/core/delta.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import { insertNewLine } from '~/editor/core/insert_new_line.ts';
import type { Node } from '~/editor/core/node.ts';
import { caretAt } from '~/editor/core/selection.ts';
import { dateFormat } from '~/ui_kit/translations/index.ts';
import { numberedListNumber } from './numbered_list_label.ts';

/**
 * "24. Dezember" looks like an item as long as nothing follows it. Enter makes it a line again: nobody goes on with
 * "25." there. False for all other items.
 */
export function endDateLine(state: EditorState, { node, offset }: Caret): boolean {
  const number = `${numberedListNumber(node)}. `;
  const isAlone = [node.previous, node.next].every((other) => other?.type !== node.type);
  if (!isAlone || !namesDay(number, node)) return false;
  const transaction = createTransaction(state);
  const pathOf = turnBlocks(state, transaction, [node], ({ delta }) => ({
    type: 'paragraph',
    attributes: { delta: new Delta().insert(number).addAll(delta!).toJson() },
  }));
  transaction.afterSelection = caretAt(pathOf(node), offset && offset + number.length);
  state.apply(transaction);
  insertNewLine(state);
  return true;
}

/** Whether the language writes days so, and the item goes on with a month. */
function namesDay(number: string, { delta }: Node): boolean {
  const [word] = /^\p{L}+/u.exec(delta?.toPlainText() ?? '') ?? [];
  const day = Number.parseInt(number, 10);
  if (!word || day < 1 || day > 31) return false;
  const written = (number + word).toLowerCase();
  return (['long', 'short'] as const).some((month) => {
    const format = dateFormat({ day: 'numeric', month });
    return Array.from({ length: 12 }, (_, index) => format.format(new Date(2001, index, Math.min(day, 28))))
      .map((text) => text.toLowerCase().replace(/^\d+/, `${day}`).replace(/\.$/, ''))
      .includes(written);
  });
}
