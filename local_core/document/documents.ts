/*
 * Answers the requests that open a document or write its texts. Apart from closing, each handler
 * first calls `findDocument`, which refuses an unknown id before anything is read or written.
 */
import type { OpenDocumentPayloadPB } from '~proto/document_pb.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import type { Context } from '../engine/context.ts';
import type { Handlers } from '../engine/handlers.ts';
import { refuse } from '../engine/refusal.ts';
import type { Store } from '../store/store.ts';
import type { Document } from './block_actions.ts';
import { readDocument } from './document_data.ts';
import { readDelta, setText, textOf } from './texts.ts';

const openDocument = ({ store }: Context, { documentId }: OpenDocumentPayloadPB) =>
  readDocument(store, findDocument(store, documentId));

export const documents: Handlers = {
  OpenDocument: openDocument,
  GetDocumentData: openDocument,
  // Looks nothing up, so closing a document that is gone succeeds.
  CloseDocument() {},

  CreateText({ store }, { documentId, textId, delta }) {
    const { id } = findDocument(store, documentId);
    // An empty string counts as a missing delta, too.
    setText(store, id, named(textId), delta || '[]');
  },

  ApplyTextDeltaEvent({ store }, { documentId, textId, delta }) {
    const { id } = findDocument(store, documentId);
    const change = readDelta(delta);
    // Nothing to change, so the text is neither read nor written.
    if (change.length === 0) return;
    // Arguments are evaluated from left to right: `named` refuses a missing id before `textOf`
    // runs.
    setText(store, id, named(textId), JSON.stringify(textOf(store, id, textId).changedBy(change)));
  },
};

export function findDocument(store: Store, id: string): Document {
  return (
    store.row<Document>('SELECT id, page_id AS pageId FROM documents WHERE id = ?', id) ??
    refuse(ErrorCode.RecordNotFound, 'This page no longer exists.')
  );
}

function named(textId: string): string {
  return textId || refuse(ErrorCode.InvalidParams, 'This text has no id. It was not saved.');
}
