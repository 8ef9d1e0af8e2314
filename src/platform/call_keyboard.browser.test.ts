import { expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { callKeyboard, isKeyboardCalled } from './call_keyboard.ts';

test('Escape before the text is there gives the focus back', async () => {
  const button = document.body.appendChild(document.createElement('button'));
  button.focus();
  callKeyboard('Name');
  expect(document.activeElement).not.toBe(button);
  await userEvent.keyboard('{Escape}');
  expect([document.activeElement, isKeyboardCalled()]).toEqual([button, false]);
  button.remove();
});
