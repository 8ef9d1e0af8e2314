import { makeFailure, makeSuccess } from '~/base/result.ts';
import { ServiceKey, services } from '~/base/services.ts';
import { type CoreResult, makeNuvexError, send } from '~/bridge/dispatch.ts';
import { logError } from '~/bridge/log.ts';
import { listen } from '~/bridge/notifications.ts';
import type { Document } from '~/editor/core/document.ts';
import { createTransaction, EditorState } from '~/editor/core/editor_state.ts';
import type { AppliedOperation } from '~/editor/core/operation.ts';
import type { Transaction } from '~/editor/core/transaction.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { blockTypes } from '../blocks/block_types.ts';
import { giveOwnReminders } from '../mentions/date/own_reminders.ts';
import { keepReminders } from '../mentions/date/reminders_in_text.ts';
import { textObjects } from '../mentions/text_objects.ts';
import { addChangesOf, blocksGoneIn, noChanges } from './block_actions.ts';
import { documentFromData } from './document_from_data.ts';
import { addLastLine } from './last_line.ts';
import { SaveQueue, saveQueueKey } from './save_queue.ts';
import { awaitTables } from './shown_tables.ts';

/** Tells whoever has an `EditorState` which page it is. */
export const documentIdKey = new ServiceKey<string>('the document’s id');

/** An open document: one editor state and one queue of changes, however many pages show it. */
export class DocumentSession {
  readonly documentId: string;
  readonly editorState: EditorState;
  readonly saveQueue: SaveQueue;
  readonly #stopListening: () => void;

  constructor(documentId: string, editorState: EditorState) {
    this.documentId = documentId;
    this.editorState = editorState;
    editorState.services.put(documentIdKey, documentId);
    this.saveQueue = new SaveQueue(documentId, editorState.document);
    // Words may still wait here when the last page has left.
    this.#stopListening = listen(documentId, {
      DidDeleteView: ({ kind }) => kind === 'success' && this.saveQueue.drop(),
    });
    editorState.services.put(saveQueueKey, this.saveQueue);
    this.#saveEdits();
    keepReminders(documentId, editorState);
    if (editorState.document.root.children.length === 0) {
      const firstLine = createTransaction(editorState);
      addLastLine(firstLine);
      editorState.apply(firstLine, { recordUndo: false, updateSelection: false });
    }
  }

  dispose(): void {
    this.#stopListening();
    this.editorState.dispose();
  }

  /** Ends with the run of the app. What was refused stays held, for the next one. */
  stop(): void {
    this.#stopListening();
    this.saveQueue.stop();
  }

  /** Notes what each edit changes while it happens. */
  #saveEdits(): void {
    const { operationStream, transactionStream } = this.editorState;
    let changes = noChanges();
    let isUndo = false;
    operationStream.subscribe((operation) => addChangesOf(operation, changes, isUndo));
    transactionStream.subscribe(({ time, transaction }) => {
      isUndo = transaction.isUndo;
      if (time === 'before') return;
      if (changes.tables.length > 0) awaitTables(changes.tables, blocksGoneIn(changes, this.editorState));
      if (changes.actions.length > 0) this.saveQueue.add(changes);
      changes = noChanges();
    });
  }
}

/** A page's part in a session. Whoever joins also leaves, whether the opening succeeded or not. */
export type Membership = {
  readonly opening: Promise<CoreResult<DocumentSession>>;
  readonly leave: () => Promise<void>;
};

type OpenSession = { members: number; readonly opening: Promise<CoreResult<DocumentSession>> };
type OpenSessions = Map<string, OpenSession>;

/** The open documents by id. They end with the run of the app: the next one reads each afresh. */
const openSessionsKey = new ServiceKey<OpenSessions>('OpenDocuments', {
  make: () => new Map(),
  dispose: async (sessions) => {
    await Promise.all([...sessions.values()].map(endSession));
    sessions.clear();
  },
});

/** Joins the document's session, or opens one. */
export function joinDocument(documentId: string): Membership {
  const sessions = services.get(openSessionsKey);
  const open = sessions.get(documentId) ?? startSession(sessions, documentId);
  open.members += 1;
  let left = false;
  const leave = async () => {
    if (left) return;
    left = true;
    open.members -= 1;
    await closeWhenLeft(sessions, documentId, open);
  };
  return { opening: open.opening, leave };
}

/** The document as its pages show it; null when none has it open. */
export async function openedDocument(documentId: string): Promise<Document | null> {
  const result = await services.get(openSessionsKey).get(documentId)?.opening;
  return result?.kind === 'success' ? result.value.editorState.document : null;
}

function startSession(sessions: OpenSessions, documentId: string): OpenSession {
  const open = { members: 0, opening: openDocument(documentId) };
  sessions.set(documentId, open);
  // Who tries again must not be given the old failure.
  open.opening.then(({ kind }) => {
    if (kind === 'failure' && sessions.get(documentId) === open) sessions.delete(documentId);
  });
  return open;
}

/**
 * The last one to leave closes the document behind its last edit. Who joins before that goes on with
 * the same session: the core may not know the latest words yet.
 */
async function closeWhenLeft(sessions: OpenSessions, documentId: string, open: OpenSession): Promise<void> {
  const result = await open.opening;
  if (result.kind === 'failure') return;
  const { editorState, saveQueue } = result.value;
  do {
    await Promise.allSettled(editorState.arrivals);
    await saveQueue.whenEmpty();
  } while (editorState.arrivals.size > 0);
  if (open.members > 0 || sessions.get(documentId) !== open) return;
  sessions.delete(documentId);
  result.value.dispose();
  await send('CloseDocument', { documentId });
}

/** Waits until everything is stored or something refused, which is then for the next run. */
async function endSession({ opening }: OpenSession): Promise<void> {
  const result = await opening;
  if (result.kind === 'failure') return;
  await result.value.saveQueue.settled();
  result.value.stop();
}

function completeEdit(followUp: Transaction, applied: readonly AppliedOperation[]): void {
  giveOwnReminders(followUp, applied);
  addLastLine(followUp);
}

async function openDocument(documentId: string): Promise<CoreResult<DocumentSession>> {
  const result = await send('OpenDocument', { documentId });
  if (result.kind === 'failure') return result;
  try {
    const document = documentFromData(result.value);
    return makeSuccess(
      new DocumentSession(documentId, new EditorState(document, { blockTypes, textObjects, completeEdit })),
    );
  } catch (error) {
    logError(error);
    return makeFailure(makeNuvexError(ErrorCode.DocumentDataInvalid, t('document.damaged')));
  }
}
