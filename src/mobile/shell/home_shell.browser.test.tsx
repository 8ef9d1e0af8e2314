/*
 * Renders the shell in a browser, flips the shared unread flag and compares the rectangles of the
 * bell's drawing and of the mark beside it. The flag is module state that outlives the shell, so
 * it is put back after the test.
 */
import { afterEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { services } from '~/base/services.ts';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { type AuthService, authServiceKey } from '~/user/auth/auth_service.ts';
import { WorkspaceInMemory } from '~/workspace/testing/workspace_in_memory.ts';
import { hasUnread } from './has_unread.ts';
import { MobileHomeShell } from './mobile_home_shell.tsx';

let hide = () => {};
afterEach(() => {
  hide();
  hasUnread.state = false;
});

test('the mark of an unread reminder lies on the bell', async () => {
  await WorkspaceInMemory.start();
  // The bar is there before anybody knows who is signed in.
  const service: Partial<AuthService> = { getUser: () => new Promise(() => {}) };
  services.register(authServiceKey, () => service as AuthService);
  const shell = { page: () => <MobileHomeShell selected="/home" select={() => {}} pages={null} /> };
  hide = showInTest({ routes: { '/': shell }, missing: shell.page });
  const bell = page.getByRole('tab', { name: 'Notifications' });
  await expect.element(bell).toBeVisible();
  hasUnread.state = true;
  // The mark has no role or text to look for, so it is found as the element next to the svg.
  // Polling gives React the time to render after the store has changed.
  await expect.poll(() => bell.element().querySelector('svg + *')).not.toBeNull();
  const [drawing, mark] = [...bell.element().children].map((part) => part.getBoundingClientRect());
  // For a drawing that spans 100 to 124 across, the mark has to start beyond 112 and end by 124.
  // The same halves hold from top to bottom, which leaves the upper right quarter.
  expect(mark!.left).toBeGreaterThan(drawing!.left + drawing!.width / 2);
  expect(mark!.right).toBeLessThanOrEqual(drawing!.right);
  expect(mark!.top).toBeGreaterThanOrEqual(drawing!.top);
  expect(mark!.bottom).toBeLessThan(drawing!.top + drawing!.height / 2);
});
