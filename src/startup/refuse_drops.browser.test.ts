/*
 * Sends made-up dragover events to elements of the page and checks which ones the listener
 * cancels. The bare import is enough to add it.
 */
import { afterEach, expect, test } from 'vitest';
import './refuse_drops.ts';

afterEach(() => document.body.replaceChildren());

const link = new DataTransfer();
link.setData('text/uri-list', 'https://example.com/soup');
const file = new DataTransfer();
file.items.add(new File(['soup'], 'soup.txt'));

test.each([
  ['a link on the page', link, 'main', true],
  ['a link on a field, as words', link, 'textarea', false],
  ['a file on a field', file, 'textarea', true],
])('the browser opens nothing in the app’s place: %s', (_, dataTransfer, name, isRefused) => {
  const place = document.body.appendChild(document.createElement(name));
  // It has to bubble to reach the listener on the window, and without `cancelable`
  // `defaultPrevented` would stay false.
  const event = new DragEvent('dragover', { dataTransfer, bubbles: true, cancelable: true });
  place.dispatchEvent(event);
  expect(event.defaultPrevented).toBe(isRefused);
});
