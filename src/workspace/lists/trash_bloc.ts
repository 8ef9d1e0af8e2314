/*
 * Shows the content of the trash and sends the core what is to be done with it. The commands don't
 * touch the list themselves: it changes when the core sends a new one, which comes back as an
 * event, or when it is read. The 'initial' event starts both the listening and the first read.
 */
import { Bloc } from '~/base/bloc.ts';
import type { LoadingState } from '~/base/loading_state.ts';
import { makeSuccess } from '~/base/result.ts';
import { type CoreResult, send } from '~/bridge/dispatch.ts';
import { logError } from '~/bridge/log.ts';
import { listen } from '~/bridge/notifications.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';
import type { NuvexError } from '~proto/envelope_pb.ts';
import type { TrashPB } from '~proto/folder_pb.ts';
import { viewName } from '../views/view_icon.tsx';

export type TrashEvent =
  | { readonly type: 'initial' }
  | { readonly type: 'loadAgain' }
  | { readonly type: 'didReceiveTrash'; readonly trash: readonly TrashPB[] }
  | { readonly type: 'putback'; readonly trash: TrashPB }
  | { readonly type: 'delete'; readonly trash: TrashPB }
  | { readonly type: 'restoreAll' }
  | { readonly type: 'deleteAll' };

export interface TrashState {
  /** What was deleted last comes first. */
  readonly objects: readonly TrashPB[];
  readonly loading: LoadingState<NuvexError>;
}

/** The pages in the trash. What is done with one is reported when the core has done it. */
export class TrashBloc extends Bloc<TrashEvent, TrashState> {
  constructor() {
    super({ objects: [], loading: { type: 'loading' } });
  }

  protected override async handle(event: TrashEvent): Promise<void> {
    switch (event.type) {
      case 'initial':
        // Done before the read and only for 'initial': a change during the read is heard, and
        // reading again adds no second listener.
        this.#follow();
        return this.#load();
      case 'loadAgain':
        return this.#load();
      case 'didReceiveTrash':
        // The notification brings the whole trash, so it replaces the list and needs no merging.
        // The loading state is left as it is.
        return this.emit({ ...this.state, objects: event.trash });
      case 'putback':
        // The entry given with the event also supplies the name for the message, as the page may
        // have left the list by then.
        return tell(send('RestoreTrashItem', { id: event.trash.id }), event.trash, 'trash.mobile.isRestored');
      case 'delete': {
        const items = [{ id: event.trash.id }];
        return tell(send('PermanentlyDeleteTrashItem', { items }), event.trash, 'trash.mobile.isDeleted');
      }
      case 'restoreAll':
        // Nothing is said on success, unlike for a single page.
        await runCommand(send('RecoverAllTrashItems'));
        return;
      case 'deleteAll':
        await runCommand(send('PermanentlyDeleteAllTrashItem'));
    }
  }

  #follow(): void {
    this.onClose(
      listen('trash', {
        DidUpdateTrash: (result) => {
          if (result.kind === 'failure') logError(result.failure);
          else this.add({ type: 'didReceiveTrash', trash: result.value.items });
        },
      }),
    );
  }

  async #load(): Promise<void> {
    // The entries stay in the state while they are read again, and remain if that fails.
    this.emit({ ...this.state, loading: { type: 'loading' } });
    const answer = await send('ListTrashItems');
    if (answer.kind === 'failure')
      return this.emit({ ...this.state, loading: { type: 'finish', successOrFail: answer } });
    this.emit({
      objects: answer.value.items,
      loading: { type: 'finish', successOrFail: makeSuccess(undefined) },
    });
  }
}

/**
 * Takes a request that is already under way, waits for its end and reports success under the
 * page's name, as in "A is restored".
 */
async function tell(
  sent: Promise<CoreResult<void>>,
  trash: TrashPB,
  outcome: 'trash.mobile.isRestored' | 'trash.mobile.isDeleted',
): Promise<void> {
  // After a refusal no outcome is announced, so nobody reads that a page is restored when it
  // isn't.
  const result = await runCommand(sent);
  if (result.kind === 'success') showMessage(`${viewName(trash)} ${t(outcome)}`);
}
