/*
 * Defines the commands to select all, copy, cut and paste. Each looks at the state first and
 * answers 'ignored' when it has nothing to work on; otherwise it starts its work and answers
 * 'handled' without waiting for the end.
 */
import type { EditorState } from '~/editor/core/editor_state.ts';
import { firstSelectable } from '../services/blocks/block_rules.ts';
import { copySelection, cutSelection } from '../services/clipboard/copy_selection.ts';
import { pasteClipboard } from '../services/clipboard/paste_content.ts';
import { endOf, startOf } from '../services/geometry/block_edges.ts';
import { selectionToCopy } from '../services/input/meant_selection.ts';
import { CommandShortcutEvent } from '../services/keyboard/command_shortcut_event.ts';
import { lastSelectable } from './vertical_caret_commands.ts';

/**
 * Wraps an asynchronous action as a handler that runs only when there is something to copy.
 */
const whileSelecting =
  (act: (state: EditorState) => Promise<unknown>) =>
  (state: EditorState): 'handled' | 'ignored' => {
    if (!selectionToCopy(state)) return 'ignored';
    // Nobody awaits the promise, so `act` itself has to deal with a clipboard that refuses.
    void act(state);
    return 'handled';
  };

export const selectAllCommand = new CommandShortcutEvent({
  key: 'select all the selectable content',
  command: 'ctrl+a',
  description: 'select all',
  handler: (state) => {
    const [first, last] = [firstSelectable(state), lastSelectable(state)];
    if (!state.selection || !first || !last) return 'ignored';
    const all = { start: startOf(first), end: endOf(last) };
    // The Ctrl+A of a code block reads this same reason to tell a second press from the first.
    void state.updateSelectionWithReason(all, { reason: 'selectAll' });
    return 'handled';
  },
});

export const copyCommand = new CommandShortcutEvent({
  key: 'copy the selected content',
  command: 'ctrl+c',
  description: 'Copy selection',
  handler: whileSelecting(copySelection),
});

export const cutCommand = new CommandShortcutEvent({
  key: 'cut the selected content',
  command: 'ctrl+x',
  description: 'Cut selection',
  handler: whileSelecting(cutSelection),
});

/** For buttons. At its keys the browser hands over the content by itself, and asks nobody for leave. */
export const pasteCommand = new CommandShortcutEvent({
  key: 'paste the content',
  command: '',
  description: 'paste content',
  handler: (state) => {
    // A caret is enough here, unlike for copy and cut.
    if (!state.selection) return 'ignored';
    void pasteClipboard(state);
    return 'handled';
  },
});
