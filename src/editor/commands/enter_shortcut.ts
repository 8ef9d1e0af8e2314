import { caretIn } from '~/editor/core/caret.ts';
import { insertNewLine } from '~/editor/core/insert_new_line.ts';
import { deleteSelection } from '../services/input/delete_selection.ts';
import type { CharacterShortcutEvent } from '../services/keyboard/character_shortcut_event.ts';
import { breakLine } from './code_commands.ts';

/**
 * Enter does what the block's record says. Where that says nothing it begins a paragraph or, in code, a line.
 */
export const enterShortcut: CharacterShortcutEvent = {
  key: 'insert a new line',
  character: '\n',
  handler: (state) => {
    if (!state.selection) return false;
    const caret = caretIn(state);
    if (caret && state.blockTypes.named(caret.node.type)?.enter?.(state, caret)) return true;
    deleteSelection(state);
    if (!breakLine(state)) insertNewLine(state);
    return true;
  },
};
