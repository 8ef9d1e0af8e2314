/*
 * Holds back its children until both the workspace settings and the user's profile are there, then
 * hands the two down through a context. The settings are the result of the load, but the profile
 * is read from its store, so a change of the profile reaches the children without another load. If
 * either request fails, an error page takes their place and offers to load again.
 */
import { createContext, type ReactNode, useContext, useMemo } from 'react';
import { useLoading, useStore } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import { type CoreResult, send } from '~/bridge/dispatch.ts';
import { Waiting } from '~/ui_kit/elements/waiting.tsx';
import { userProfileKey } from '~/user/user_profile.ts';
import type { WorkspaceSettingPB } from '~proto/folder_pb.ts';
import type { UserProfilePB } from '~proto/user_pb.ts';
import { WorkspaceFailedToLoadPage } from './workspace_failed_to_load_page.tsx';

interface SignedInState {
  readonly workspaceSettings: WorkspaceSettingPB;
  readonly userProfile: UserProfilePB;
}

const SignedInContext = createContext<SignedInState | undefined>(undefined);

/** The person and the workspace, for everything inside `SignedIn`. */
export function useSignedIn(): SignedInState {
  const signedIn = useContext(SignedInContext);
  if (!signedIn) throw new Error('useSignedIn works only inside SignedIn');
  return signedIn;
}

/** Loads the person and the workspace once for all tabs, which show nothing without them. */
export function SignedIn({ children }: { children: ReactNode }) {
  const [workspace, loadAgain] = useLoading(loadSignedIn);
  const userProfile = useStore(services.get(userProfileKey));
  const workspaceSettings = workspace?.kind === 'success' ? workspace.value : undefined;
  // Keeps the context value the same object between renders, so that readers of the context render
  // again only when one of its two parts has changed.
  const signedIn = useMemo(
    () => workspaceSettings && userProfile && { workspaceSettings, userProfile },
    [workspaceSettings, userProfile],
  );
  // Has to come before the check for `signedIn`, which is undefined after a failed first load too
  // and would leave the person waiting without a way to retry.
  if (workspace?.kind === 'failure') {
    return <WorkspaceFailedToLoadPage failure={workspace.failure} onRetry={loadAgain} />;
  }
  if (!signedIn) return <Waiting />;
  return <SignedInContext value={signedIn}>{children}</SignedInContext>;
}

async function loadSignedIn(): Promise<CoreResult<WorkspaceSettingPB>> {
  const [workspace, user] = await Promise.all([
    send('GetCurrentWorkspaceSetting'),
    services.get(userProfileKey).load(),
  ]);
  // The profile itself isn't returned, as the component takes it from the store. If both requests
  // fail, the failure of the user is the one that is shown.
  return user.kind === 'failure' ? user : workspace;
}
