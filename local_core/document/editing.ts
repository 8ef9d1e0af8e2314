/*
 * Carries out one step of an editor: applies its actions in order, then settles tables, first
 * words and the notification once for the whole step.
 */
import { BlockActionTypePB } from '~proto/document_pb.ts';
import type { Handlers } from '../engine/handlers.ts';
import { applyAction } from './block_actions.ts';
import { findDocument } from './documents.ts';
import { keepFirstWords } from './first_words.ts';
import { isForTable, type TablesInTexts, tableShownBy } from './shown_tables.ts';

/** Applies what editors do to a document. */
export const makeEditing = (tables: TablesInTexts): Handlers => ({
  ApplyAction(context, { documentId, actions }) {
    const { store } = context;
    const document = findDocument(store, documentId);
    if (actions.length === 0) return {};
    const arrived: string[] = [];
    const takenBack: string[] = [];
    for (const action of actions) {
      const { block, withTable } = action.payload ?? {};
      if (block && action.action === BlockActionTypePB.Insert && isForTable(block.ty)) arrived.push(block.id);
      // Must come before `applyAction`: a block that has been removed can no longer tell which
      // view it showed.
      const shown = block && withTable && tableShownBy(store, { documentId, id: block.id });
      if (shown) takenBack.push(shown);
      applyAction(context, document, action);
    }
    // Runs after the loop, so it finds the document as the whole step leaves it.
    const items = tables.settle(context, documentId, { arrived, takenBack });
    keepFirstWords(store, document);
    context.post('DidReceiveUpdate', documentId, { isRemote: false });
    return { items };
  },
});
