/*
 * Builds one page document out of the sample parts, then times how long the editor takes to show
 * it. How much there is of each part comes from the address, and a part that it doesn't name
 * counts as 0 and stays out.
 */
import { createRoot } from 'react-dom/client';
import { blockComponentBuilderMap } from '~/document/blocks/block_component_builder_map.ts';
import { blockTypes } from '~/document/blocks/block_types.ts';
import { standardCharacterShortcuts } from '~/editor/commands/standard_character_shortcuts.ts';
import { standardCommandShortcuts } from '~/editor/commands/standard_command_shortcuts.ts';
import { documentFromJson } from '~/editor/core/document.ts';
import { EditorState } from '~/editor/core/editor_state.ts';
import { EditorWidget } from '~/editor/services/view/editor_widget.tsx';
import { applyTheme } from '~/ui_kit/theme/apply_theme.ts';
import { defaultTheme } from '~/ui_kit/theme/built_in_themes.ts';
import { blocksOfAllKinds } from './all_kinds.ts';
import { storePictures } from './sample_pictures.ts';
import { asked, code, lines, table, timeOpening } from './sample_text.ts';

applyTheme(defaultTheme, 'light');
/**
 * Awaited before the clock starts, so that drawing and storing the pictures isn't measured.
 */
const pictures = await storePictures();
/**
 * One picture follows each line until they run out, when the slice is empty. With 3 lines and 5
 * pictures, the last 2 are left out.
 */
const blocks = lines.flatMap((insert, index) => [
  { type: 'paragraph', data: { delta: [{ insert }] } },
  ...pictures.slice(index, index + 1),
]);
const children = [...table, ...blocks, ...code, ...blocksOfAllKinds(asked('kinds'))];
const stored = { document: { type: 'page', children } };
timeOpening(() =>
  createRoot(document.getElementById('root')!).render(
    <EditorWidget
      editorState={new EditorState(documentFromJson(stored), { blockTypes })}
      name="Typing"
      blockComponentBuilders={blockComponentBuilderMap}
      commandShortcuts={standardCommandShortcuts}
      characterShortcuts={standardCharacterShortcuts}
    />,
  ),
);
