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

test('the tab key leads nowhere before the text is there: what was typed waits for it', async () => {
  const text = document.createElement('textarea');
  const button = document.createElement('button');
  document.body.append(text, button);
  callKeyboard('Name');
  await userEvent.keyboard('ab{Tab}c');
  text.focus();
  await expect.poll(() => text.value).toBe('abc');
  text.remove();
  button.remove();
});
