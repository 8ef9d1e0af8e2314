import { type ReactNode, useState } from 'react';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { MobileToolbar } from '../toolbar/mobile_toolbar.tsx';
import { BelowTheText } from './below_the_text.tsx';
import { DocumentEditor } from './document_editor.tsx';
import { takesPictures } from './dropped_pictures.ts';
import css from './editor_page.module.css';
import './print.css';
import { initialEditorFocus } from './initial_editor_focus.ts';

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
  const [firstSelection] = useState(() => initialEditorFocus(editorState.document, blockId));
  return (
    <div className={css.page} data-document>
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
