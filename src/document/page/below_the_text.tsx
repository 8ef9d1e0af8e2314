import type { EditorState } from '~/editor/core/editor_state.ts';
import { moveCaretToDocumentEnd } from './move_caret_to_document_end.ts';

interface BelowTheTextProps {
  editorState: EditorState;
  editable?: boolean;
  className: string | undefined;
}

/** The free room below the last line is for writing on. With keys, the arrows lead there. */
export const BelowTheText = ({ editorState, editable = true, className }: BelowTheTextProps) => (
  // biome-ignore lint/a11y/noStaticElementInteractions: only fingers and mice need it
  // biome-ignore lint/a11y/useKeyWithClickEvents: only fingers and mice need it
  <div className={className} onClick={() => editable && moveCaretToDocumentEnd(editorState)} />
);
