import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import { deepestLevel, levelOf, levelsWithin } from '~/editor/core/levels.ts';
import type { Node } from '~/editor/core/node.ts';
import { type Path, pathEquals, pathNext, pathParent } from '~/editor/core/path.ts';
import { unfolding } from '../services/blocks/block_rules.ts';
import { EditorServiceKeys } from '../services/editor_service_keys.ts';
import { CommandShortcutEvent, type KeyEventResult } from '../services/keyboard/command_shortcut_event.ts';

const isIndentable = ({ blockTypes }: EditorState, node: Node | null): node is Node =>
  !!node && blockTypes.named(node.type)?.isIndentable === true;

/** The block that the selection lies in; null when it reaches over several. */
function selectedBlock({ selection, document }: EditorState): Node | null {
  if (!selection || !pathEquals(selection.start.path, selection.end.path)) return null;
  return document.nodeAtPath(selection.end.path);
}

/** Where an indented block goes: last beneath the one before it. Null when it can't be indented. */
export function indentedPath(state: EditorState): Path | null {
  const node = selectedBlock(state);
  const before = node?.previous ?? null;
  const hasRoom = node && levelOf(node) + levelsWithin(node) < deepestLevel;
  return hasRoom && isIndentable(state, node) && isIndentable(state, before)
    ? [...before.path, before.children.length]
    : null;
}

/** Where an outdented block goes: behind the one that it stood in. Null when it can't be outdented. */
export function outdentedPath(state: EditorState): Path | null {
  const node = selectedBlock(state);
  const parent = node?.parent ?? null;
  return isIndentable(state, node) && isIndentable(state, parent) ? pathNext(parent.path) : null;
}

export const indentCommand = new CommandShortcutEvent({
  key: 'indent',
  command: 'tab',
  description: 'indent',
  handler: (state) => moveBlock(state, indentedPath(state)),
});

export const outdentCommand = new CommandShortcutEvent({
  key: 'outdent',
  command: 'shift+tab',
  description: 'outdent',
  handler: (state) => moveBlock(state, outdentedPath(state)),
});

/** Takes the key even when the block stays where it is: the focus must not leave the text for it. */
function moveBlock(state: EditorState, path: Path | null): KeyEventResult {
  const node = selectedBlock(state);
  if (!node) return 'ignored';
  if (!path) return 'handled';
  const { start, end } = state.selection!;
  const transaction = createTransaction(state);
  const above = state.getNodeAtPath(pathParent(path));
  const shown = above && unfolding(state, above);
  if (shown) transaction.updateNode(above, shown);
  transaction.deleteNode(node);
  transaction.insertNode(path, node);
  transaction.afterSelection = { start: { ...start, path }, end: { ...end, path } };
  state.apply(transaction);
  return 'handled';
}

export const exitEditingCommand = new CommandShortcutEvent({
  key: 'exit the editing mode',
  command: 'escape',
  description: 'exit editing mode',
  handler: (state) => {
    state.selection = null;
    state.services.get(EditorServiceKeys.keyboardService)?.closeKeyboard();
    return 'handled';
  },
});
