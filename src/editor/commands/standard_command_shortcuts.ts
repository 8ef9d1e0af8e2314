import { redoCommand, undoCommand } from '~/editor/core/undo_commands.ts';
import { CommandShortcutEvent } from '../services/keyboard/command_shortcut_event.ts';
import { alignCommands } from './align_commands.ts';
import { copyCommand, cutCommand, pasteCommand, selectAllCommand } from './clipboard_commands.ts';
import { codeBlockCommands } from './code_commands.ts';
import {
  backspaceCommand,
  convertToParagraphCommand,
  deleteCommand,
  deleteLeftLineCommand,
  deleteLeftWordCommand,
  deleteRightWordCommand,
  deleteShownLineCommand,
} from './delete_commands.ts';
import { formatCommands, toggleTodoListCommand, toggleToggleListCommand } from './format_commands.ts';
import { horizontalCaretCommands } from './horizontal_caret_commands.ts';
import { openInlineLinkCommand, openLinksCommand } from './link_commands.ts';
import { exitEditingCommand, indentCommand, outdentCommand } from './nesting_commands.ts';
import { pageCommands } from './scroll_commands.ts';
import {
  downwardCaretCommands,
  scrollToBottomCommand,
  scrollToTopCommand,
  upwardCaretCommands,
} from './vertical_caret_commands.ts';

/**
 * What keys do in any document. The first command that takes a key ends the search, so what holds only in
 * some places stands before what holds everywhere.
 */
export const standardCommandShortcuts: readonly CommandShortcutEvent[] = [
  new CommandShortcutEvent(undoCommand),
  new CommandShortcutEvent(redoCommand),
  convertToParagraphCommand,
  ...codeBlockCommands,
  backspaceCommand,
  deleteLeftWordCommand,
  deleteLeftLineCommand,
  deleteShownLineCommand,
  deleteCommand,
  deleteRightWordCommand,
  ...horizontalCaretCommands,
  ...upwardCaretCommands,
  ...downwardCaretCommands,
  scrollToTopCommand,
  scrollToBottomCommand,
  toggleTodoListCommand,
  toggleToggleListCommand,
  ...formatCommands,
  ...alignCommands,
  openInlineLinkCommand,
  openLinksCommand,
  indentCommand,
  outdentCommand,
  exitEditingCommand,
  ...pageCommands,
  selectAllCommand,
  copyCommand,
  pasteCommand,
  cutCommand,
];
