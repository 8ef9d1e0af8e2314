/*
 * Answers a typed line break according to the block that holds the caret. A handler returns true
 * once it has dealt with the key and false to leave it alone. The list and heading entries want a
 * collapsed selection and a matching block type, while the last entry accepts any selection, so
 * asked earlier it would take the key from them.
 */
import type { Attributes } from '~/editor/core/attributes.ts';
import { createTransaction } from '~/editor/core/editor_state.ts';
import { insertNewLine } from '~/editor/core/insert_new_line.ts';
import { paragraphNode } from '~/editor/core/node_builders.ts';
import { pathNext } from '~/editor/core/path.ts';
import { caretAt, isCollapsed } from '~/editor/core/selection.ts';
import { deleteSelection } from '../services/input/delete_selection.ts';
import type { CharacterShortcutEvent } from '../services/keyboard/character_shortcut_event.ts';
import { convertToParagraphCommand } from './delete_commands.ts';
import { outdentCommand, outdentedPath } from './nesting_commands.ts';

/** Enter goes on with the list. In an empty item it leaves the list instead, one level at a time. */
const afterListItem = (key: string, type: string, attributes: Attributes = {}): CharacterShortcutEvent => ({
  key,
  character: '\n',
  handler: (state) => {
    const { selection } = state;
    const node = selection && isCollapsed(selection) ? state.getNodeAtPath(selection.end.path) : null;
    if (node?.type !== type || !node.delta) return false;
    if (node.delta.length === 0) {
      // An item that can still move out does so; otherwise it becomes a paragraph. The item is
      // empty, so the caret is at offset 0, as the paragraph command requires.
      const leave = outdentedPath(state) ? outdentCommand : convertToParagraphCommand;
      return leave.execute(state) !== 'ignored';
    }
    insertNewLine(state, {
      makeNode: (line) => line.copyWith({ type, attributes: { ...line.attributes, ...attributes } }),
    });
    return true;
  },
});

export const enterShortcuts: readonly CharacterShortcutEvent[] = [
  afterListItem('insert new block after bulleted list', 'bulleted_list'),
  afterListItem('insert new block after todo list', 'todo_list', { checked: false }),
  afterListItem('insert new block after numbered list', 'numbered_list'),
  {
    key: 'insert new block after heading',
    character: '\n',
    // At its start a heading stays one, and moves down.
    handler: (state) => {
      const { selection } = state;
      if (!selection || !isCollapsed(selection) || selection.start.offset > 0) return false;
      const { path } = selection.end;
      if (state.getNodeAtPath(path)?.type !== 'heading') return false;
      const transaction = createTransaction(state);
      // With the heading at [2], the paragraph takes [2] and pushes the heading to [3], where the
      // caret follows it.
      transaction.insertNode(path, paragraphNode());
      transaction.afterSelection = caretAt(pathNext(path));
      state.apply(transaction);
      return true;
    },
  },
  {
    key: 'insert a new line',
    character: '\n',
    handler: (state) => {
      if (!state.selection) return false;
      deleteSelection(state);
      insertNewLine(state);
      return true;
    },
  },
];
