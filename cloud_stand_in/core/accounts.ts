import { ErrorCode } from '~proto/envelope_pb.ts';
import { type AuthTypePB, EncryptionTypePB } from '~proto/user_pb.ts';
import { refuse } from '../../local_core/engine/refusal.ts';
import type { Store } from '../../local_core/store/store.ts';
import type { Secrets } from '../../local_core/users/secrets.ts';
import type { Accounts, Profile } from '../../local_core/users/users.ts';

/** What this device knows of an account while its owner is signed in. */
export interface Account {
  readonly authenticator: AuthTypePB;
  /** Empty with a Supabase project, whose tokens stay with the app. */
  readonly token: string;
  readonly uuid: string;
  readonly encryptionSign: string;
  /** Empty until it has been entered. */
  readonly encryptionSecret: string;
  readonly enableSync: boolean;
}

/**
 * Each account has a record among the settings, so that the store stays one that every core can open. Whoever has
 * none is a guest.
 */
export class StoredAccounts implements Accounts {
  readonly #secrets: Secrets;

  constructor(secrets: Secrets) {
    this.#secrets = secrets;
  }

  lastGuest(store: Store): number {
    const sql = "SELECT id FROM users WHERE 'account ' || id NOT IN (SELECT name FROM settings)";
    return store.value<number>(sql) ?? refuse(ErrorCode.RecordNotFound, 'This device has had no guest yet.');
  }

  async readMembers(store: Store, userId: number): Promise<Profile> {
    const account = await this.read(store, userId);
    return account ? membersOf(account) : {};
  }

  /** Undefined for guests, and for those who have signed out. */
  async read(store: Store, userId: number): Promise<Account | undefined> {
    const record = store.value<Uint8Array>('SELECT record FROM settings WHERE name = ?', `account ${userId}`);
    const json = record?.length ? await this.#secrets.open(record) : '';
    return json ? JSON.parse(json) : undefined;
  }

  /** Encrypts what is then stored by the function that it returns. */
  async prepare(store: Store, userId: number, account: Account): Promise<() => void> {
    const record = await this.#secrets.seal(JSON.stringify(account));
    const sql = 'INSERT OR REPLACE INTO settings (name, record) VALUES (?, ?)';
    return () => store.run(sql, `account ${userId}`, record);
  }

  /** Whoever signs out leaves their pages here, but no token and no secret. */
  forgetAll(store: Store): void {
    store.run("UPDATE settings SET record = x'' WHERE name LIKE 'account %'");
  }
}

export const membersOf = ({ authenticator, token, encryptionSign }: Account): Profile => ({
  authenticator,
  token: token && JSON.stringify({ access_token: token }),
  encryptionSign,
  encryptionType: encryptionSign ? EncryptionTypePB.Symmetric : EncryptionTypePB.NoEncryption,
});
