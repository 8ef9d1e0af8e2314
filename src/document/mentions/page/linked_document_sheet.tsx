/*
 * Opens a sheet with the page picker and puts a mention of the chosen page into the text. The
 * place is read from the selection only after the sheet has given its answer.
 */
import type { EditorState } from '~/editor/core/editor_state.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { PagePicker, pagePickerSheet } from '~/workspace/views/page_picker.tsx';
import type { View } from '~/workspace/views/view_cache.ts';
import { documentIdKey } from '../../session/document_session.ts';
import { openTextSheet } from '../../toolbar/open_text_sheet.tsx';
import { insertInLine } from '../insert_in_line.ts';
import { mentionAttributes } from '../mention.ts';

/** Lets people choose a page, and mentions it at the caret. */
export async function mentionPage(state: EditorState): Promise<void> {
  // The document's own page is left out of the choice.
  const ownId = state.services.get(documentIdKey);
  const view = await openTextSheet<View>(
    state,
    (close) => <PagePicker isOffered={({ id }) => id !== ownId} onChosen={close} />,
    { ...pagePickerSheet, title: t('document.plugins.referencedDocument') },
  );
  // Without a chosen page the document stays unchanged.
  if (view) insertInLine(state, mentionAttributes({ type: 'page', pageId: view.id }));
}
