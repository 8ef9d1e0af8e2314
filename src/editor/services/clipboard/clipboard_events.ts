/*
 * Takes over the browser's own clipboard events: a paste goes into the document as an edit, and a
 * copy or cut fills the event at once, after which completeCopy may write a fuller version.
 */
import type { EditorState } from '~/editor/core/editor_state.ts';
import { contentOfEvent, fillClipboard } from '~/platform/clipboard.ts';
import { completeCopy } from './complete_copy.ts';
import { copiedContent } from './copy_selection.ts';
import { pasteContent } from './paste_content.ts';
import { cutOut } from './put_back.ts';

/** Answers the text field when the browser copies, cuts or pastes there. */
export function answerClipboardEvent(state: EditorState, event: ClipboardEvent): void {
  if (event.type === 'paste') {
    event.preventDefault();
    void pasteContent(state, contentOfEvent(event));
    return;
  }
  const isCut = event.type === 'cut';
  const content = copiedContent(state);
  const isCopied = content !== null && fillClipboard(event, content);
  // Stopping here keeps a cut from removing what never reached the clipboard.
  if (!isCopied) return;
  void completeCopy(state, content);
  if (isCut) cutOut(state, content);
}
