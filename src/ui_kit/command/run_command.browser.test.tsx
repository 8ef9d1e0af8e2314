/*
 * Checks in a real browser that runCommand undoes and reports only failures, and that showMessage
 * shows its messages in turn. Both tests read the bar by its status role, which is there even
 * while it is empty.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { makeFailure, makeSuccess } from '~/base/result.ts';
import { showMessage } from '../message_bar/messages.ts';
import { showInTest } from '../stack/show_in_test.tsx';
import { runCommand } from './run_command.ts';

let hide = () => {};
afterEach(() => hide());

test('a failed command says so and puts the old state back', async () => {
  hide = showInTest(<p>Page</p>);
  const undo = vi.fn();
  await runCommand(Promise.resolve(makeSuccess(1)), { undo });
  expect(undo).not.toHaveBeenCalled();
  await expect.element(page.getByRole('status')).toHaveTextContent('');

  const failure = makeFailure({ msg: 'The disk is full' });
  // Compared by identity: the caller gets the very result that was sent. The undo mock is shared
  // with the success above, so being called once covers both runs.
  expect(await runCommand(Promise.resolve(failure), { undo })).toBe(failure);
  expect(undo).toHaveBeenCalledOnce();
  await expect.element(page.getByRole('status')).toHaveTextContent('The disk is full');
});

test('messages wait for each other, and tell when they close', async () => {
  hide = showInTest(<p>Page</p>);
  const closed = vi.fn();
  const bar = page.getByRole('status');
  showMessage('First', { duration: 100, onClose: closed });
  showMessage('First', { duration: 100, onClose: closed });
  // However busy the machine is, it is still there to be tapped.
  showMessage('Second', { showCancel: true, duration: 1_000_000 });
  await expect.element(bar).toHaveTextContent('Second');
  // The two equal messages come to one showing: by the time the second text is up, the shared
  // callback has run once, not twice.
  expect(closed).toHaveBeenCalledOnce();
  await page.getByText('Cancel').click();
  await expect.element(bar).toHaveTextContent('');
});
