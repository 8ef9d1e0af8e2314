/*
 * Adds accounts on a server to a core that keeps its pages on the device. Handlers that must wait
 * do so in `prepare`, for the server or for encryption, and give back a plain function that then
 * writes to the store in one go. The account record in the store and the connection of `line` are
 * kept in step: signing in sets both, signing out clears both. Whatever the server reports later
 * comes back in through `PushRealtimeEvent`.
 */
import { create } from '@bufbuild/protobuf';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { CreateViewPayloadPBSchema, ViewLayoutPB } from '~proto/folder_pb.ts';
import { AuthStatePB, AuthTypePB, ProviderTypePB } from '~proto/user_pb.ts';
import type { Context } from '../../local_core/engine/context.ts';
import type { Handler, Handlers } from '../../local_core/engine/handlers.ts';
import type { Host } from '../../local_core/engine/host.ts';
import { refuse } from '../../local_core/engine/refusal.ts';
import { pages } from '../../local_core/folder/pages.ts';
import type { Store } from '../../local_core/store/store.ts';
import { createUser, newUsers } from '../../local_core/users/new_users.ts';
import { Secrets } from '../../local_core/users/secrets.ts';
import { currentUser, endSession } from '../../local_core/users/session.ts';
import { makeUsers, profileOfGuest, signIn } from '../../local_core/users/users.ts';
import { type Account, membersOf, StoredAccounts } from './accounts.ts';
import type { CloudLine, Who } from './cloud_line.ts';

/** What is asked of a core with a cloud. Each account has pages of its own in the store of this device. */
export function makeCloud(host: Host, line: CloudLine): Handlers {
  const secrets = new Secrets(host);
  const accounts = new StoredAccounts(secrets);
  // The cast picks the plain function form of this handler, so that `SignUp` below can call it
  // directly for guests.
  const signUpGuest = newUsers.SignUp as Handler<'SignUp'>;

  /** Asks the server who that is, and signs them in. */
  async function enter({ store }: Context, authenticator: AuthTypePB, who: Who) {
    // A refusal by the server throws here, before anything has been written, so whoever was signed
    // in stays so.
    const { uid, uuid, name, email, encryption_sign: encryptionSign } = await line.askFor(who);
    const token = 'token' in who ? who.token : '';
    const account = { authenticator, token, uuid, encryptionSign, encryptionSecret: '', enableSync: true };
    const keep = await accounts.prepare(store, uid, account);
    return (context: Context) => {
      // An account that has been on this device before gets its old workspace back. `createUser`
      // runs only when the query finds none.
      const workspaceId =
        store.value<string>('SELECT workspace_id FROM users WHERE id = ?', uid) ??
        createUser(context, uid, email, name);
      // The order matters: `forgetAll` blanks the record of each account, so `keep` has to write
      // the new one after it, or this sign-in would lose its own token.
      accounts.forgetAll(store);
      keep();
      signIn(context, uid);
      // With a Supabase project the token is empty, and `listen` then closes any old connection
      // without opening another.
      line.listen(token);
      return { id: BigInt(uid), email, name, workspaceId, ...membersOf(account) };
    };
  }

  /** Undefined for a guest, and while nobody is signed in. */
  const currentAccount = async (store: Store) => {
    // Only a session that is still signed in counts here, unlike in `lastAccount`. The id is
    // returned along with the account, so that a changed record can be stored under the same name.
    const userId = store.value<number>('SELECT user_id FROM session WHERE signed_in') ?? 0;
    const account = await accounts.read(store, userId);
    return account && { userId, account };
  };

  /** The account of whoever was signed in last. It stays when the server ends the session, until they sign out. */
  const lastAccount = (store: Store) =>
    accounts.read(store, store.value<number>('SELECT user_id FROM session') ?? 0);

  // Encryption counts as on only while this device holds the secret. After signing in to an
  // encrypted account the sign is there but the secret is empty, so `enableEncrypt` is false until
  // the secret has been entered.
  const settingOf = ({ enableSync, encryptionSecret }: Account) => ({
    enableSync,
    enableEncrypt: encryptionSecret !== '',
    encryptSecret: encryptionSecret,
    serverUrl: line.serverUrl,
  });

  // The spread comes first, so a handler below takes the place of one with the same name from
  // `makeUsers`.
  return {
    ...makeUsers(secrets, accounts),

    GetAnonUser: ({ store }) => profileOfGuest(store, accounts.lastGuest(store)),

    SignUp: {
      async prepare(context, payload) {
        // A guest never reaches the server. The work still waits inside the returned function, as
        // it does for the others.
        if (payload.authType === AuthTypePB.Local) return () => signUpGuest(context, payload);
        const finish = await enter(context, payload.authType, { email: payload.email });
        return () => finish(context);
      },
    },

    GetOauthURLWithProvider(_, { provider }) {
      const page = line.signInPage;
      // The enum maps a number back to its name, which goes into the address in lower case.
      // `signInPage` makes a new URL at each read, so the parameter doesn't linger.
      page.searchParams.set('provider', ProviderTypePB[provider].toLowerCase());
      return { oauthUrl: page.href };
    },

    OauthSignIn: {
      async prepare(context, { map, authenticator }) {
        const finish = await enter(context, authenticator, whoIn(map));
        return () => finish(context);
      },
    },

    SignOut({ store }) {
      endSession(store);
      // Blanks the stored tokens and secrets. The empty token after it closes the connection too,
      // so no more changes arrive for the account that has left.
      accounts.forgetAll(store);
      line.listen('');
    },

    GetCloudConfig: {
      async prepare({ store }) {
        const account = await lastAccount(store);
        return () => (account ? settingOf(account) : { serverUrl: line.serverUrl });
      },
    },

    SetCloudConfig: {
      async prepare(context, { enableSync, enableEncrypt }) {
        const { store } = context;
        const current = await currentAccount(store);
        if (!current) refuse(ErrorCode.NotSupportYet, 'Sign in to have your pages in the cloud.');
        // The fields of an `Account` are readonly, and the spread gives a copy whose fields can be
        // set.
        const account = { ...current.account };
        if (enableSync !== undefined) account.enableSync = enableSync;
        // A secret is made only when this device holds none, so asking for encryption again keeps
        // the one in use.
        if (enableEncrypt && !account.encryptionSecret) {
          account.encryptionSecret = crypto.randomUUID();
          account.encryptionSign = await signOf(account.encryptionSecret);
          // Only the sign goes to the server, never the secret. This comes before the record is
          // stored: if the server can't be reached, the error ends the method and the device keeps
          // its old settings.
          await line.askFor({ uuid: account.uuid }, { encryption_sign: account.encryptionSign });
        }
        const keep = await accounts.prepare(store, current.userId, account);
        return () => {
          keep();
          context.post('DidUpdateCloudConfig', 'user_cloud_config', settingOf(account));
          return undefined;
        };
      },
    },

    CheckEncryptionSign: {
      async prepare({ store }) {
        // For a guest both values are undefined, which gives false. A sign without a secret gives
        // true, and once the secret is stored it is false again.
        const { encryptionSign, encryptionSecret } = (await currentAccount(store))?.account ?? {};
        return () => ({ requireSecret: !!encryptionSign && !encryptionSecret });
      },
    },

    SetEncryptionSecret: {
      async prepare({ store }, { encryptionSecret }) {
        const current = await currentAccount(store);
        // The secret itself can't be looked up anywhere, so its hash is compared with the sign in
        // the account's record.
        if (!current || (await signOf(encryptionSecret)) !== current.account.encryptionSign) {
          refuse(ErrorCode.InvalidEncryptSecret, "This isn't the secret of your account.");
        }
        const keep = await accounts.prepare(store, current.userId, { ...current.account, encryptionSecret });
        return () => {
          keep();
          return undefined;
        };
      },
    },

    /** The start tells of the network, and each change of it does: time to listen to the server. */
    UpdateNetworkState: {
      async prepare({ store }) {
        const current = await currentAccount(store);
        return () => {
          // Guests pass an empty token. For the same token with a socket in place `listen` returns
          // at once, so repeated network events don't interrupt a connection.
          line.listen(current?.account.token ?? '');
          return undefined;
        };
      },
    },

    /** A page that another device has made appears, and a session that the server has ended is over. */
    PushRealtimeEvent(context, { jsonStr }) {
      const { table, new: row } = JSON.parse(jsonStr);
      const { store } = context;
      if (table === 'vq_collab_update_folder') {
        // The new page goes directly below the workspace of whoever is signed in, and takes only
        // its name from the row.
        const { workspaceId } = currentUser(store);
        const page = { parentViewId: workspaceId, name: row.name, layout: ViewLayoutPB.Document };
        const makePage = pages.CreateView as Handler<'CreateView'>;
        makePage(context, create(CreateViewPayloadPBSchema, page));
      } else if (table === 'vq_user' && row.session_ended) {
        // Unlike `SignOut`, this leaves the account's record alone, so `GetCloudConfig` can still
        // read its settings.
        endSession(store);
        line.listen('');
        context.post('UserAuthStateChanged', 'auth_state_change_notification', {
          state: AuthStatePB.InvalidAuth,
          message: 'The server has ended the session.',
        });
      }
    },
  };
}

/** A link of the maker's cloud has the token behind its #. A Supabase project has told the app who it is. */
function whoIn(map: Readonly<Record<string, string>>): Who {
  if (!map.sign_in_url) return { uuid: map.uuid ?? '' };
  // `slice(1)` drops the # so that the rest parses like a query: from `#access_token=abc&type=x`
  // comes `abc`.
  return { token: new URLSearchParams(new URL(map.sign_in_url).hash.slice(1)).get('access_token') ?? '' };
}

/** Tells the right secret from others, and gives none away. */
async function signOf(secret: string): Promise<string> {
  // SHA-256 gives 32 bytes, so the sign has 64 hex digits. The padding keeps two for each byte: 10
  // becomes `0a`, not `a`.
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(secret));
  return Array.from(new Uint8Array(digest), (byte) => byte.toString(16).padStart(2, '0')).join('');
}
