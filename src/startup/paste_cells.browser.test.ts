import { afterEach, expect, test } from 'vitest';
import './paste_cells.ts';

afterEach(() => document.body.replaceChildren());

const quoted = '"Tea\r\n""green"""\r\n';
test.each([
  ['a cell', 'textarea', '<table><tr><td>Tea<br>\n "green"</td></tr></table>', 'Tea\n"green"'],
  ['a cell', 'input', '<style>td { color: red }</style><span>Tea<br>"green"</span>', 'Tea "green"'],
  ['what somebody has said', 'textarea', '<p>"Tea<br>""green"""</p>', null],
  ['a text alone', 'input', '', null],
] as const)('%s that is pasted into a field (%s) comes as it was seen', (_, name, html, words) => {
  const field = document.body.appendChild(document.createElement(name));
  field.focus();
  const clipboardData = new DataTransfer();
  clipboardData.setData('text/plain', quoted);
  clipboardData.setData('text/html', html);
  const event = new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true });
  field.dispatchEvent(event);
  // Else the browser pastes.
  expect(event.defaultPrevented ? field.value : null).toBe(words);
});
