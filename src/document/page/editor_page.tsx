import { type ReactNode, useEffect, useMemo, useState } from 'react';
import { useStore } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import { standardCharacterShortcuts } from '~/editor/commands/standard_character_shortcuts.ts';
import { standardCommandShortcuts } from '~/editor/commands/standard_command_shortcuts.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { EditorWidget } from '~/editor/services/view/editor_widget.tsx';
import { appearanceSettingsKey } from '~/settings/appearance_settings.ts';
import { documentAppearanceKey } from '~/settings/document_appearance.ts';
import { blockComponentBuilderMap } from '../blocks/block_component_builder_map.ts';
import { customizeEditorStyle } from '../style/editor_style_customizer.ts';
import { EmojiPickerPopup, showEmojiPickerCommand } from '../toolbar/emoji_picker_popup.tsx';
import { MobileToolbar } from '../toolbar/mobile_toolbar.tsx';
import { drawSelectionToolbar } from '../toolbar/selection_toolbar.tsx';
import css from './editor_page.module.css';
import { initialEditorFocus } from './initial_editor_focus.ts';
import { moveCaretToDocumentEnd } from './move_caret_to_document_end.ts';

const commandShortcuts = [showEmojiPickerCommand, ...standardCommandShortcuts];

interface EditorPageProps {
  editorState: EditorState;
  /** What a screen reader calls the text. */
  name: string;
  editable: boolean;
  /** Lies over the lower end of the text. */
  children?: ReactNode;
}

/** A document as the app shows it: with its own looks and blocks, and with the toolbar on the keyboard. */
export function EditorPage({ editorState, name, editable, children }: EditorPageProps) {
  const appearance = useStore(services.get(documentAppearanceKey));
  const editorStyle = useMemo(() => customizeEditorStyle(appearance), [appearance]);
  const layout = useStore(services.get(appearanceSettingsKey), (state) => state.layoutDirection);
  const [firstSelection] = useState(() => initialEditorFocus(editorState.document));
  useEffect(() => {
    if (!editable) editorState.selection = null;
  }, [editable, editorState]);
  return (
    <div className={css.page}>
      <div className={css.text}>
        <EditorWidget
          editorState={editorState}
          name={name}
          editable={editable}
          blockComponentBuilders={blockComponentBuilderMap}
          editorStyle={editorStyle}
          commandShortcuts={commandShortcuts}
          characterShortcuts={standardCharacterShortcuts}
          layoutDirection={layout === 'rtlLayout' ? 'rtl' : 'ltr'}
          floatingToolbar={drawSelectionToolbar}
          autoFocus={firstSelection !== null}
          focusedSelection={firstSelection}
          header={<div className={css.above} />}
          footer={<BelowTheText onTap={() => editable && moveCaretToDocumentEnd(editorState)} />}
        />
        {children}
      </div>
      {editable && <EmojiPickerPopup state={editorState} />}
      {editable && <MobileToolbar editorState={editorState} />}
    </div>
  );
}

/** The free room below the last line is for writing on. With keys, the arrows lead there. */
const BelowTheText = ({ onTap }: { onTap: () => void }) => (
  // biome-ignore lint/a11y/noStaticElementInteractions: only fingers and mice need it
  // biome-ignore lint/a11y/useKeyWithClickEvents: only fingers and mice need it
  <div className={css.below} onClick={onTap} />
);
