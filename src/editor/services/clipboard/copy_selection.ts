import type { EditorState } from '~/editor/core/editor_state.ts';
import { isCollapsed } from '~/editor/core/selection.ts';
import { type ClipboardContent, writeByEvent, writeClipboard, writeWhenWhole } from '~/platform/clipboard.ts';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { type CopiedContent, completeCopy, contentOf, wholeCopy } from './complete_copy.ts';
import { cutOut } from './put_back.ts';
import { selectedBlocks } from './selected_blocks.ts';

/** What is selected, in all forms that a clipboard takes; null when nothing is. */
export function copiedContent(state: EditorState): CopiedContent | null {
  if (!state.selection || isCollapsed(state.selection)) return null;
  const copied = selectedBlocks(state, state.selection);
  if (copied.blocks.length === 0) return null;
  return contentOf({ ...copied, mark: crypto.randomUUID() }, state.blockTypes);
}

/** For keys and buttons. Null when the browser refuses, which the person is told. */
export async function copySelection(state: EditorState): Promise<ClipboardContent | null> {
  const content = copiedContent(state);
  if (content && (await write(state, content))) return content;
  showMessage(t('message.failed'));
  return null;
}

async function write(state: EditorState, content: CopiedContent): Promise<boolean> {
  if (writeByEvent(content)) {
    void completeCopy(state, content);
    return true;
  }
  // The browser lets the app write once for each key.
  const whole = wholeCopy(state, content);
  return whole ? writeWhenWhole(content, whole) : writeClipboard(content);
}

/** What couldn't be copied stays where it is. */
export async function cutSelection(state: EditorState): Promise<void> {
  const { selection } = state;
  const content = await copySelection(state);
  if (content && state.selection === selection) cutOut(state, content);
}
