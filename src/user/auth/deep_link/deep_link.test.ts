/*
 * Follows a sign-in from the request for a page's address to the link that comes back. The first
 * group checks `readDeepLink` alone, as a pure function. The second runs the real `leaveToSignIn`,
 * `followDeepLink` and attempt store against a core in memory, with the browser's globals stubbed.
 * The attempt noted on leaving decides what a link may do: while it lasts, one link signs in
 * without a question, and after that `askAboutDeepLink` is called.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { services } from '~/base/services.ts';
import { storageInMemory } from '~/bridge/testing/storage_in_memory.ts';
import { KeyValueStorage, keyValueStorageKey } from '~/platform/key_value_storage.ts';
import { memoryPreferences } from '~/platform/testing/memory_preferences.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { cloudEnvKey } from '../../cloud/cloud_env.ts';
import { deriveCloudServerConfig } from '../../cloud/server_addresses.ts';
import { CoreInMemory } from '../../testing/core_in_memory.ts';
import { authServiceKey } from '../auth_service.ts';
import { SignInBloc } from '../sign_in_bloc.ts';
import { VelquistCloudAuthService } from '../velquist_cloud_auth_service.ts';
import { askAboutDeepLink } from './ask_about_deep_link.tsx';
import { followDeepLink } from './follow_deep_link.ts';
import { readDeepLink } from './read_deep_link.ts';
import { signInOnPage } from './sign_in_attempt.ts';

// The person declines unless a test says otherwise, so a link that signs in without such an answer
// must have been expected.
vi.mock('./ask_about_deep_link.tsx', () => ({ askAboutDeepLink: vi.fn(async () => false) }));

/**
 * What `returnAddress` gives for the origin stubbed below.
 */
const home = 'https://notes.org/login-callback';
/**
 * `btoa('{}')` is `e30=`; without its padding, as tokens are written, `e30` still decodes to an
 * empty record, which is enough for `isRecord`.
 */
const record = btoa('{}').replace('=', '');
/**
 * The third part is never decoded. Its word is easy to look for in the log afterwards.
 */
const token = `${record}.${record}.topsecret`;
const link = `${home}#access_token=${token}&refresh_token=topsecret`;

describe('a link signs in', () => {
  test.each([
    ['with a token', link, 'access_token', 'signIn'],
    ['with a code', `${home}?code=a1-b2`, 'code', 'signIn'],
    ['or says that nobody did', `${home}?error=access_denied`, 'code', 'notFinished'],
    ['not with a mere word', `${home}#access_token=topsecret`, 'access_token', undefined],
    ['not with what another cloud sends', `${home}?code=a1`, 'access_token', undefined],
    ['not when it only mentions a token', `${home}?next=access_token`, 'access_token', undefined],
    ['not at another page', `https://notes.org/home#access_token=${token}`, 'access_token', undefined],
    ['not at another site', `https://n.org/login-callback#access_token=${token}`, 'access_token', undefined],
    ['not at all when it is none', '', 'access_token', undefined],
  ] as const)('%s', (_, link, proof, type) => {
    expect(readDeepLink(link, home, proof)?.type).toBe(type);
  });

  // The slash before `?` makes the path `/` where `own` has none; `placeOf` drops it, so both name
  // the same place.
  test('at the scheme of a packaged app', () => {
    const own = 'app.notes://login-callback';
    expect(readDeepLink(`${own}/?code=a1`, own, 'code')?.type).toBe('signIn');
    expect(readDeepLink(`app.other://login-callback?code=a1`, own, 'code')).toBeUndefined();
  });
});

describe('signing in', () => {
  let core: CoreInMemory;
  // Stands in for `location.replace`: a call means that the person has been led away.
  const open = vi.fn();
  const fetch = vi.fn(async (_: string, _request: RequestInit) => new Response());

  beforeEach(async () => {
    vi.stubEnv('VITE_CLOUD_CORE', 'any');
    vi.stubGlobal('sessionStorage', storageInMemory());
    vi.stubGlobal('location', { origin: 'https://notes.org', replace: open });
    vi.stubGlobal('history', { length: 2, replaceState: () => {}, pushState: () => {} });
    vi.stubGlobal('fetch', fetch);
    // Only `Date` is faked: a test can make an attempt old by hand while real timeouts go on.
    vi.useFakeTimers({ toFake: ['Date'] });
    await services.reset();
    core = await CoreInMemory.start();
    // Brings a `redirect_to` of its own, which must not survive.
    core.answer('GetOauthURLWithProvider', {
      oauthUrl: 'https://cloud.org/authorize?provider=google&redirect_to=https://elsewhere.org',
    });
    core.answer('OauthSignIn', { name: 'Ada' });
    services.register(keyValueStorageKey, () => new KeyValueStorage(memoryPreferences()));
    services.register(cloudEnvKey, () => ({
      authenticatorType: 'velquistCloud',
      velquistCloudConfig: deriveCloudServerConfig('https://cloud.org', 'velquistCloud'),
      supabaseConfig: { url: '', anon_key: '' },
    }));
    services.register(authServiceKey, () => new VelquistCloudAuthService());
  });
  // `open` and `fetch` are shared by the whole group, so their calls have to be cleared or the
  // next test would count them.
  afterEach(() => {
    vi.unstubAllGlobals();
    vi.unstubAllEnvs();
    vi.useRealTimers();
    vi.clearAllMocks();
  });

  // The sign-in isn't awaited, because its promise never settles once the page is opened. The call
  // of `open` shows that the person has left.
  const leave = async () => {
    void services.get(authServiceKey).signInWithOAuth('google');
    await vi.waitFor(() => expect(open).toHaveBeenCalled(), { timeout: 60_000 });
  };
  const follow = (link: string) => followDeepLink(link, () => {});

  test('leads away and back to the app’s own address, once, without a question', async () => {
    await leave();
    const [[page]] = open.mock.calls as [[URL]];
    // `getAll` would show a second address too: the app's own has replaced the one from the
    // server, not joined it.
    expect(page.searchParams.getAll('redirect_to')).toEqual([home]);

    expect(await follow(link)).toMatchObject({ kind: 'success', value: { name: 'Ada' } });
    expect(core.requestsOf('OauthSignIn')).toMatchObject([{ map: { sign_in_url: link } }]);
    expect(askAboutDeepLink).not.toHaveBeenCalled();
    // The first link has used up the attempt, so the same one is now a stranger's: the question is
    // asked, and declined.
    expect(await follow(link)).toBeUndefined();
    expect(askAboutDeepLink).toHaveBeenCalledOnce();
    expect(core.log.join()).not.toContain('topsecret');
  });

  test('a link that nobody expects changes nothing unless the person wants it', async () => {
    await leave();
    // Exactly the limit of 600,000 ms, which is already too old, since the age must be below it.
    vi.advanceTimersByTime(10 * 60 * 1000);
    expect(await follow(link)).toBeUndefined();
    expect(core.requestsOf('OauthSignIn')).toEqual([]);
    vi.mocked(askAboutDeepLink).mockResolvedValueOnce(true);
    expect(await follow(link)).toMatchObject({ kind: 'success' });
  });

  // An unreadable link is refused before the attempt is ended, so the right link after it is still
  // expected and needs no question.
  test('a useless link is told of without its text, and the right one still counts', async () => {
    await leave();
    expect(await follow(`${home}#access_token=topsecret`)).toMatchObject({
      failure: { code: ErrorCode.MissingAuthField },
    });
    expect(core.log.join()).not.toContain('topsecret');
    expect(await follow(link)).toMatchObject({ kind: 'success' });
  });

  // Refused before an attempt is noted or the server is tried: the first two are addresses but no
  // private line, and the empty text is no address.
  test.each(['http://cloud.org/authorize', 'javascript:alert(1)', ''])(
    'nobody is led to "%s"',
    async (oauthUrl) => {
      core.answer('GetOauthURLWithProvider', { oauthUrl });
      expect(await services.get(authServiceKey).signInWithOAuth('google')).toMatchObject({ kind: 'failure' });
      expect(open).not.toHaveBeenCalled();
    },
  );

  test.each([
    ['without a network', () => Promise.reject(new TypeError())],
    [
      'when the server hangs',
      (_: string, { signal }: RequestInit) =>
        signal?.aborted ? Promise.reject(signal.reason) : new Promise<never>(() => {}),
    ],
  ])('%s the person stays, and no link is expected', async (_, answer) => {
    // A signal that has already ended spares the test the wait of 30 seconds.
    const timeout = vi.spyOn(AbortSignal, 'timeout').mockReturnValue(AbortSignal.abort());
    fetch.mockImplementationOnce(answer);
    expect(await services.get(authServiceKey).signInWithOAuth('google')).toMatchObject({
      failure: { code: ErrorCode.HttpError },
    });
    expect(open).not.toHaveBeenCalled();
    // The attempt was noted before the server was tried and ended when that failed, so this link
    // meets the question and its usual no.
    expect(await follow(link)).toBeUndefined();
    // `clearAllMocks` forgets calls but wouldn't bring the real `timeout` back.
    timeout.mockRestore();
  });

  test('whoever has gone elsewhere before the server answers isn’t led away any more', async () => {
    let answer = (_: Response) => {};
    fetch.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
    const bloc = new SignInBloc();
    bloc.add({ type: 'signedInWithOAuth', platform: 'google' });
    await vi.waitFor(() => expect(fetch).toHaveBeenCalled(), { timeout: 60_000 });
    // Closed while the server's answer is still held back, so the wish to leave is gone before
    // `canReach` resolves.
    await bloc.close();
    answer(new Response());
    // The attempt is under way from before the request until `isWanted` is asked. Its end shows
    // that the decision has been made; checking `open` sooner would prove nothing.
    await vi.waitFor(async () => expect(await signInOnPage.isUnderWay()).toBe(false), { timeout: 5000 });
    expect(open).not.toHaveBeenCalled();
  });
});
