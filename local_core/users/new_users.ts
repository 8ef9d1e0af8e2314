/*
 * Serves the events around starting to use the device: finding its last guest, signing up and
 * resetting a workspace. Signing up checks the sign-in type, the address and the password, then
 * creates the workspace, the user row that points to it, and finally the session that points to
 * the user. Each step needs the id from the one before.
 */
import { ErrorCode } from '~proto/envelope_pb.ts';
import { AuthTypePB } from '~proto/user_pb.ts';
import type { Context } from '../engine/context.ts';
import type { Handlers } from '../engine/handlers.ts';
import { checkShort } from '../engine/length_limits.ts';
import { refuse } from '../engine/refusal.ts';
import { createWorkspaceWithFirstPages, resetWorkspace } from '../folder/new_workspace.ts';
import { newUserId } from './new_user_id.ts';
import { currentUser, lastGuest } from './session.ts';
import { profileOfGuest, signIn } from './users.ts';

/** What the first screen of a new user asks for. */
export const newUsers: Handlers = {
  GetAnonUser: ({ store }) => profileOfGuest(store, lastGuest(store)),

  SignUp(context, { email, name, password, authType }) {
    if (authType !== AuthTypePB.Local) {
      refuse(ErrorCode.UnsupportedAuthType, 'This app keeps everything on this device and has no cloud.');
    }
    // Asks for a single @ with something other than spaces on both sides: a@b passes, ann and
    // a@b@c don't.
    if (!/^[^\s@]+@[^\s@]+$/.test(email)) {
      refuse(ErrorCode.EmailFormatInvalid, "This doesn't look like an e-mail address.");
    }
    if (!password) refuse(ErrorCode.PasswordFormatInvalid, 'Please enter a password.');

    const userId = newUserId();
    const workspaceId = createUser(context, userId, email, name);
    signIn(context, userId);
    // The password went no further than the check above; neither the row nor this answer holds it.
    return { id: BigInt(userId), email, name, workspaceId };
  },

  ResetWorkspace(context, { uid, workspaceId }) {
    const user = currentUser(context.store);
    // The uid is converted because the row's id is a plain number, and a bigint is never strictly
    // equal to one.
    if (Number(uid) !== user.userId || workspaceId !== user.workspaceId) {
      refuse(ErrorCode.RecordNotFound, "This isn't the workspace of the user who is signed in.");
    }
    resetWorkspace(context, workspaceId);
  },
};

/** Makes a user with the first pages, and gives the id of their workspace. */
export function createUser(context: Context, userId: number, email: string, name: string): string {
  const workspaceId = createWorkspaceWithFirstPages(context);
  context.store.run(
    'INSERT INTO users (id, email, name, workspace_id) VALUES (?, ?, ?, ?)',
    userId,
    checkShort(email),
    checkShort(name),
    workspaceId,
  );
  return workspaceId;
}
