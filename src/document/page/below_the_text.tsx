import type { MouseEvent } from 'react';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { EditorServiceKeys } from '~/editor/services/editor_service_keys.ts';
import { useHold } from '~/ui_kit/elements/use_hold.ts';
import { toolbarHeight, useIsToolbarShown } from '../toolbar/mobile_toolbar.tsx';
import { moveCaretToDocumentEnd } from './move_caret_to_document_end.ts';

interface BelowTheTextProps {
  editorState: EditorState;
  editable?: boolean;
  className: string | undefined;
}

/**
 * The free room below the last line is for writing on, and a finger that rests there can paste, as it can on the line
 * itself. With keys, the arrows lead there.
 */
export function BelowTheText({ editorState, editable = true, className }: BelowTheTextProps) {
  const { onSecondaryTap: _, ...held } = useHold(() => {
    moveCaretToDocumentEnd(editorState);
    editorState.services.get(EditorServiceKeys.selectionService)?.caretHeld.emit();
  });
  const clicked = ({ shiftKey, clientX, clientY }: MouseEvent) => {
    const selection = editorState.services.get(EditorServiceKeys.selectionService);
    if (shiftKey && selection?.current) selection.stretchTo({ x: clientX, y: clientY });
    else moveCaretToDocumentEnd(editorState);
  };
  // It has the toolbar's height while that isn't there: at its end, the page would move when the toolbar comes or goes,
  // and a click on what stands in the text would be lost.
  const isToolbarShown = useIsToolbarShown(editorState);
  const paddingBlockEnd = editable && !isToolbarShown ? toolbarHeight : 0;
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: only fingers and mice need it
    // biome-ignore lint/a11y/useKeyWithClickEvents: only fingers and mice need it
    <div
      className={className}
      style={{ boxSizing: 'content-box', paddingBlockEnd }}
      onClick={editable ? clicked : undefined}
      {...(editable && held)}
    />
  );
}
