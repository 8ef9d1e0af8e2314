/*
 * Sends made-up paste events into real fields and compares what the imported listener puts there.
 * Each case pairs the plain text of a clipboard with its HTML, since the result depends on how the
 * two fit together. Words as the outcome mean that the listener took over the paste; null means
 * that it left it to the browser.
 */
import { afterEach, expect, test } from 'vitest';
import './paste_cells.ts';

afterEach(() => document.body.replaceChildren());

const quoted = '"Tea\r\n""green"""\r\n';
/**
 * The field needs the focus, as the listener inserts with execCommand. The event has to bubble to
 * reach the window, and be cancelable, or defaultPrevented would stay false.
 */
const pasteInto = (name: string, text: string, html: string) => {
  const field = document.body.appendChild(document.createElement(name)) as HTMLInputElement;
  field.focus();
  const clipboardData = new DataTransfer();
  clipboardData.setData('text/plain', text);
  clipboardData.setData('text/html', html);
  const event = new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true });
  field.dispatchEvent(event);
  // Else the browser pastes.
  return event.defaultPrevented ? field.value : null;
};

// The quotation marks go only where the HTML shows the cell without them; marks that are part of
// the HTML's own words stay. A one-line input gets a space for the line break.
test.each([
  ['a cell', 'textarea', '<table><tr><td>Tea<br>\n "green"</td></tr></table>', 'Tea\n"green"'],
  ['a cell', 'input', '<style>td { color: red }</style><span>Tea<br>"green"</span>', 'Tea "green"'],
  ['what somebody has said', 'textarea', '<p>"Tea<br>""green"""</p>', null],
  ['a text alone', 'input', '', null],
] as const)('%s that is pasted into a field (%s) comes as it was seen', (_, name, html, words) => {
  expect(pasteInto(name, quoted, html)).toBe(words);
});

test('no number becomes another one on its way from a page into a field', () => {
  const price = '<p>€ 850<sup>1</sup></p>';
  expect(pasteInto('input', '€ 8501', price)).toBe('€ 850¹');
  const lines =
    '<p>about 10<span style="vertical-align: super">6</span></p><p>CO<sub>2</sub>, the 1<sup>st</sup></p>';
  expect(pasteInto('textarea', 'about 106\n\nCO2, the 1st', lines)).toBe('about 10⁶\n\nCO₂, the 1st');
  expect(pasteInto('input', 'the 1st', 'the 1<sup>st</sup>')).toBe(null);
  expect(pasteInto('input', 'other words: 106', '10<sup>6</sup>')).toBe(null);
});

// The plain text runs the struck words into the new ones: 850 and 900 arrive as 850900, and 900 is
// left. Without a replacement in the same line, struck words stay.
test.each([
  ['of a word processor', '850900', '<span><del>850</del></span><span><ins>900</ins></span>', '900'],
  ['of several words', '£4 200 net4 900', '£<del>4 200 net</del><ins>4 900</ins>', '£4 900'],
  ['before words', 'about 12 10 m2', '<p>about <u>12</u> <del>10</del> m<sup>2</sup></p>', 'about 12 m²'],
  ['of a shop', '£10 £8', '<p><del>£10</del> <ins>£8</ins></p>', '£8'],
  ['that only strikes words through', 'no tea', '<p><del>no</del> tea</p>', null],
  ['of another line', 'tea\n12', '<p><del>tea</del></p><p><u>12</u></p>', null],
])('a correction %s doesn’t run into what stands in its place', (_, text, html, words) => {
  expect(pasteInto('textarea', text, html)).toBe(words);
});
