import { createContext, type ReactNode, useContext, useEffect } from 'react';
import { useBloc, useOwnBloc } from '~/base/react.ts';
import { ProgressRing } from '~/ui_kit/elements/progress_ring.tsx';
import { UserProfileBloc, type UserProfileState } from '~/workspace/user_profile_bloc.ts';
import css from './home_shell.module.css';
import { WorkspaceFailedToLoadPage } from './workspace_failed_to_load_page.tsx';

type SignedInState = Extract<UserProfileState, { type: 'success' }>;

const SignedInContext = createContext<SignedInState | undefined>(undefined);

/** The person and the workspace, for everything inside `SignedIn`. */
export function useSignedIn(): SignedInState {
  const signedIn = useContext(SignedInContext);
  if (!signedIn) throw new Error('useSignedIn works only inside SignedIn');
  return signedIn;
}

/** Loads the person and the workspace once for all tabs, which show nothing without them. */
export function SignedIn({ children }: { children: ReactNode }) {
  const bloc = useOwnBloc(() => new UserProfileBloc(), []);
  useEffect(() => bloc.add({ type: 'started' }), [bloc]);
  const state = useBloc(bloc);
  if (state.type === 'workspaceFailure') {
    return <WorkspaceFailedToLoadPage onRetry={() => bloc.add({ type: 'started' })} />;
  }
  if (state.type !== 'success') {
    return (
      <div className={css.waiting}>
        <ProgressRing />
      </div>
    );
  }
  return <SignedInContext value={state}>{children}</SignedInContext>;
}
