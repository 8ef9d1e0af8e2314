import type { ReactNode } from 'react';
import { createPortal } from 'react-dom';
import { useStore } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { documentAppearanceKey } from '~/settings/document_appearance.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { customizeEditorStyle } from '../style/editor_style_customizer.ts';
import { MobileToolbar } from '../toolbar/mobile_toolbar.tsx';
import { useEditorFact } from '../toolbar/use_editor_fact.ts';
import { BelowTheText } from './below_the_text.tsx';
import { DocumentEditor } from './document_editor.tsx';
import { takesPictures } from './dropped_pictures.ts';
import css from './embedded_editor.module.css';

interface EmbeddedEditorProps {
  editorState: EditorState;
  /** What a screen reader calls the text. */
  name: string;
  /** Outside of what scrolls. */
  toolbarPlace: HTMLElement | null | undefined;
  /** Lies over the lower end of the page. */
  children?: ReactNode;
}

/** A document that scrolls along with what stands above it. It takes no caret by itself. */
export function EmbeddedEditor({ editorState, name, toolbarPlace, children }: EmbeddedEditorProps) {
  const isBlank = useEditorFact(editorState, ({ document }) => {
    return document.isEmpty && document.root.childAt(0)?.type === 'paragraph';
  });
  return (
    <div className={css.editor} {...takesPictures(editorState)}>
      <DocumentEditor
        editorState={editorState}
        name={name}
        editable
        shrinkWrap
        padding="0 var(--beside-text, 16px)"
        header={isBlank && <Placeholder />}
      />
      <BelowTheText editorState={editorState} className={css.below} />
      {toolbarPlace &&
        createPortal(
          <>
            <div className={css.notice}>{children}</div>
            <MobileToolbar editorState={editorState} />
          </>,
          toolbarPlace,
        )}
    </div>
  );
}

/** Lies where the first line is, in the letters of the text. */
function Placeholder() {
  const appearance = useStore(services.get(documentAppearanceKey));
  return (
    <div className={css.firstLine} style={customizeEditorStyle(appearance).text} aria-hidden>
      <p className={css.placeholder}>{t('cardDetails.notesPlaceholder')}</p>
    </div>
  );
}
