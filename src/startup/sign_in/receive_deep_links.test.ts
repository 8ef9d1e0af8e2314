/*
 * Checks what becomes of a sign-in link that arrives unexpectedly, both with somebody's pages open
 * and before. The question to the person and the check for open pages are mocked, while the
 * holding of the link and the sign-in attempt are real. Each test therefore looks at three things:
 * whether it was asked, whether the app restarts and what is held afterwards.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { runApplicationKey } from '~/base/run_application.ts';
import { services } from '~/base/services.ts';
import { storageInMemory } from '~/bridge/testing/storage_in_memory.ts';
import { KeyValueStorage, keyValueStorageKey } from '~/platform/key_value_storage.ts';
import { memoryPreferences } from '~/platform/testing/memory_preferences.ts';
import { askAboutDeepLink } from '~/user/auth/deep_link/ask_about_deep_link.tsx';
import { takeDeepLink } from '~/user/auth/deep_link/held_deep_link.ts';
import { signInOnPage } from '~/user/auth/deep_link/sign_in_attempt.ts';
import { cloudEnvKey } from '~/user/cloud/cloud_env.ts';
import { noCloudServer } from '~/user/cloud/server_addresses.ts';
import { isInside } from '../entrance/enter_workspace.ts';
import { receiveDeepLink } from './receive_deep_links.ts';

vi.mock('~/user/auth/deep_link/ask_about_deep_link.tsx', () => ({ askAboutDeepLink: vi.fn() }));
vi.mock('../entrance/enter_workspace.ts', () => ({ isInside: vi.fn() }));

const restart = vi.fn(async () => {});
/**
 * Has the same origin as the location that is stubbed below.
 */
const link = 'https://notes.org/login-callback?code=a1';

// Mocks, globals and services are shared by the tests, so each one starts with new ones, storage
// included.
beforeEach(async () => {
  vi.resetAllMocks();
  vi.stubGlobal('window', {});
  vi.stubGlobal('sessionStorage', storageInMemory());
  vi.stubGlobal('location', { origin: 'https://notes.org' });
  await services.reset();
  services.register(runApplicationKey, () => restart);
  services.register(keyValueStorageKey, () => new KeyValueStorage(memoryPreferences()));
  services.register(cloudEnvKey, () => ({
    authenticatorType: 'supabase',
    velquistCloudConfig: noCloudServer,
    supabaseConfig: { url: 'https://s.org', anon_key: 'key' },
  }));
});
// Stubbed globals would otherwise outlast the test.
afterEach(() => void vi.unstubAllGlobals());

// In the last case the person would say yes, so it is the link's `error` alone that keeps the app
// from restarting.
test.each([
  ['asks whoever is at their pages, and begins anew if they want it', link, true, true],
  ['leaves them alone if they don’t', link, false, false],
  ['leaves them alone if it is useless', 'https://notes.org/login-callback?error=no', true, false],
])('a link that nobody expects %s', async (_, link, isWanted, isFollowed) => {
  vi.mocked(isInside).mockReturnValue(true);
  vi.mocked(askAboutDeepLink).mockResolvedValue(isWanted);
  await receiveDeepLink(link);
  expect(restart.mock.calls).toHaveLength(isFollowed ? 1 : 0);
  // A link that is followed has to be held for the next launch; one that isn't must leave nothing
  // behind.
  expect(takeDeepLink()).toBe(isFollowed ? link : undefined);
  // The next launch then needn't ask again.
  expect(await signInOnPage.end()).toBe(isFollowed);
});

// With nobody's pages open there is nothing to interrupt: the link is held and the app restarts
// once, without a question here.
test('before anybody’s pages are open, the next launch asks', async () => {
  vi.mocked(isInside).mockReturnValue(false);
  await receiveDeepLink(link);
  expect(askAboutDeepLink).not.toHaveBeenCalled();
  expect(restart).toHaveBeenCalledOnce();
  expect(takeDeepLink()).toBe(link);
});
