/*
 * Defines keyboard commands for text styles and for a few editor features. Style commands change
 * the selected text and report 'handled', or 'ignored' without a selection. The others carry a
 * name and keys, and their shared handler returns 'ignored' without touching the state.
 */
import type { EditorState } from '~/editor/core/editor_state.ts';
import { CommandShortcutEvent, type KeyEventResult } from '../services/keyboard/command_shortcut_event.ts';
import { type TextStyle, toggleAttribute } from './text_formats.ts';

const toggling = (style: TextStyle, command: string) =>
  new CommandShortcutEvent({
    key: `toggle ${style}`,
    command,
    description: `toggle ${style}`,
    handler: (state) => {
      if (!state.selection) return 'ignored';
      toggleAttribute(state, style);
      return 'handled';
    },
  });

/** An entry that only has a name and keys here: whoever opens the editor may have a command for them. */
const left = (key: string, command: string, description = key) =>
  new CommandShortcutEvent({ key, command, description, handler: passOn });

/**
 * Must stay above the first call of `left`: a `const` can't be read before its line has run, and
 * the calls below run while the module loads.
 */
const passOn = (_: EditorState): KeyEventResult => 'ignored';

export const formatCommands = [
  toggling('bold', 'ctrl+b'),
  toggling('italic', 'ctrl+i'),
  toggling('underline', 'ctrl+u'),
  toggling('strikethrough', 'ctrl+shift+s'),
  toggling('code', 'ctrl+e'),
  left('toggle highlight', 'ctrl+shift+h'),
  left('link menu', 'ctrl+k', 'Convert to link'),
];

/**
 * Shares its keys with the next command; neither claims them, as both return 'ignored'.
 */
export const toggleTodoListCommand = left('toggle the todo list', 'ctrl+enter');
export const toggleToggleListCommand = left('toggle the toggle list', 'ctrl+enter', 'Toggle the toggle list');
export const findCommand = left('show the find dialog', 'ctrl+f', 'Open Find');
export const findAndReplaceCommand = left(
  'show the find and replace dialog',
  'ctrl+h',
  'Open Find and Replace',
);
