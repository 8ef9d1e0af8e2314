import { useEffect } from 'react';
import { useOwnBloc, useStore } from '~/base/react.ts';
import { SignInBloc } from '~/user/auth/sign_in_bloc.ts';
import { enterWorkspace } from '../entrance/enter_workspace.ts';
import { sayWhyNotSignedIn } from './say_why_not_signed_in.ts';

/** The sign-in of one screen. Whoever has signed in is led on to their pages. */
export function useSignIn(): SignInBloc {
  const bloc = useOwnBloc(() => new SignInBloc(), []);
  const outcome = useStore(bloc, (state) => state.successOrFail);
  useEffect(() => {
    if (outcome?.kind === 'success') {
      const enter = () => void enterWorkspace(outcome.value, enter);
      enter();
    } else if (outcome) {
      sayWhyNotSignedIn(outcome.failure);
    }
  }, [outcome]);
  return bloc;
}
