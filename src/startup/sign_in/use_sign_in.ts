import { useEffect } from 'react';
import { useOwnBloc, useStore } from '~/base/react.ts';
import { runApplication } from '~/base/run_application.ts';
import type { CoreResult } from '~/bridge/dispatch.ts';
import { dismissShownMessage, type MessageOptions } from '~/ui_kit/message_bar/messages.ts';
import { SignInBloc } from '~/user/auth/sign_in_bloc.ts';
import type { UserProfilePB } from '~proto/user_pb.ts';
import { enterWorkspace, isInside } from '../entrance/enter_workspace.ts';
import { sayWhyNotSignedIn } from './say_why_not_signed_in.ts';

/** The sign-in of one screen. */
export function useSignIn(): SignInBloc {
  const bloc = useOwnBloc(() => new SignInBloc(), []);
  useOutcome(useStore(bloc, (state) => state.successOrFail));
  return bloc;
}

/** Leads whoever has signed in on to their pages, and tells the others why they aren't. */
export function useOutcome(
  outcome: CoreResult<UserProfilePB> | undefined,
  messagePlace?: MessageOptions['place'],
): void {
  useEffect(() => {
    if (outcome?.kind === 'success') {
      // Why they had to sign in, or why the last try failed, is no news any more.
      dismissShownMessage();
      // A guest has signed in from within their pages. A restart leaves nothing of these in memory.
      if (isInside()) return void runApplication();
      const enter = () => void enterWorkspace(outcome.value, enter);
      enter();
    } else if (outcome) {
      sayWhyNotSignedIn(outcome.failure, messagePlace);
    }
  }, [outcome, messagePlace]);
}
