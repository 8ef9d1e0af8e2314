/*
 * Wraps the general editor widget and supplies what this app adds: block builders, style,
 * shortcuts, the selection toolbar and the AI panels. Appearance and layout direction come from
 * settings stores, so a change there draws the editor again. The shortcuts that people have
 * customized are loaded in the background, with the standard set in use until then. Most props
 * pass straight through to the widget.
 */
import { type ReactNode, useEffect, useMemo } from 'react';
import { useLoading, useStore } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import { standardCharacterShortcuts } from '~/editor/commands/standard_character_shortcuts.ts';
import { standardCommandShortcuts } from '~/editor/commands/standard_command_shortcuts.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Selection } from '~/editor/core/selection.ts';
import { EditorWidget } from '~/editor/services/view/editor_widget.tsx';
import { appearanceSettingsKey } from '~/settings/appearance_settings.ts';
import { customizeShortcuts } from '~/settings/custom_shortcuts.ts';
import { documentAppearanceKey } from '~/settings/document_appearance.ts';
import { AIPanels } from '../ai/ai_panels.tsx';
import { hasWritingAI } from '../ai/ai_servers.ts';
import { blockComponentBuilderMap } from '../blocks/block_component_builder_map.ts';
import { nameOfBlock } from '../blocks/name_of_block.ts';
import { inlineActionShortcuts } from '../mentions/inline_actions/inline_action_shortcuts.ts';
import { InlineActionsList } from '../mentions/inline_actions/inline_actions_list.tsx';
import { customizeEditorStyle } from '../style/editor_style_customizer.ts';
import { EmojiPickerPopup, showEmojiPickerCommand } from '../toolbar/emoji_picker_popup.tsx';
import { linkMenuCommand } from '../toolbar/link_sheet.tsx';
import { drawSelectionToolbar } from '../toolbar/selection_toolbar.tsx';
import { enterToolbarCommand } from '../toolbar/walk_toolbar.ts';

/**
 * Both lists are built once for the module, so the widget gets the same arrays at each render.
 */
const characterShortcuts = [...inlineActionShortcuts, ...standardCharacterShortcuts];
const commandShortcuts = [
  showEmojiPickerCommand,
  linkMenuCommand,
  enterToolbarCommand,
  ...standardCommandShortcuts,
];
/**
 * Stands outside the component so that useLoading sees the same function at each render.
 */
const loadShortcuts = () => customizeShortcuts(commandShortcuts);

interface DocumentEditorProps {
  editorState: EditorState;
  /** What a screen reader calls the text. */
  name: string;
  editable: boolean;
  /** Where writing begins; null for a text that is opened to be read. */
  firstSelection?: Selection | null;
  /** Stands as one piece in a page that scrolls by itself. */
  shrinkWrap?: boolean;
  /** The room beside the text, as CSS padding. */
  padding?: string;
  header?: ReactNode;
  footer?: ReactNode;
}

/** The editor with the app's own looks, blocks and commands. */
export function DocumentEditor({ editable, firstSelection = null, padding, ...editor }: DocumentEditorProps) {
  // Taken from the rest object without removing it there: the widget needs editorState too, and
  // gets it through the spread.
  const { editorState } = editor;
  const appearance = useStore(services.get(documentAppearanceKey));
  // The style object stays the same until the appearance or the padding changes, so other renders
  // don't hand the widget a new one.
  const editorStyle = useMemo(() => customizeEditorStyle(appearance, padding), [appearance, padding]);
  const layout = useStore(services.get(appearanceSettingsKey), (state) => state.layoutDirection);
  // The default applies while the value is undefined, so the app's commands work before the
  // customized ones are there.
  const [customShortcuts = commandShortcuts] = useLoading(loadShortcuts);
  // A text can lose its editability while it is open, as when its page goes to the trash. A caret
  // left from before is then taken away.
  useEffect(() => {
    if (!editable) editorState.selection = null;
  }, [editable, editorState]);
  // A null firstSelection turns autoFocus off, so a text opened to be read doesn't take the focus.
  // The emoji picker and the inline actions are mounted only while the text is editable.
  return (
    <>
      <EditorWidget
        {...editor}
        editable={editable}
        blockComponentBuilders={blockComponentBuilderMap}
        editorStyle={editorStyle}
        commandShortcuts={customShortcuts}
        characterShortcuts={characterShortcuts}
        nameOfBlock={nameOfBlock}
        layoutDirection={layout === 'rtlLayout' ? 'rtl' : 'ltr'}
        floatingToolbar={drawSelectionToolbar}
        overlay={hasWritingAI && <AIPanels />}
        autoFocus={firstSelection !== null}
        focusedSelection={firstSelection}
      />
      {editable && <EmojiPickerPopup state={editorState} />}
      {editable && <InlineActionsList state={editorState} />}
    </>
  );
}
