import type { EditorState } from '~/editor/core/editor_state.ts';
import { type ClipboardContent, writeByEvent, writeClipboard, writeWhenWhole } from '~/platform/clipboard.ts';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { selectionToCopy } from '../input/meant_selection.ts';
import { type CopiedContent, completeCopy, contentOf, wholeCopy } from './complete_copy.ts';
import { cutOut } from './put_back.ts';
import { selectedBlocks } from './selected_blocks.ts';

/**
 * What is selected, in all forms that a clipboard takes; null when nothing is. When only the title of a folded block is
 * selected, the app itself pastes the whole block, and other programs the title.
 */
export function copiedContent(state: EditorState): CopiedContent | null {
  const meant = selectionToCopy(state);
  if (!meant) return null;
  const copied = { ...selectedBlocks(state, meant), mark: crypto.randomUUID() };
  if (copied.blocks.length === 0) return null;
  if (meant === state.selection || !copied.blocks[0]!.delta) return contentOf(copied, state.blockTypes);
  const { blocks: seen } = selectedBlocks(state, state.selection!);
  return contentOf({ ...copied, isTitle: true }, state.blockTypes, seen);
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
