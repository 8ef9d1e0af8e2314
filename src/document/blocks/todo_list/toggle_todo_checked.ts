import { attributeOf } from '~/editor/core/attributes.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';

/** Ticks a to-do or takes its tick away; with its children, all to-dos below it become as it is then. */
export function toggleTodoChecked(
  state: EditorState,
  node: Node,
  { withChildren = false }: { withChildren?: boolean } = {},
): void {
  const checked = attributeOf(node.attributes, 'checked') !== true;
  const transaction = createTransaction(state);
  const set = (todo: Node) => {
    if (todo.type === 'todo_list') transaction.updateNode(todo, { checked });
    if (withChildren) todo.children.forEach(set);
  };
  set(node);
  state.apply(transaction, { updateSelection: false });
}
