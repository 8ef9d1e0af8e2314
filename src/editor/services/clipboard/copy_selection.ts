import type { EditorState } from '~/editor/core/editor_state.ts';
import { isCollapsed } from '~/editor/core/selection.ts';
import { blocksToClipboardHtml } from '~/editor/formats/html/in_app_json.ts';
import { plainTextOf } from '~/editor/formats/plain_text.ts';
import { type ClipboardContent, writeClipboard } from '~/platform/clipboard.ts';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { deleteSelection } from '../input/delete_selection.ts';
import { selectedBlocks } from './selected_blocks.ts';

/** What is selected, in all forms that a clipboard takes; null when nothing is. */
export function copiedContent(state: EditorState): ClipboardContent | null {
  const blocks = state.selection && !isCollapsed(state.selection) ? selectedBlocks(state) : [];
  if (blocks.length === 0) return null;
  return {
    text: plainTextOf(blocks, state.blockTypes),
    html: blocksToClipboardHtml(blocks, state.blockTypes),
  };
}

/** For keys and buttons. False when the browser refuses, which the person is told. */
export async function copySelection(state: EditorState): Promise<boolean> {
  const content = copiedContent(state);
  const isCopied = content !== null && (await writeClipboard(content));
  if (!isCopied) showMessage(t('message.failed'));
  return isCopied;
}

/** What couldn't be copied stays where it is. */
export async function cutSelection(state: EditorState): Promise<void> {
  const { selection } = state;
  if ((await copySelection(state)) && state.selection === selection) deleteSelection(state);
}
