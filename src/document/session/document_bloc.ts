/*
 * Turns a document session into the state that a page shows. The event 'initial' joins the session
 * and opens the document; from then on changes arrive from two sides: notifications from the core,
 * which come in as events, and the session's own streams, which emit directly. What is subscribed
 * on the way is handed to onClose, so closing the bloc ends it and leaves the session.
 */
import { Bloc } from '~/base/bloc.ts';
import { send } from '~/bridge/dispatch.ts';
import { listen } from '~/bridge/notifications.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { NuvexError } from '~proto/envelope_pb.ts';
import type { ViewPB } from '~proto/folder_pb.ts';
import type { UserProfilePB } from '~proto/user_pb.ts';
import { type DocumentSession, joinDocument } from './document_session.ts';
import type { SaveState } from './save_queue.ts';

type DocumentEvent =
  | { readonly type: 'initial' }
  | { readonly type: 'deletedForGood' }
  | { readonly type: 'syncStateChanged'; readonly isSyncing: boolean }
  | { readonly type: 'retrySaving' };

type DocumentState = {
  /** The page was deleted for good: whoever shows it must leave. */
  readonly forceClose: boolean;
  readonly isLoading: boolean;
  readonly isSyncing: boolean;
  readonly saveState: SaveState;
  /** Whether there is nothing to read; undefined until the document is open. */
  readonly isDocumentEmpty?: boolean;
  readonly userProfilePB?: UserProfilePB;
  readonly editorState?: EditorState;
  /** Why the document couldn't be opened. */
  readonly error?: NuvexError;
};

/** One page that shows a document. Pages on the same document share its session. */
export class DocumentBloc extends Bloc<DocumentEvent, DocumentState> {
  readonly #documentId: string;
  #session: DocumentSession | undefined;

  constructor(view: Pick<ViewPB, 'id'>) {
    super({ forceClose: false, isLoading: true, isSyncing: false, saveState: 'saved' });
    this.#documentId = view.id;
  }

  protected override handle(event: DocumentEvent): void | Promise<void> {
    switch (event.type) {
      case 'initial':
        return this.#open();
      case 'deletedForGood':
        return this.emit({ ...this.state, forceClose: true });
      case 'syncStateChanged':
        return this.emit({ ...this.state, isSyncing: event.isSyncing });
      case 'retrySaving':
        // Before the document is open there is no session, and a retry does nothing.
        return this.#session?.saveQueue.retry();
    }
  }

  async #open(): Promise<void> {
    const id = this.#documentId;
    // Listening starts before the document is joined, so a deletion that is reported during
    // opening isn't missed.
    this.onClose(
      listen(id, {
        DidDeleteView: ({ kind }) => kind === 'success' && this.add({ type: 'deletedForGood' }),
        DidUpdateDocumentSyncState: (result) => {
          if (result.kind === 'success')
            this.add({ type: 'syncStateChanged', isSyncing: result.value.isSyncing });
        },
      }),
    );
    // The leaving is registered before the wait below, so that a page closed while its document is
    // still opening leaves the session too.
    const { opening, leave } = joinDocument(id);
    // Leaving saves what is still on its way; nobody needs to wait for that.
    this.onClose(() => void leave());
    // The two requests run side by side. Only a failed opening is an error: without a profile the
    // page still opens, with userProfilePB undefined.
    const [opened, profile] = await Promise.all([opening, send('GetUserProfile')]);
    if (this.isClosed) return;
    if (opened.kind === 'failure') {
      return this.emit({ ...this.state, isLoading: false, error: opened.failure });
    }
    const session = opened.value;
    this.#session = session;
    // Nothing is awaited between subscribing here and reading the queue's state below, so no
    // change of it falls in between.
    this.#follow(session);
    this.emit({
      ...this.state,
      isLoading: false,
      saveState: session.saveQueue.state,
      isDocumentEmpty: session.editorState.document.isEmpty,
      userProfilePB: profile.kind === 'success' ? profile.value : undefined,
      editorState: session.editorState,
      error: undefined,
    });
  }

  #follow({ editorState, saveQueue }: DocumentSession): void {
    this.onClose(saveQueue.subscribe((saveState) => this.emit({ ...this.state, saveState })));
    this.onClose(
      editorState.transactionStream.subscribe(({ time }) => {
        if (time === 'after') this.emit({ ...this.state, isDocumentEmpty: editorState.document.isEmpty });
      }),
    );
  }
}
