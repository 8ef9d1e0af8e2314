/*
 * Runs small pieces of HTML, each with the plain text beside it, through the whole HTML reader and
 * compares the text of the blocks that come out. A row of the table holds a name, the HTML, that
 * plain text and the lines expected. The plain text is matched against the words of the HTML, and
 * its line breaks and tabs decide where a line ends or a blank goes in. As the reader makes its
 * other passes too, rows about raised digits and lists stand here as well.
 */
import { expect, test } from 'vitest';
import { parseHtml } from './parse_html.ts';
import { blocksIn } from './read_html.ts';

/**
 * Takes the top blocks only: what stands beneath a list item is left out, so the item with "a" and
 * "b" gives just "a". A block without a delta gives undefined and still takes its place. The HTML
 * is parsed anew in each call because reading changes the text nodes of the tree.
 */
const linesIn = (html: string, text: string) =>
  blocksIn(parseHtml(html), text).map(({ delta }) => delta?.toPlainText());

/** As browsers copy them: of most styles the HTML knows nothing. */
test.each<[string, string, string, string[]]>([
  [
    'a grid, whose frame the browser leaves out',
    '<span>Rent</span><span>1</span><b>250 €</b><span style="display: inline">loose</span>',
    'Rent\n1\n250 €\nloose',
    ['Rent', '1', '250 €', 'loose'],
  ],
  [
    'a page that was written with line breaks',
    '<div>\n  <label>Check-in</label>\n  <span>Fri, Jan 8</span>\n  <label>Check-out</label></div>',
    '\nCheck-in\nFri, Jan 8\nCheck-out',
    ['Check-in', 'Fri, Jan 8', 'Check-out'],
  ],
  [
    'cells that are no table',
    '<div><span>Rent</span><span>250</span></div><div><span>Gas</span><span>50</span></div>',
    'Rent\t250\nGas\t50',
    ['Rent 250', 'Gas 50'],
  ],
  [
    'boxes with their words',
    '<label><input type=checkbox checked>Milk</label><label><input type=checkbox>Eggs</label>',
    'Milk\nEggs',
    ['Milk', 'Eggs'],
  ],
  [
    'a sentence with a link that has a picture, words for screen readers and a formula',
    '<p>See <a style="display: inline-flex"><i>↗</i><b>our page</b></a>, <span style="display: none">1</span>so <b>far</b>.</p>',
    'See \n↗\nour page\n, so far.',
    ['See ↗our page, so far.'],
  ],
  [
    'signs of a list that only the text has',
    '<ul><li><b>a</b><i>b</i></li></ul><p><b>c</b><i>d</i>',
    '• a\nb\n\nc\nd',
    ['a', 'c', 'd'],
  ],
  [
    'words that a margin sets apart, and a letter that none does',
    '<p><span style="margin: 0px 6px">red</span><span style="margin: 0px 6px">blue</span></p><span style="float: left">Phone</span><b>+49 1</b><span style="margin: 1px 1em">.</span><p><b style="float: left">O</b>nce</p><p><i style="margin-right: 1px">a</i>b',
    'redblue\nPhone+49 1.\n\nOnce\n\nab',
    ['red blue', 'Phone +49 1.', 'Once', 'ab'],
  ],
  ['a heading, which stays one', '<h2><span>Rust</span><span>1.95</span></h2>', 'Rust\n1.95', ['Rust 1.95']],
  ['lines of code', '<pre><code><span>a</span><span>  b</span></code></pre>', 'a\n  b', ['a\n  b']],
  [
    'a text that keeps its own lines',
    '<p style="white-space: pre-wrap"><b>so</b>\n  <i>it</i><i>is</i></p>',
    'so\n  it\nis',
    ['so\n  it', 'is'],
  ],
  [
    'lines of code that are elements',
    '<pre><div>a</div><div><br></div><div>  b</div><ol><li>c</li></ol></pre>',
    '',
    ['a\n\n  b\nc'],
  ],
  ['a part of a line', '<a href="https://e.example">this page</a> ', ' this page ', [' this page ']],
  ['a part of a line whose edge can’t break', '<span>big&nbsp;</span>', 'big ', ['big ']],
  [
    'blanks of the browser between elements',
    '<b>so</b><span class="Apple-converted-space">&nbsp;</span><i>it</i> is 5&nbsp;km',
    'so it is 5 km',
    ['so it is 5\u00a0km'],
  ],
  ['a whole line', '<p>so <b>big</b> </p>', 'so big ', ['so big']],
  [
    'raised and lowered digits',
    '3·10<sup>−6</sup> m<span style="vertical-align: super">2</span>, H<sub>2</sub>O, 1<sup>st</sup><sup>[<a>3</a>]</sup>',
    '',
    ['3·10⁻⁶ m², H₂O, 1st[3]'],
  ],
  [
    'raised signs that aren’t digits alone, none of which joins a number',
    `to 12<sup><a>3</a>,<a>4</a></sup> by 2019<sup>5–7</sup>, O(2<sup><i>n</i></sup>), 10<sup>2.5</sup>, 10<sup>½</sup>, ١٠<sup>٦</sup>, 9<sup>3a</sup>,
5<sup>2 of them</sup>, C<sub>n</sub>H<sub>2n+2</sub>, T<sub>max</sub>, XIX<sup>e</sup>, 7<sup>h</sup>30, 25<sup>°</sup>C, tea<sup>*</sup>`,
    '',
    [
      'to 12³,⁴ by 2019⁵⁻⁷, O(2ⁿ), 10².⁵, 10¹⁄², ١٠⁶, 9³ᵃ, 5 2 of them, CₙH₂ₙ₊₂, Tmax, XIXe, 7h30, 25°C, tea*',
    ],
  ],
])('%s', (_, html, text, lines) => {
  // Number and order of the lines count too, so a wrong split fails like a wrong blank. In
  // "Rent\t250\nGas\t50" the tab after four signs adds a blank to "Rent", while the line break
  // after seven adds nothing, since the two divs already part the lines.
  expect(linesIn(html, text)).toEqual(lines);
});
