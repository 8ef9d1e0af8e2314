import type { CoreEvent } from '~/bridge/protocol/events.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { refuse } from '../engine/refusal.ts';
import type { Store } from '../store/store.ts';

/** What works while nobody is signed in. */
const openToAll: ReadonlySet<CoreEvent> = new Set<CoreEvent>([
  'SignUp',
  'SignOut',
  'GetAnonUser',
  'OpenAnonUser',
  'GetAppearanceSetting',
  'SetAppearanceSetting',
  'GetDateTimeSettings',
  'GetNotificationSettings',
  'QueryDate',
  'CloseView',
  'CloseDocument',
  'SignInWithEmailPassword',
  'OauthSignIn',
  'GetOauthURLWithProvider',
  'CheckEncryptionSign',
  'SetEncryptionSecret',
  'GetCloudConfig',
  'SetCloudConfig',
  'PushRealtimeEvent',
  'UploadFile',
  'UpdateNetworkState',
]);

/** Refuses an event that needs a user while nobody is signed in. */
export function admit(event: CoreEvent, store: Store): void {
  if (!openToAll.has(event)) currentUser(store);
}

export interface CurrentUser {
  userId: number;
  workspaceId: string;
}

/** Who is signed in, and in which workspace. */
export function currentUser(store: Store): CurrentUser {
  return (
    store.row<CurrentUser>(
      `SELECT users.id AS userId, workspace_id AS workspaceId
       FROM session JOIN users ON users.id = user_id WHERE signed_in`,
    ) ?? refuse(ErrorCode.UserUnauthorized, 'Nobody is signed in.')
  );
}

/** The last guest of this device, signed in or not. */
export function lastGuest(store: Store): number {
  return (
    store.value<number>('SELECT user_id FROM session') ??
    refuse(ErrorCode.RecordNotFound, 'Nobody has used this device yet.')
  );
}

export function openSession(store: Store, userId: number): void {
  store.run('INSERT OR REPLACE INTO session (only, user_id, signed_in) VALUES (1, ?, 1)', userId);
}

export function endSession(store: Store): void {
  store.run('UPDATE session SET signed_in = 0');
}
