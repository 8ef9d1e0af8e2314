/*
 * Runs the confirm and text dialogs in a real browser, with true taps and keys. Each test first
 * shows a page and waits until it is visible, as the dialogs open on the current page stack.
 * Awaiting an answer before asking again matters too, since an equal question that is still open
 * is turned down.
 */
import { afterEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { showInTest } from '../stack/show_in_test.tsx';
import { showMobileConfirmDialog } from './mobile_confirm_dialog.tsx';
import { showTextDialog } from './text_dialog.tsx';

let hide = () => {};
afterEach(() => hide());

test('only a confirmation confirms', async () => {
  hide = showInTest(<p>Page</p>);
  await expect.element(page.getByText('Page')).toBeVisible();

  let answer = showMobileConfirmDialog('Restart now?');
  await userEvent.click(page.getByText('OK'));
  expect(await answer).toBe(true);

  // The same words may be asked again here, because the first answer has come and its label is no
  // longer among the open questions.
  answer = showMobileConfirmDialog('Restart now?');
  await userEvent.keyboard('{Escape}');
  expect(await answer).toBe(false);

  answer = showMobileConfirmDialog({ caption: 'It is gone for good.', confirmLabel: 'Delete' });
  const dialog = page.getByRole('dialog', { name: 'It is gone for good.' });
  // The focus is on the dialog itself, which its tabIndex of -1 allows, and not on one of the
  // choices.
  await expect.element(dialog).toHaveFocus();
  await userEvent.click(dialog.getByText('Cancel'));
  expect(await answer).toBe(false);

  answer = showMobileConfirmDialog({ caption: 'It is gone for good.', confirmLabel: 'Delete' });
  // A point near the corner lies outside the box in the middle, so the tap lands on the scrim.
  await userEvent.click(document.body, { position: { x: 10, y: 10 } });
  expect(await answer).toBe(false);
});

test('a second tap asks nothing twice', async () => {
  hide = showInTest(<p>Page</p>);
  await expect.element(page.getByText('Page')).toBeVisible();
  // The first call runs up to its await and notes its label before the second begins. The second
  // finds the label on the same stack and answers false without opening anything, so a single OK
  // settles both.
  const answers = [showMobileConfirmDialog('Delete it?'), showMobileConfirmDialog('Delete it?')];
  await userEvent.click(page.getByText('OK'));
  expect(await Promise.all(answers)).toEqual([true, false]);
});

test('the Enter that ends a composed word is the word’s, also where the browser tells of it later', async () => {
  hide = showInTest(<p>Page</p>);
  await expect.element(page.getByText('Page')).toBeVisible();
  const answer = showTextDialog({ title: 'Rename', text: '資料', hint: '' });
  const field = page.getByRole('textbox');
  await expect.element(field).toHaveFocus();
  const enter = { key: 'Enter', bubbles: true, cancelable: true };
  // Key code 229 marks a key that the input method handles, even where isComposing is already
  // false. Had either of these two events closed the dialog, the answer would be 資料, without the
  // last character.
  field.element().dispatchEvent(new KeyboardEvent('keydown', { ...enter, keyCode: 229 }));
  field.element().dispatchEvent(new KeyboardEvent('keydown', { ...enter, isComposing: true }));
  // The caret starts behind the old text, so the typed character is added at its end.
  await userEvent.keyboard('室{Enter}');
  expect(await answer).toBe('資料室');
});
