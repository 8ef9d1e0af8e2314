import type { CoreEvent, PayloadOf } from '~/bridge/protocol/events.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { refuse } from '../engine/refusal.ts';
import type { Store } from '../store/store.ts';
import { namedIds } from './named_ids.ts';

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

/** These succeed for unknown ids, too, and have no effect then. */
const succeedAnyway: ReadonlySet<CoreEvent> = new Set<CoreEvent>([
  'CloseView',
  'CloseDocument',
  'SetLatestView',
  'UpdateRecentViews',
]);

/**
 * Whether an event is served. Refuses one that needs a user while nobody is signed in, and one about what another
 * user has: for everybody else that doesn't exist.
 */
export function admit<Event extends CoreEvent>(
  event: Event,
  payload: PayloadOf<Event>,
  store: Store,
): boolean {
  const user = findCurrentUser(store);
  if (!user) return openToAll.has(event) || refuseNobody();
  for (const id of namedIds[event](payload)) {
    if (!id || !belongsToAnother(store, user, id)) continue;
    if (succeedAnyway.has(event)) return false;
    refuse(ErrorCode.RecordNotFound, 'This page no longer exists.');
  }
  return true;
}

interface CurrentUser {
  userId: number;
  workspaceId: string;
}

/** Undefined while nobody is signed in. */
export function findCurrentUser(store: Store): CurrentUser | undefined {
  return store.row<CurrentUser>(
    `SELECT users.id AS userId, workspace_id AS workspaceId
     FROM session JOIN users ON users.id = user_id WHERE signed_in`,
  );
}

/** Who is signed in, and in which workspace. */
export const currentUser = (store: Store): CurrentUser => findCurrentUser(store) ?? refuseNobody();

const refuseNobody = (): never => refuse(ErrorCode.UserUnauthorized, 'Nobody is signed in.');

/** An id that names nothing belongs to nobody, and may be that of something new. */
function belongsToAnother(store: Store, { userId, workspaceId }: CurrentUser, id: string): boolean {
  const home = store.value(
    `SELECT workspace_id FROM views WHERE id = ?1
     UNION ALL SELECT id FROM workspaces WHERE id = ?1
     UNION ALL SELECT workspace_id
       FROM databases JOIN database_views ON database = databases.key JOIN views ON views.id = database_views.id
       WHERE databases.id = ?1
     LIMIT 1`,
    id,
  );
  if (home === undefined || home === workspaceId) return false;
  return store.value<number>('SELECT owner FROM workspaces WHERE id = ?', home) !== userId;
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
