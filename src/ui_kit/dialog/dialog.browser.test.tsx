import { afterEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { showInTest } from '../stack/show_in_test.tsx';
import { showMobileConfirmDialog } from './mobile_confirm_dialog.tsx';

let hide = () => {};
afterEach(() => hide());

test('only a confirmation confirms', async () => {
  hide = showInTest(<p>Page</p>);
  await expect.element(page.getByText('Page')).toBeVisible();

  let answer = showMobileConfirmDialog('Restart now?');
  await userEvent.click(page.getByText('OK'));
  expect(await answer).toBe(true);

  answer = showMobileConfirmDialog('Restart now?');
  await userEvent.keyboard('{Escape}');
  expect(await answer).toBe(false);

  answer = showMobileConfirmDialog({ caption: 'It is gone for good.', confirmLabel: 'Delete' });
  const dialog = page.getByRole('dialog', { name: 'It is gone for good.' });
  await expect.element(dialog).toHaveFocus();
  await userEvent.click(dialog.getByText('Cancel'));
  expect(await answer).toBe(false);

  answer = showMobileConfirmDialog({ caption: 'It is gone for good.', confirmLabel: 'Delete' });
  await userEvent.click(document.body, { position: { x: 10, y: 10 } });
  expect(await answer).toBe(false);
});
