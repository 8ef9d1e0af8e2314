import type { EditorState } from '~/editor/core/editor_state.ts';
import { isCollapsed } from '~/editor/core/selection.ts';
import { readClipboard, writeClipboard } from '~/platform/clipboard.ts';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { firstSelectable } from '../services/blocks/block_rules.ts';
import { endOf, startOf } from '../services/geometry/block_edges.ts';
import { deleteSelection, withFoldedBlocks } from '../services/input/delete_selection.ts';
import { fieldValueOf, selectionOf } from '../services/input/field_value.ts';
import { applyTyping } from '../services/input/typing.ts';
import { CommandDispatcher } from '../services/keyboard/command_dispatcher.ts';
import { CommandShortcutEvent } from '../services/keyboard/command_shortcut_event.ts';
import { selectedTexts } from './text_formats.ts';
import { lastSelectable } from './vertical_caret_commands.ts';

/** The selected texts, a line for each block. What is folded away goes along. */
const selectedText = (state: EditorState): string =>
  selectedTexts(state, state.selection && withFoldedBlocks(state, state.selection))
    .map(({ text }) => text.toPlainText())
    .join('\n');

async function copy(state: EditorState): Promise<boolean> {
  const isCopied = await writeClipboard({ text: selectedText(state) });
  if (!isCopied) showMessage(t('message.failed'));
  return isCopied;
}

/** What couldn't be copied stays where it is. */
async function cut(state: EditorState): Promise<void> {
  const { selection } = state;
  if ((await copy(state)) && state.selection === selection) deleteSelection(state);
}

/** Goes in as if it were typed into the text field at once, but no sign in it stands for a command. */
async function paste(state: EditorState): Promise<void> {
  const text = (await readClipboard())?.text.replaceAll('\r\n', '\n');
  if (!text || !state.selection) return;
  applyTyping(state, new CommandDispatcher(state), { ...selectionOf(fieldValueOf(state)), text });
}

const whileSelecting =
  (act: (state: EditorState) => Promise<unknown>) =>
  (state: EditorState): 'handled' | 'ignored' => {
    if (!state.selection || isCollapsed(state.selection)) return 'ignored';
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
    void state.updateSelectionWithReason(all, { reason: 'selectAll' });
    return 'handled';
  },
});

export const copyCommand = new CommandShortcutEvent({
  key: 'copy the selected content',
  command: 'ctrl+c',
  description: 'Copy selection',
  handler: whileSelecting(copy),
});

export const cutCommand = new CommandShortcutEvent({
  key: 'cut the selected content',
  command: 'ctrl+x',
  description: 'Cut selection',
  handler: whileSelecting(cut),
});

/** For buttons. Of its keys the browser makes typed text by itself, and asks nobody for leave. */
export const pasteCommand = new CommandShortcutEvent({
  key: 'paste the content',
  command: '',
  description: 'paste content',
  handler: (state) => {
    if (!state.selection) return 'ignored';
    void paste(state);
    return 'handled';
  },
});
