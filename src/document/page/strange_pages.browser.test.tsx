/*
 * Fills 25 documents with blocks from randomPage, opens each in the real editor widget, types one
 * letter and leaves again. What the store holds before and after is then compared, so the blocks
 * that weren't typed into must come through unchanged, however odd they are. makePage writes its
 * blocks past the editor, straight through ApplyAction. The session is left before the second
 * reading, as the letter may still be on its way until then.
 */
import { afterEach, beforeAll, expect, test } from 'vitest';
import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { answerOf, DatabaseInMemory } from '~/database/testing/database_in_memory.ts';
import { GridPage } from '~/database/views/grid/grid_page.tsx';
import { DatabaseTabBarView } from '~/database/views/tabs/database_tab_bar_view.tsx';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { nodesBetween } from '~/editor/core/node_iterator.ts';
import { isFoldedAway } from '~/editor/services/blocks/block_rules.ts';
import { EditorWidget } from '~/editor/services/view/editor_widget.tsx';
import { AppearanceSettings, appearanceSettingsKey } from '~/settings/appearance_settings.ts';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { defaultTheme } from '~/ui_kit/theme/built_in_themes.ts';
import { PageTypeRegistry, pageTypesKey } from '~/workspace/pages/page_types.tsx';
import { BlockActionTypePB, type BlockPB } from '~proto/document_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { blockComponentBuilderMap } from '../blocks/block_component_builder_map.ts';
import { joinDocument } from '../session/document_session.ts';
import { randomPage } from '../session/testing/random_page.ts';
import { customizeEditorStyle } from '../style/editor_style_customizer.ts';
import { DocumentHeader } from './header/document_header.tsx';

const editorStyle = customizeEditorStyle({ fontSize: 16, fontFamily: 'Poppins' });

let workspace: DatabaseInMemory;
beforeAll(async () => {
  workspace = await DatabaseInMemory.start();
  const contents = new Map([[ViewLayoutPB.Grid, GridPage]]);
  const settings = [await send('GetAppearanceSetting'), await send('GetDateTimeSettings')] as const;
  const appearance = new AppearanceSettings(answerOf(settings[0]), answerOf(settings[1]), defaultTheme);
  services.register(appearanceSettingsKey, () => appearance);
  services.register(pageTypesKey, () => new PageTypeRegistry(contents, DatabaseTabBarView));
});

let hide = () => {};
// The wrapper reads hide at the end of each test, not now. A test that gets through has already
// called it, so hiding twice must do no harm.
afterEach(() => hide());

async function blocksOf(documentId: string): Promise<Record<string, BlockPB>> {
  return answerOf(await send('GetDocumentData', { documentId })).blocks;
}

async function makePage(nth: number) {
  const view = answerOf(
    await send('CreateView', {
      parentViewId: workspace.workspaceId,
      name: `Page ${nth}`,
      layout: ViewLayoutPB.Document,
    }),
  );
  const pageId = Object.values(await blocksOf(view.id)).find(({ ty }) => ty === 'page')!.id;
  const strange = randomPage(nth, pageId, [workspace.grid.viewId, view.id]);
  // Holds the last block seen under each parent, so that siblings keep the order of the list: with
  // a and b under one parent, b gets a as its prevId, while a has none to name.
  const behind = new Map<string, string>();
  const actions = strange.map(({ parentId, ...block }) => {
    const prevId = behind.get(parentId) ?? '';
    behind.set(parentId, block.id);
    return { action: BlockActionTypePB.Insert, payload: { block, parentId, prevId } };
  });
  answerOf(await send('ApplyAction', { documentId: view.id, actions }));
  return view;
}

/** The first line that one can read, and write in. */
const firstLine = (state: EditorState): Node =>
  [...nodesBetween(state.document.root)].find(
    (node) => node.delta && state.blockTypes.of(node)?.hasText && !isFoldedAway(state, node),
  )!;

const pages = Array.from({ length: 25 }, (_, index) => index + 1);

test.each(pages)('page %d opens, takes a letter, and keeps all else', async (nth) => {
  const view = await makePage(nth);
  const { id } = view;
  // Read before the session is joined, so that nothing the editor does on opening can pass for the
  // original state.
  const before = await blocksOf(id);
  const { opening, leave } = joinDocument(id);
  const { editorState } = answerOf(await opening);
  hide = showInTest(
    <EditorWidget
      editorState={editorState}
      name="Page"
      blockComponentBuilders={blockComponentBuilderMap}
      editorStyle={editorStyle}
      header={<DocumentHeader state={editorState} view={view} editable />}
    />,
  );
  const shown = () => document.querySelector('article')?.textContent;
  await expect.poll(shown).toBeDefined();

  const line = firstLine(editorState);
  const transaction = createTransaction(editorState);
  transaction.insertText(line, 0, 'ý');
  editorState.apply(transaction);
  await expect.poll(shown).toContain('ý');
  hide();
  // Waits until the session has let go, so that the reading below finds the typed letter in the
  // store.
  await leave();

  const after = await blocksOf(id);
  expect(after[line.id]!.data).toContain('ý');
  // Goes by the blocks from before, so a block that vanished fails here as well, while ones that
  // the editor added are let through. The line that was typed into is left out, as its data has to
  // differ.
  for (const [blockId, { ty, data, parentId }] of Object.entries(before)) {
    if (blockId !== line.id) expect(after[blockId]).toMatchObject({ ty, data, parentId });
  }
  // Fails if something on the page has run and set this global while it was shown.
  expect(globalThis).not.toHaveProperty('hasRunScript');
});
