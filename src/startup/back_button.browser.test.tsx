/*
 * Presses a phone's "back" and checks what it closes and when it minimizes the app. The plugin is
 * mocked, so loading back_button.ts hands its listener to `phone.pressBack`, which the tests call.
 * They all share that listener and the `minimizeApp` mock, so the later tests clear its calls
 * first.
 */
import { Capacitor } from '@capacitor/core';
import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { showMobileConfirmDialog } from '~/ui_kit/dialog/mobile_confirm_dialog.tsx';
import { openPopover } from '~/ui_kit/popover/open_popover.tsx';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { currentStack } from '~/ui_kit/stack/current_stack.ts';
import { canPop, pushForResult } from '~/ui_kit/stack/navigation.ts';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { SigningInView } from './sign_in/signing_in_view.tsx';

/** Stands in for the phone: its button, and whether the app has gone from the screen. */
const phone = vi.hoisted(() => ({ pressBack: () => {}, minimizeApp: vi.fn() }));
// Vitest moves this call above the imports, which is why `phone` has to be made with `vi.hoisted`.
vi.mock('@capacitor/app', () => ({
  App: {
    // The plugin's word is false on each press, even with pages open, so the tests pass only if
    // the listener asks the app's own stack.
    addListener: (_: 'backButton', listener: (press: { canGoBack: boolean }) => void) => {
      phone.pressBack = () => listener({ canGoBack: false });
    },
    minimizeApp: phone.minimizeApp,
  },
}));
// The listener is added while this module loads. Without the import, `pressBack` would do nothing.
await import('./back_button.ts');

let hide = () => {};
afterEach(() => hide());

test('a phone’s "back" closes what was opened last, one thing at a time, and then leaves the app', async () => {
  hide = showInTest(<h1>Home</h1>);
  await expect.element(page.getByText('Home')).toBeVisible();
  const closed: string[] = [];
  // Notes a name once its result settles, so `closed` shows the order in which things went.
  const open = (name: string, result: Promise<unknown>) => void result.then(() => closed.push(name));
  open(
    'page',
    pushForResult(() => <h1>Page</h1>),
  );
  open(
    'sheet',
    openSheet(() => 'Sheet'),
  );
  open('dialog', showMobileConfirmDialog({ caption: 'Sure?', confirmLabel: 'Yes' }));
  open('popover', openPopover({ target: document.body, draw: () => 'Menu' }).result);
  // Waits after each press until the list has grown, so that the next press meets what is then on
  // top.
  for (const all of [['popover'], ['popover', 'dialog'], ['popover', 'dialog', 'sheet']]) {
    phone.pressBack();
    await expect.poll(() => closed).toEqual(all);
  }
  phone.pressBack();
  await expect.poll(() => closed).toHaveLength(4);
  expect(phone.minimizeApp).not.toHaveBeenCalled();
  // Four presses have closed the four things. The fifth finds only the first page and minimizes
  // the app, leaving that page in the path.
  phone.pressBack();
  expect(phone.minimizeApp).toHaveBeenCalledOnce();
  expect(currentStack().path).toHaveLength(1);
});

test('at the entrance "back" closes a question, but no page: it would leave nothing but the logo', async () => {
  phone.minimizeApp.mockClear();
  const logo = { page: () => <h1>Logo</h1> };
  hide = showInTest({ routes: { '/': logo }, entrance: '/', missing: logo.page });
  await expect.element(page.getByText('Logo')).toBeVisible();
  void pushForResult(() => <h1>Try again</h1>);
  const question = showMobileConfirmDialog({ caption: 'Sure?', confirmLabel: 'Yes' });
  phone.pressBack();
  expect(await question).toBeFalsy();
  expect(phone.minimizeApp).not.toHaveBeenCalled();
  phone.pressBack();
  expect(phone.minimizeApp).toHaveBeenCalledOnce();
  // The logo and "Try again" are both still in the path: the second press left the app without
  // taking a page away.
  expect(currentStack().path).toHaveLength(2);
});

test('"back" gives up a sign-in before it leaves the app', async () => {
  phone.minimizeApp.mockClear();
  const packaged = vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(true);
  const cancelled = vi.fn();
  hide = showInTest(<SigningInView onCancel={cancelled} />);
  // A press before this would find nothing to pop and minimize the app instead of cancelling.
  await expect.poll(canPop).toBe(true);
  phone.pressBack();
  expect(cancelled).toHaveBeenCalledOnce();
  expect(phone.minimizeApp).not.toHaveBeenCalled();
  phone.pressBack();
  expect(phone.minimizeApp).toHaveBeenCalledOnce();
  packaged.mockRestore();
});

// Nothing is shown here at all, so there is nothing to pop and the first press already minimizes.
test('where only a problem is shown, "back" leaves the app', () => {
  phone.minimizeApp.mockClear();
  phone.pressBack();
  expect(phone.minimizeApp).toHaveBeenCalledOnce();
});
