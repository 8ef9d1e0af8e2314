import type { ReactNode } from 'react';
import { useEditorState } from '../editor_context.ts';

/** A tap above or below the text leaves the text; what stands there answers it afterwards. */
export function BesideTheText({ children }: { children: ReactNode }) {
  const state = useEditorState();
  return (
    <div
      data-outside-text
      onClickCapture={({ shiftKey }) => {
        // With Shift one selects up to there.
        if (state.selection && !shiftKey) state.selection = null;
      }}
    >
      {children}
    </div>
  );
}
