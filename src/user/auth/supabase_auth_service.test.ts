/*
 * Checks the service together with its real client, with `fetch` replaced and the core held in
 * memory. Each test first says what the server answers, then looks at both ends: which requests
 * went out, and what the core was asked.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { services } from '~/base/services.ts';
import { CoreInMemory } from '../testing/core_in_memory.ts';
import { SupabaseAuthService } from './supabase_auth_service.ts';
import { SupabaseClient } from './supabase_client.ts';

let core: CoreInMemory;
let service: SupabaseAuthService;
beforeEach(async () => {
  await services.reset();
  core = await CoreInMemory.start();
  service = new SupabaseAuthService(new SupabaseClient({ url: 'https://s.org/', anon_key: 'key' }));
});
afterEach(() => vi.unstubAllGlobals());

/**
 * The client looks up `fetch` at each request, so replacing it after the client was made still
 * works. The mock is returned so that a test can read the calls.
 */
function serve(answer: (url: string) => Response | Promise<Response>) {
  const fetch = vi.fn(async (url: string, _options: RequestInit) => answer(url));
  vi.stubGlobal('fetch', fetch);
  return fetch;
}

test('the core learns who has signed in, and signs out even when the server fails', async () => {
  const fetch = serve((url) =>
    url.includes('logout')
      ? new Response('', { status: 500 })
      : Response.json({ access_token: 'token', user: { id: 'u1', email: 'ada@s.org' } }),
  );
  await service.signIn('ada@s.org', 'secret');
  expect(fetch.mock.calls[0]?.[0]).toBe('https://s.org/auth/v1/token?grant_type=password');
  expect(core.requestsOf('OauthSignIn')).toMatchObject([
    { map: { uuid: 'u1', email: 'ada@s.org', device_id: 'test_device_id' } },
  ]);

  expect(await service.signOut()).toMatchObject({ kind: 'success' });
  // The second call is the logout. It carries the token from the sign-in, not the project's key
  // 'key'.
  expect(fetch.mock.calls[1]?.[1].headers).toMatchObject({ authorization: 'Bearer token' });
  expect(core.requestsOf('SignOut')).toHaveLength(1);
});

// Each case fails at another step of the client: the status, the missing id, the parsing of the
// body, and the request itself.
test.each([
  ['refuses', () => new Response('{}', { status: 400 })],
  ['names no user', () => Response.json({ user: {} })],
  ['sends garbage', () => new Response('<html>')],
  ['is away', () => Promise.reject(new TypeError('fetch failed'))],
])('a server that %s signs nobody in or up', async (_name, answer) => {
  serve(answer);
  // The message is the same for all four, as the cause goes only to the log.
  expect(await service.signIn('a', 'secret')).toMatchObject({
    failure: { msg: 'supabase sign in error -10001' },
  });
  expect(await service.signUp('a', 'a', 'secret')).toMatchObject({
    failure: { msg: 'supabase sign up error -10002' },
  });
  expect(core.requests).toEqual([]);
  expect(core.log.join()).not.toContain('secret');
});
