import { type ReactNode, useEffect, useLayoutEffect, useState } from 'react';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { findNode } from '~/editor/core/find_node.ts';
import { EditorServiceKeys } from '~/editor/services/editor_service_keys.ts';
import { startOf } from '~/editor/services/geometry/block_edges.ts';
import { usePage } from '~/ui_kit/stack/use_page.ts';
import { MobileToolbar } from '../toolbar/mobile_toolbar.tsx';
import { BelowTheText } from './below_the_text.tsx';
import { DocumentEditor } from './document_editor.tsx';
import { takesPictures } from './dropped_pictures.ts';
import css from './editor_page.module.css';
import { initialEditorFocus } from './initial_editor_focus.ts';
import { keepCaret, keptCaret } from './kept_caret.ts';

interface EditorPageProps {
  editorState: EditorState;
  /** What a screen reader calls the text. */
  name: string;
  editable: boolean;
  /** Stands above the first line. */
  header: ReactNode;
  /** The block at which to begin. */
  blockId?: string | undefined;
  /** Lies over the lower end of the text. */
  children?: ReactNode;
}

/** A document that fills its page, with the toolbar on the keyboard. */
export function EditorPage({ editorState, name, editable, blockId, header, children }: EditorPageProps) {
  const { beginsAt } = usePage();
  const [firstSelection] = useState(
    () =>
      keptCaret(editorState.document) ??
      (beginsAt === undefined ? initialEditorFocus(editorState.document, blockId) : null),
  );
  useEffect(() => keepCaret(editorState), [editorState]);
  useLayoutEffect(() => {
    const first = beginsAt && findNode(editorState.document.root, beginsAt);
    // In a long text the block may not be drawn yet. To ask for its place draws it.
    const draw = () =>
      first && editorState.services.get(EditorServiceKeys.geometry)?.caretRect(startOf(first));
    if (first) queueMicrotask(draw);
  }, [beginsAt, editorState]);
  return (
    <div className={css.page}>
      <div className={css.text} {...(editable && takesPictures(editorState))}>
        <DocumentEditor
          editorState={editorState}
          name={name}
          editable={editable}
          firstSelection={firstSelection}
          header={header}
          footer={<BelowTheText editorState={editorState} editable={editable} className={css.below} />}
        />
        {children}
      </div>
      {editable && <MobileToolbar editorState={editorState} />}
    </div>
  );
}
