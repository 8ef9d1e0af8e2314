/*
 * Answers the events about the user of this device: signing out, signing in again, reading the
 * profile and changing it. A row of the users table becomes a profile in profileOf, to which
 * readProfile adds the decrypted keys and what the accounts object contributes. Decrypting and
 * encrypting are asynchronous, so both profile events do that in prepare and return a function
 * that finishes without waiting. Every sign-in here goes through signIn, which writes the session
 * and then tells the screens.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { AuthStatePB, type UserProfilePBSchema } from '~proto/user_pb.ts';
import type { Context } from '../engine/context.ts';
import type { Handlers } from '../engine/handlers.ts';
import { checkShort } from '../engine/length_limits.ts';
import { refuse } from '../engine/refusal.ts';
import type { Store } from '../store/store.ts';
import type { Secrets } from './secrets.ts';
import { currentUser, endSession, lastGuest, openSession } from './session.ts';

export type Profile = MessageInitShape<typeof UserProfilePBSchema>;

/** What a core says of its users that has a cloud, too: not every one of them is a guest then. */
export interface Accounts {
  /**
   * Decides whom OpenAnonUser signs in.
   */
  lastGuest(store: Store): number;
  /** What the cloud adds to the profile of a user. */
  readMembers(store: Store, userId: number): Promise<Profile>;
}

/**
 * Without a cloud the session row alone names the guest, and the empty object adds nothing to the
 * profile.
 */
const onlyGuests: Accounts = { lastGuest, readMembers: async () => ({}) };

export function makeUsers(secrets: Secrets, accounts = onlyGuests): Handlers {
  const readProfile = async (store: Store, userId: number): Promise<Profile> => {
    const user = findUser(store, userId);
    // Later members win: what accounts.readMembers gives replaces members of the same name from
    // the row, the keys included.
    return {
      ...profileOf(user),
      openaiKey: await secrets.open(user.openai_key),
      stabilityAiKey: await secrets.open(user.stability_ai_key),
      ...(await accounts.readMembers(store, userId)),
    };
  };

  return {
    SignOut({ store }) {
      endSession(store);
    },

    OpenAnonUser(context) {
      signIn(context, accounts.lastGuest(context.store));
    },

    GetUserProfile: {
      async prepare({ store }) {
        const profile = await readProfile(store, currentUser(store).userId);
        return () => profile;
      },
    },

    UpdateUserProfile: {
      async prepare(context, { id, name, email, password, iconUrl, openaiKey, stabilityAiKey }) {
        const { store } = context;
        const { userId } = currentUser(store);
        if (Number(id) !== userId) refuse(ErrorCode.RecordNotFound, 'This user is not signed in.');
        if (password !== undefined) refuse(ErrorCode.NotSupportYet, 'There is no password on this device.');

        for (const text of [name, email, iconUrl, openaiKey, stabilityAiKey]) checkShort(text ?? '');
        // The names in here are column names that go into the SQL text below, so they have to come
        // from this fixed list and not from the request.
        const changes: Partial<UserRow> = {};
        // An absent member stays as it is, while an empty text is a change: an iconUrl of ''
        // clears the icon, and an openaiKey of '' is sealed as null.
        if (name !== undefined) changes.name = name;
        if (email !== undefined) changes.email = email;
        if (iconUrl !== undefined) changes.icon_url = iconUrl;
        if (openaiKey !== undefined) changes.openai_key = await secrets.seal(openaiKey);
        if (stabilityAiKey !== undefined) changes.stability_ai_key = await secrets.seal(stabilityAiKey);

        // The row still has its former values here, because the updates run later. So the changes
        // are laid over what was read: with only a new iconUrl, the notification carries that icon
        // beside the old name.
        const profile = await readProfile(store, userId);
        if (name !== undefined) profile.name = name;
        if (email !== undefined) profile.email = email;
        if (iconUrl !== undefined) profile.iconUrl = iconUrl;
        if (openaiKey !== undefined) profile.openaiKey = openaiKey;
        if (stabilityAiKey !== undefined) profile.stabilityAiKey = stabilityAiKey;

        // Everything that had to be awaited is done by now, so the updates and the notification
        // follow each other without a pause. With no changes the loop writes nothing, but the
        // notification is still posted.
        return () => {
          for (const [column, value] of Object.entries(changes)) {
            store.run(`UPDATE users SET ${column} = ? WHERE id = ?`, value, userId);
          }
          context.post('DidUpdateUserProfile', String(userId), profile);
        };
      },
    },
  };
}

/**
 * The members are named like the columns, since rows come from SELECT * and changes are written
 * back under the same names.
 */
interface UserRow {
  id: number;
  email: string;
  name: string;
  icon_url: string;
  /**
   * Both keys are stored as Secrets.seal returns them, and only Secrets.open makes them readable.
   */
  openai_key: Uint8Array | null;
  stability_ai_key: Uint8Array | null;
  workspace_id: string;
}

/**
 * The id must name an existing row. Those passed in here come from the session, whose user_id
 * refers to users.
 */
const findUser = (store: Store, userId: number): UserRow =>
  store.row<UserRow>('SELECT * FROM users WHERE id = ?', userId)!;

const profileOf = (user: UserRow): Profile => ({
  id: BigInt(user.id),
  email: user.email,
  name: user.name,
  iconUrl: user.icon_url,
  workspaceId: user.workspace_id,
});

/** The guest's profile without their API keys, since somebody else may be asking. */
export const profileOfGuest = (store: Store, userId: number): Profile => profileOf(findUser(store, userId));

/**
 * The user's row has to exist already, because the session refers to it.
 */
export function signIn(context: Context, userId: number): void {
  openSession(context.store, userId);
  context.post('UserAuthStateChanged', 'auth_state_change_notification', {
    state: AuthStatePB.AuthStateSignIn,
  });
}
