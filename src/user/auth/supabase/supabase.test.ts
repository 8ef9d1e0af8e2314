import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { services } from '~/base/services.ts';
import { storageInMemory } from '~/bridge/testing/storage_in_memory.ts';
import { KeyValueStorage, keyValueStorageKey } from '~/platform/key_value_storage.ts';
import { memoryPreferences } from '~/platform/testing/memory_preferences.ts';
import { AuthTypePB } from '~proto/user_pb.ts';
import { CloudServer } from '../../../../cloud_stand_in/server/cloud_server.ts';
import { CoreInMemory } from '../../testing/core_in_memory.ts';
import { authServiceKey } from '../auth_service.ts';
import { signInByEmail } from '../deep_link/sign_in_attempt.ts';
import { SupabaseAuthService } from './supabase_auth_service.ts';
import { SupabaseClient } from './supabase_client.ts';
import { SupabaseRealtimeRelay } from './supabase_realtime_relay.ts';

/** Stands in for the browser's database: what a project's client keeps between runs. */
const kept = vi.hoisted(() => new Map<string, string>());
// Vitest lifts this call above the imports, which is why the map it uses has to come from
// `vi.hoisted`.
vi.mock('./session_storage.ts', () => ({
  sessionName: 'session',
  supabaseSessionStorage: {
    // A missing name has to read as null, as it does in the real storage.
    getItem: async (name: string) => kept.get(name) ?? null,
    setItem: async (name: string, text: string) => void kept.set(name, text),
    removeItem: async (name: string) => void kept.delete(name),
  },
}));

/** Only what hangs fails. */
const patience = { timeout: 60_000 };

let server: CloudServer;
let core: CoreInMemory;
let client: SupabaseClient;
let service: SupabaseAuthService;
beforeAll(async () => {
  server = await CloudServer.open();
});
beforeEach(async () => {
  await services.reset();
  kept.clear();
  core = await CoreInMemory.start();
  core.answer('SignUp');
  core.answer('OauthSignIn');
  services.register(keyValueStorageKey, () => new KeyValueStorage(memoryPreferences()));
  vi.stubGlobal('sessionStorage', storageInMemory());
  vi.stubGlobal('location', { origin: 'http://localhost:1', replace: vi.fn() });
  vi.stubGlobal('history', { length: 2, replaceState: () => {}, pushState: () => {} });
  // Node has none before 22.
  vi.stubGlobal('WebSocket', WebSocket);
  // The slash at the end is there on purpose: the client has to cut it before it adds /auth/v1.
  client = new SupabaseClient({ url: `${server.address}/`, anon_key: 'anyone' });
  service = new SupabaseAuthService(client);
});
// The server outlives the test, so what a test has changed on it is set back here, before the
// client ends.
afterEach(async () => {
  server.hangs = false;
  server.onMail = undefined;
  await client.dispose();
  vi.unstubAllGlobals();
});
afterAll(() => server.goOffline());

test('who signs up by e-mail gets in again, and logging out forgets the session also without a network', async () => {
  expect(await service.signUp('Eve', 'eve@example.com', 'long enough')).toMatchObject({ kind: 'success' });
  expect(kept.get('session')).toContain('access_token');
  // From here the project can't hear of the sign-out. The service takes the session out of the
  // storage itself, whatever becomes of that request.
  await server.goOffline();
  expect(await service.signOut()).toMatchObject({ kind: 'success' });
  expect(kept.get('session')).toBeUndefined();
  await server.goOnline();

  expect(await service.signIn('eve@example.com', 'long enough')).toMatchObject({ kind: 'success' });
  // One request, though Eve came in twice: signing up went to the core as `SignUp`, and only the
  // sign-in uses `OauthSignIn`.
  expect(core.requestsOf('OauthSignIn')).toMatchObject([
    { map: { email: 'eve@example.com', device_id: 'test_device_id' }, authenticator: AuthTypePB.Supabase },
  ]);
});

// An `expires_at` of 1 is one second into 1970, so the client finds the session expired and tries
// to renew it before it signs out. That renewal hangs too.
test.each([
  ['a session', {}],
  ['one that is to be renewed first', { expires_at: 1 }],
])('logging out forgets %s within two seconds from when the server hangs', async (_, change) => {
  await service.signUp('Ivy', `ivy${Object.keys(change)}@example.com`, 'long enough');
  kept.set('session', JSON.stringify({ ...JSON.parse(kept.get('session')!), ...change }));
  server.hangs = true;
  const isOut = vi.fn();
  // Has to come before the sign-out, so that the service's wait of 2000 milliseconds is set on the
  // fake clock. Nothing but `setTimeout` is faked, and the network goes on as usual.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  // Not awaited, as the server hangs. The service calls the core before its first `await`, so the
  // core's request can be checked right after this line.
  void service.signOut().then(isOut);
  // Whoever signs in next doesn't wait for the project.
  expect(core.requestsOf('SignOut')).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(2000);
  vi.useRealTimers();
  await vi.waitFor(() => expect(isOut.mock.calls).toMatchObject([[{ kind: 'success' }]]), 5000);
  expect(kept.get('session')).toBeUndefined();
});

test('a code is changed for a session once, by the device that has asked for it', async () => {
  // Not awaited: what the test needs is the address that is handed to `location.replace`.
  void service.signInWithOAuth('google');
  const { replace } = location as unknown as { replace: { mock: { calls: [URL][] } } };
  await vi.waitFor(() => expect(replace.mock.calls).toHaveLength(1), patience);
  const [[page]] = replace.mock.calls as [[URL]];
  expect(Object.fromEntries(page.searchParams)).toMatchObject({
    provider: 'google',
    access_type: 'offline',
    prompt: 'consent',
    code_challenge_method: 's256',
    redirect_to: 'http://localhost:1/login-callback',
  });
  // Takes the place of the person's choice on the provider's page. The redirect isn't followed,
  // because the code is read from its `location` header.
  page.searchParams.set('person', server.people.known[0]!.uuid);
  const back = (await fetch(page, { redirect: 'manual' })).headers.get('location')!;
  const proof = new URL(back).searchParams.get('code')!;
  expect(await service.signInWithLink({ link: back, proof })).toMatchObject({ kind: 'success' });
  expect(core.requestsOf('OauthSignIn')).toMatchObject([{ map: { email: 'ada@example.com' } }]);
  // The same code again: the first exchange has used it up.
  expect(await service.signInWithLink({ link: back, proof })).toMatchObject({ kind: 'failure' });
});

test.each([
  ['a wrong password', () => service.signIn('ada@example.com', 'secret'), 'don’t belong together'],
  ['a short password', () => service.signUp('', 'new@example.com', 'secre'), 'at least 6 characters'],
  ['a known address', () => service.signUp('', 'ada@example.com', 'secret'), 'already has an account'],
])('%s is refused in a sentence, and the core isn’t asked', async (_, ask, sentence) => {
  expect(await ask()).toMatchObject({ failure: { msg: expect.stringContaining(sentence) } });
  expect(core.requests).toEqual([]);
  // The pattern covers both passwords, "secret" and "secre", and each address, so nothing that was
  // entered may show in the log.
  expect(core.log.join()).not.toMatch(/secre|example/);
});

test('whoever signs in while the project hangs is told of it in the end', async () => {
  server.hangs = true;
  // Each request asks for a signal that ends it after 30 seconds. This one has ended already, so
  // the test needn't wait that long.
  const timeout = vi.spyOn(AbortSignal, 'timeout').mockReturnValue(AbortSignal.abort());
  const msg = expect.stringContaining('can’t be reached');
  expect(await service.signIn('ada@example.com', 'secret')).toMatchObject({ failure: { msg } });
  timeout.mockRestore();
});

test('who has to confirm their address reads the same as who has an account, and the link of the e-mail is expected', async () => {
  // Once somebody listens for mails, a sign-up gets no session until the address is confirmed.
  const mails: string[] = [];
  server.onMail = (_, link) => mails.push(link);
  for (const email of ['mia@example.com', 'ada@example.com']) {
    const msg = expect.stringContaining(`If ${email} is new here`);
    expect(await service.signUp('', email, 'long enough')).toMatchObject({ failure: { msg } });
  }
  expect(core.requests).toEqual([]);
  // Signing up has noted that a link is awaited, and ending that attempt says so.
  expect(await signInByEmail.end()).toBe(true);
  const signIn = () => service.signIn('mia@example.com', 'long enough');
  expect(await signIn()).toMatchObject({ failure: { msg: expect.stringContaining('Open the link') } });
  // Two sign-ups, one mail: Mia is new, while Ada has an account and gets none. The answers to
  // both read alike.
  expect(mails).toHaveLength(1);
  // Fetching the link is what confirms the address at the server, so the same password that was
  // refused above is accepted below.
  const back = (await fetch(mails[0]!, { redirect: 'manual' })).headers.get('location')!;
  expect(back).toMatch(/^http:\/\/localhost:1\/login-callback\?.*code=/);
  expect(await signIn()).toMatchObject({ kind: 'success' });
});

test('a session that the core has no use for isn’t kept', async () => {
  // The project has already given a session when the core refuses, so the service has to take it
  // back out of the storage.
  core.refuse('SignUp', 59);
  expect(await service.signUp('Kim', 'kim@example.com', 'long enough')).toMatchObject({ kind: 'failure' });
  expect(kept.get('session')).toBeUndefined();
});

test('a client that ends while it begins renews no session afterwards', async () => {
  // The client renews sessions on an interval, so a timer left on the fake clock means that it
  // would go on after its end.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  try {
    const short = new SupabaseClient({ url: server.address, anon_key: 'anyone' });
    await short.dispose();
    await short.auth.initialize();
    // `dispose` ends the client a second time once its beginning is over. This turn of the event
    // loop lets that happen before the timers are counted.
    await new Promise(setImmediate);
    expect(vi.getTimerCount()).toBe(0);
  } finally {
    vi.useRealTimers();
  }
});

test('a change in the cloud reaches the core once, also after a lost connection and a second sign-in', async () => {
  await service.signUp('Lee', 'lee@example.com', 'long enough');
  const lee = server.people.find('email', 'lee@example.com')!;
  const [ada] = server.people.known;
  core.answer('PushRealtimeEvent');
  core.answer('GetUserProfile', { id: BigInt(lee.uid), authenticator: AuthTypePB.Supabase });
  services.register(authServiceKey, () => service);
  const relay = new SupabaseRealtimeRelay(client);
  // Both calls wait for the user at the same time. The first to go on notes the id, the other
  // finds it noted and returns, so there is one channel and 'first' arrives once.
  await Promise.all([relay.start(), relay.start()]);
  await relay.start();
  const write = (uid: number, name: string) =>
    server.write({ table: 'vq_collab_update_folder', type: 'INSERT', record: { uid, name } });
  const pushed = () =>
    core.requestsOf('PushRealtimeEvent').map(({ jsonStr }) => JSON.parse(jsonStr!).new.name);
  await write(lee.uid, 'first');
  await vi.waitFor(() => expect(pushed()).toEqual(['first']), patience);
  await server.goOffline();
  await server.goOnline();
  // Ada's change comes before Lee's second one. If the filter by `uid` let it through, 'hers'
  // would stand between 'first' and 'second'.
  await write(ada!.uid, 'hers');
  await write(lee.uid, 'second');
  await vi.waitFor(() => expect(pushed()).toEqual(['first', 'second']), patience);
  // A local account has nothing to follow in the cloud: the relay's id becomes undefined and its
  // channel is removed, which leaves 0.
  core.answer('GetUserProfile', { authenticator: AuthTypePB.Local });
  await relay.start();
  expect(client.realtime.getChannels()).toHaveLength(0);
  core.answer('GetUserProfile', { id: BigInt(lee.uid), authenticator: AuthTypePB.Supabase });
  await relay.start();
  relay.dispose();

  const ended = new SupabaseRealtimeRelay(client);
  const starting = ended.start();
  ended.dispose();
  await starting;
  // The one channel belongs to the first relay, whose `dispose` leaves it to the client. The
  // second relay ended while it waited for the user, so it opened none.
  expect(client.realtime.getChannels()).toHaveLength(1);
});
