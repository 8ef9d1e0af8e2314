/*
 * Keeps the workspaces that can be chosen from in one state, and turns an event into one request
 * to the core. An answer is merged into the list by its id. A failure leaves the list as it was
 * and travels in successOrFailure.
 */
import { Bloc } from '~/base/bloc.ts';
import { makeSuccess, type Result } from '~/base/result.ts';
import { send } from '~/bridge/dispatch.ts';
import { logRefusal } from '~/bridge/log_refusal.ts';
import { ErrorCode, type NuvexError } from '~proto/envelope_pb.ts';
import type { WorkspacePB } from '~proto/folder_pb.ts';

type WorkspaceEvent =
  { readonly type: 'initial' } | { readonly type: 'createWorkspace'; readonly name: string };

interface WorkspaceListState {
  readonly isLoading: boolean;
  readonly workspaces: readonly WorkspacePB[];
  readonly successOrFailure: Result<void, NuvexError>;
}

/** The workspaces that someone can choose from: the current one, and those made here. */
export class UserWorkspaceBloc extends Bloc<WorkspaceEvent, WorkspaceListState> {
  constructor() {
    super({ isLoading: false, workspaces: [], successOrFailure: makeSuccess(undefined) });
  }

  protected override async handle(event: WorkspaceEvent): Promise<void> {
    this.emit({ ...this.state, isLoading: true });
    const answer =
      event.type === 'initial'
        ? await send('ReadCurrentWorkspace')
        : await send('CreateWorkspace', { name: event.name });
    // Read after the answer, since the state may have changed during the wait.
    const { workspaces } = this.state;
    if (answer.kind === 'success') {
      // An answer takes the place of an entry with the same id and goes to the end: a, b with a
      // new answer for a becomes b, a.
      const known = workspaces.filter(({ id }) => id !== answer.value.id);
      this.emit({
        isLoading: false,
        workspaces: [...known, answer.value],
        successOrFailure: makeSuccess(undefined),
      });
      return;
    }
    // A missing record is no failure on the first read, but it is one when a workspace was to be
    // made.
    const hasNone = event.type === 'initial' && answer.failure.code === ErrorCode.RecordNotFound;
    if (!hasNone) logRefusal(answer.failure);
    this.emit({ isLoading: false, workspaces, successOrFailure: hasNone ? makeSuccess(undefined) : answer });
  }
}
