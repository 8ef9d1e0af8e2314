/*
 * Checks what becomes of keys and pastes that arrive before there is a text to write in. Each test
 * calls the keyboard, which moves the focus to an invisible field, and then types there. Focusing
 * a real text hands the words over one by one after a microtask, so the tests poll for the result.
 */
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
  // Without `keepsTabs` the Tab is swallowed, and "c" simply follows "b" in the field.
  await userEvent.keyboard('ab{Tab}c');
  text.focus();
  await expect.poll(() => text.value).toBe('abc');
  text.remove();
  button.remove();
});

test('a paste before the text is there keeps its formatting, between the words typed before and after', async () => {
  const text = document.body.appendChild(document.createElement('textarea'));
  let html: string | undefined;
  text.addEventListener('paste', (event) => {
    html = event.clipboardData!.getData('text/html');
  });
  const call = callKeyboard('Name');
  await userEvent.keyboard('a');
  const clipboardData = new DataTransfer();
  clipboardData.setData('text/plain', '1. one\n2. two');
  clipboardData.setData('text/html', '<ol><li>one<li>two</ol>');
  // An event made by a script inserts nothing by itself: the field's own listener puts the words
  // in.
  const pasted = new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true });
  document.activeElement!.dispatchEvent(pasted);
  await userEvent.keyboard('b');
  // While it waits, the paste counts as its plain text, at the place where it came.
  expect(call.words()).toBe('a1. one\n2. twob');
  text.focus();
  await expect.poll(() => text.value).toBe('a1. one\n2. twob');
  expect(html).toBe('<ol><li>one<li>two</ol>');
  text.remove();
});

test('Tab chooses among the words that an input method suggests: it is no part of the text', async () => {
  // With `keepsTabs` a plain Tab would be added to the words. This one is left to the input
  // method, so its default stays and the words are unchanged.
  const call = callKeyboard('Name', { typed: '東', keepsTabs: true });
  const pressed = new KeyboardEvent('keydown', { key: 'Tab', isComposing: true, cancelable: true });
  document.activeElement!.dispatchEvent(pressed);
  // Calling it also removes the field, so the keyboard no longer counts as called.
  expect([call(), pressed.defaultPrevented]).toEqual(['東', false]);
});
