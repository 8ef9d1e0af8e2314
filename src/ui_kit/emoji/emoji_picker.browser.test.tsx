/*
 * Goes through the icon picker as a user would: search, choose a tone, pick an emoji, remove the
 * icon. The calls of one mock are compared at the end, in their order.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { showInTest } from '../stack/show_in_test.tsx';
import { IconPicker } from './icon_picker.tsx';

let hide = () => {};
// Reads `hide` when it runs, so it calls what the test has put there, even after a failed check.
afterEach(() => hide());

test('an emoji is found, toned and chosen, and an icon is taken away', async () => {
  const chosen = vi.fn();
  hide = showInTest(<IconPicker canRemove onSelected={chosen} />);
  // Under a mouse whoever types is searching.
  await expect.element(page.getByLabelText('Search emoji')).toHaveFocus();
  await userEvent.keyboard('waving hand');
  // The list follows the typed text a little later, so the test waits until an emoji that doesn't
  // fit has gone.
  await expect
    .element(page.getByRole('button', { name: 'grinning face', exact: true }))
    .not.toBeInTheDocument();
  await userEvent.click(page.getByRole('button', { name: 'Choose a skin tone' }));
  await userEvent.click(page.getByRole('dialog').getByText('✋🏿'));
  await userEvent.click(page.getByRole('button', { name: 'waving hand' }));
  await userEvent.click(page.getByText('Remove icon'));
  expect(chosen.mock.calls).toEqual([[{ kind: 'emoji', text: '👋🏿' }], [{ kind: 'icon', text: '' }]]);
});
