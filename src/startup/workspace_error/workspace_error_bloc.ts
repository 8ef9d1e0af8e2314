import { Bloc } from '~/base/bloc.ts';
import type { LoadingState } from '~/base/loading_state.ts';
import { type CoreResult, send } from '~/bridge/dispatch.ts';
import { logOut } from '~/user/auth/log_out.ts';
import type { NuvexError } from '~proto/envelope_pb.ts';
import type { UserFolderPB } from '~proto/folder_pb.ts';

type WorkspaceErrorEvent = { readonly type: 'logout' } | { readonly type: 'resetWorkspace' };

interface WorkspaceErrorState {
  readonly initialError: NuvexError;
  /** How far the way out is that was chosen last. */
  readonly loadingState?: LoadingState<NuvexError>;
}

/** The two ways out of a workspace that can't be read: another account, or the workspace emptied. Both sign out. */
export class WorkspaceErrorBloc extends Bloc<WorkspaceErrorEvent, WorkspaceErrorState> {
  readonly #userFolder: UserFolderPB;

  constructor(userFolder: UserFolderPB, initialError: NuvexError) {
    super({ initialError });
    this.#userFolder = userFolder;
  }

  protected override async handle(event: WorkspaceErrorEvent): Promise<void> {
    if (this.state.loadingState?.type === 'loading') return;
    this.emit({ ...this.state, loadingState: { type: 'loading' } });
    const successOrFail = event.type === 'logout' ? await logOut() : await this.#reset();
    this.emit({ ...this.state, loadingState: { type: 'finish', successOrFail } });
  }

  async #reset(): Promise<CoreResult<void>> {
    const { uid, workspaceId } = this.#userFolder;
    const answer = await send('ResetWorkspace', { uid, workspaceId });
    return answer.kind === 'success' ? logOut() : answer;
  }
}
