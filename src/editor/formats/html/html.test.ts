/*
 * Checks the way from stored blocks to HTML and back, and the reading of HTML from elsewhere. Both
 * directions meet in the same JSON: `write` turns it into nodes and then markup, while `read`
 * turns markup into a document and back to JSON, so a round trip can be compared whole. The tests
 * begin with such round trips and with markup that other programs need, go on to a table of short
 * HTML samples with the blocks expected of each, and end with broken, very deep and explosively
 * growing input. They share no state, so their order doesn't matter.
 */
import katex from 'katex';
import { expect, test } from 'vitest';
import { fc } from '~/base/testing/chance.ts';
import type { NodeJson } from '~/editor/core/node.ts';
import {
  block,
  blockWith,
  bullet,
  divider,
  heading,
  table,
} from '~/editor/services/testing/stored_blocks.ts';
import { pageOf, rich, samplePage, task, types } from '../testing/sample_page.ts';
import { parseHtml } from './parse_html.ts';
import { blocksIn, htmlToDocument } from './read_html.ts';
import { blocksToHtml, htmlText } from './write_html.ts';

const read = (html: string) => htmlToDocument(html).toJson();
/**
 * The blocks pass through a page first, as the writer takes nodes, not JSON. Only the root's
 * children are written, so the page itself leaves no element around them.
 */
const write = (...blocks: readonly NodeJson[]) =>
  htmlText(blocksToHtml(pageOf(...blocks).root.children, types));

test('a page is the same after a way through HTML', () => {
  const html = write(...samplePage);
  // The snapshot pins the markup itself. The round trip below would still pass if writer and
  // reader changed together, though other programs would then get something different.
  expect(html).toMatchSnapshot();
  expect(read(html)).toEqual(pageOf(...samplePage).toJson());
});

test('colours and blanks come along', () => {
  // HTML would merge or drop the blanks at the ends, the double one and the tab. Both colours are
  // far enough from grey to be kept when read: the channels 0xdb, 0x36 and 0x36 lie 165 apart, and
  // less than 24 would count as grey. The second also has an alpha of 0x7f, which has to survive.
  const line = rich(
    { insert: ' two  blanks', attributes: { font_color: '0xffdb3636', bg_color: '0x7fffe088' } },
    { insert: '\tand a tab ' },
  );
  expect(read(write(line))).toEqual(pageOf(line).toJson());
});

test('the lines of a cell stay in it, also in an office’s spreadsheet', () => {
  const html = write(table(['two\nlines', 'a'], ['', 'b']), block('paragraph', 'c\nd'));
  // Takes each break with the letters that touch it. `table` gets its cells by columns, so the
  // empty string is the second heading, whose bare break shows up without letters. Only the break
  // between a cell's words carries the style; the paragraph's has none.
  const breaks = html.match(/\w*<br[^>]*>\w*/g);
  expect(breaks).toEqual(['two<br style="mso-data-placement: same-cell">lines', '<br>', 'c<br>d']);
});

test('a cell says that it is a text where an office’s spreadsheet would read something else', () => {
  // Typed into a spreadsheet, 01067 would lose its zero, 1/2 could become a date and 1e5 the
  // number 100000.
  const asTexts = ['01067', '+4930123', '4012345678901', '1/2', '10-12', '1e5', '=5', '- tea', '+ Ann'];
  // Near misses that must stay unmarked: 0.5 begins with a zero as 01067 does, 1/2/2031 has a year
  // where 1/2 has none, and "- 5 €" is an amount where "- tea" is not.
  const others = ['0', '0.5', '850', '-3', '+3.5', '1/2/2031', '8:30', '- 5 €', 'tea', ''];
  // All values form one column. The "a" fills the heading row, a `th`, so the pattern for `td`
  // below never sees it.
  const html = write(table(['a', ...asTexts, ...others]));
  const marked = [...html.matchAll(/<td style="mso-number-format: '\\@'"><p>([^<]*)/g)].map(
    ([, text]) => text,
  );
  expect(marked).toEqual(asTexts);
});

test('what runs to the left says so, as other programs don’t look at the letters', () => {
  const html = write(
    block('paragraph', 'שלום, 12 ₪.'),
    bullet('תה', bullet('tea')),
    bullet('cup'),
    table(['מחיר', '5'], ['יום', 'May']),
    block('paragraph', 'Bye'),
  );
  // Line breaks are put in before the parts of the table only to make the expectation readable. A
  // direction is stated just where it differs from the one around it: "cup" and "May" stand
  // against their list and table, while "5" has no letters and gets none.
  expect(html.replace(/<(thead|tbody|table)/g, '\n<$1').split('\n')).toEqual([
    '<p dir="rtl">שלום, 12 ₪.</p><ul dir="rtl"><li>תה<ul dir="ltr"><li>tea</li></ul></li><li dir="ltr">cup</li></ul>',
    '<table border="1" cellpadding="6" style="border-collapse: collapse" dir="rtl">',
    '<thead><tr><th><p>מחיר</p></th><th><p>יום</p></th></tr></thead>',
    '<tbody><tr><td><p>5</p></td><td><p dir="ltr">May</p></td></tr></tbody></table><p>Bye</p>',
  ]);
});

test('what is stored never becomes markup or a style of its own', () => {
  // Would end an attribute and its tag, then open a script, if it were written as it is.
  const evil = '"><script>x</script>';
  const html = write(
    rich(
      {
        insert: evil,
        attributes: { href: `javascript:${evil}`, font_color: `red;${evil}`, font_family: evil },
      },
      { insert: 'a', attributes: { href: `https://x.de/${evil}` } },
    ),
    blockWith('code', evil, { language: evil }),
    { type: 'image', data: { url: `javascript:${evil}` } },
  );
  // The text may still appear with its signs escaped, as the pattern looks for a real tag. That no
  // style is left means that the unusable colour and font are dropped, not merely escaped.
  expect(html).not.toMatch(/<script|javascript:|style=/);
});

test('a formula, which pages hold twice, is one in the line', () => {
  const tex = 'E=mc^2';
  const html = katex.renderToString(tex);
  const formula = { insert: '$', attributes: { formula: tex } };
  const line = rich({ insert: 'So ' }, formula, formula, { insert: ' it is' });
  // KaTeX's own element holds MathML and drawing together and must count once. The bare `math`
  // behind it is a formula of its own, hence two in the expected line.
  expect(read(`<p>So ${html}${/<math.*math>/.exec(html)} it is`)).toEqual(pageOf(line).toJson());
  // Without the annotation, the TeX has to be rebuilt from the MathML elements, and must come out
  // the same.
  const withoutTex = html.replace(/<annotation.*annotation>/, '');
  const copied = rich({ insert: 'So ' }, formula, { insert: ' it is' });
  expect(read(`<p>So ${withoutTex} it is`)).toEqual(pageOf(copied).toJson());
});

const bold = (insert: string, more = {}) => ({ insert, attributes: { bold: true, ...more } });

// Each row has a name, the HTML and the blocks expected. In the row on numbers, 7 follows 3 where
// 4 was due, so an empty line comes between; "c" is 8 and needs no number. The reversed list of
// two counts 2, 1, and as 1 isn't 3, it is parted too. The list from 9 simply goes on after 8, but
// "g" starts at 1 again and is parted.
test.each<[string, string, ...NodeJson[]]>([
  [
    'each word has the looks around it, and only those',
    '<b>x<i>y</i></b>z',
    rich(bold('x'), bold('y', { italic: true }), { insert: 'z' }),
  ],
  [
    'a style takes a format back',
    '<b style="font-weight:normal"><p>a <b>b</b></p></b>',
    rich({ insert: 'a ' }, bold('b')),
  ],
  [
    'loose text makes paragraphs',
    'text<p>x</p>\n more',
    block('paragraph', 'text'),
    block('paragraph', 'x'),
    block('paragraph', 'more'),
  ],
  [
    'blanks of the source count as one',
    '<p>\n  a\n  <i> b</i>\n</p>\n<div>\n</div>',
    rich({ insert: 'a ' }, { insert: 'b', attributes: { italic: true } }),
  ],
  [
    'an unknown element is read',
    '<main><my-box>a<font>b</font></my-box><section><h5>c</h5></section></main>',
    block('paragraph', 'ab'),
    heading('c', 5),
  ],
  [
    'a list beside its item is beneath it',
    '<ul><li><p>a</p></li><ul><li>b</li></ul><li>c</li></ul>',
    bullet('a', bullet('b')),
    bullet('c'),
  ],
  [
    'a list goes on from its number',
    '<ol start="3"><li>a<li>b</ol>',
    blockWith('numbered_list', 'a', { number: 3 }),
    block('numbered_list', 'b'),
  ],
  [
    'each item keeps its number: an empty line parts those that nobody would count so',
    '<ol><li value="3">a<li value="7">b<li>c<ol reversed><li>d<li>e</ol></ol><ol start="9"><li>f</ol><ol><li>g</ol>',
    blockWith('numbered_list', 'a', { number: 3 }),
    block('paragraph', ''),
    blockWith('numbered_list', 'b', { number: 7 }),
    block(
      'numbered_list',
      'c',
      blockWith('numbered_list', 'd', { number: 2 }),
      block('paragraph', ''),
      block('numbered_list', 'e'),
    ),
    block('numbered_list', 'f'),
    block('paragraph', ''),
    block('numbered_list', 'g'),
  ],
  [
    'a box makes its line a task',
    '<ul><li><input type="checkbox" checked> a<ul><li>b</li></ul></li></ul>',
    task('a', true, bullet('b')),
  ],
  ['code keeps its lines', '<pre>a\n\n  b<br>c</pre><hr>', block('code', 'a\n\n  b\nc'), divider],
  [
    'each line of a quote is one',
    '<blockquote><p>a</p><p>b<br>c</p></blockquote>',
    block('quote', 'a'),
    block('quote', 'b\nc'),
  ],
  [
    "a page's own ink and paper are no colours",
    '<span style="color: rgb(32, 33, 34); background-color: rgb(255, 255, 255)">a</span><span style="color: rgb(200, 0, 0)">b</span>',
    rich({ insert: 'a' }, { insert: 'b', attributes: { font_color: '0xffc80000' } }),
  ],
  [
    'marked words keep their colours, however they are written',
    '<span style="background:#ffff00;mso-highlight:yellow">a</span><span style="background: #00ff00 none repeat">b</span><mark>c</mark><font color="#ff0000">d</font>',
    rich(
      { insert: 'a', attributes: { bg_color: '0xffffff00' } },
      { insert: 'b', attributes: { bg_color: '0xff00ff00' } },
      { insert: 'c', attributes: { bg_color: '0xffffff00' } },
      { insert: 'd', attributes: { font_color: '0xffff0000' } },
    ),
  ],
  [
    'links lead only where links can',
    '<a href="javascript:x">a</a><a href="/b">b</a><a href="tel:1">c</a>',
    rich({ insert: 'ab' }, { insert: 'c', attributes: { href: 'tel:1' } }),
  ],
  [
    'what a page hides or runs is no text',
    '<title>t</title><style>p{}</style><script>x</script><p style="display: none">y</p>a',
    block('paragraph', 'a'),
  ],
  [
    'a picture among words stands below them, and so does the place of one that can’t be had',
    '<p>so <img src="https://x.de/a.png" alt="sun"> <img src="cid:1" alt="warm"></p><img src="data:x">',
    block('paragraph', 'so'),
    { type: 'image', data: { url: 'https://x.de/a.png', align: 'center' } },
    { type: 'image', data: { url: 'about:invalid', align: 'center' } },
  ],
  ['', ''],
])('%s', (_, html, ...blocks) => {
  // The last row has no blocks: empty HTML must give the same as a page made of nothing.
  expect(read(html)).toEqual(pageOf(...blocks).toJson());
});

test('the rows of a table count on over its parts, and each has as many cells', () => {
  const html = `<table><thead><tr><th>a</th></tr></thead>
    <tbody><tr><td><p>b</p></td><td>c</td></tr></tbody><tfoot><tr></tr></tfoot></table>`;
  // By columns again: the heading row lacks a second cell and the footer's row has none, so both
  // are filled up to two.
  const { children } = table(['a', 'b', ''], ['', 'c', '']);
  expect(read(html).document.children![0]!.children).toEqual(children);
});

test('nothing that comes from outside stops the reading, and all of it can be used', () => {
  const tags =
    'p div ul ol li table tr td pre b i a span br img input h1 blockquote svg math template select'.split(
      ' ',
    );
  // Picks a tag, then one of four forms. The third never closes its quote, so it swallows what
  // follows up to the next one.
  const parts = fc.oneof(
    fc
      .constantFrom(...tags)
      .chain((tag) =>
        fc.constantFrom(
          `<${tag}>`,
          `</${tag}>`,
          `<${tag} style="x:`,
          `<${tag} type=checkbox href=a src=http:b>`,
        ),
      ),
    fc.string({ maxLength: 5 }),
  );
  fc.assert(
    fc.property(fc.array(parts, { maxLength: 40 }), (html) => {
      // There is nothing to compare: the test fails when reading throws, or when writing what was
      // read does.
      for (const node of htmlToDocument(html.join('')).root.children) write(node.toJson());
    }),
    { numRuns: 10_000 },
  );
  // 80,000 elements inside each other, none closed. Code that calls itself for each level could
  // run out of stack here.
  const deep = `${'<div><ul><li><b>'.repeat(20_000)}at the bottom`;
  expect(write(...read(deep).document.children!)).toContain('at the bottom');
});

test('a small page that asks for millions of elements is read up to what a large one has', () => {
  // Each `b` needs an attribute of its own, since HTML parsers reopen at most three alike. Every
  // later paragraph reopens all 2000, which would make 4 million elements of a short text.
  const open = Array.from({ length: 2000 }, (_, at) => `<b x=${at}>`).join('');
  const page = parseHtml(`<p>first${open}${'<p>x'.repeat(2000)}`);
  expect(page.isWhole).toBe(false);
  // What was read before the limit remains usable, though the page isn't whole.
  expect(blocksIn(page)[0]!.delta!.toPlainText()).toBe('first');
});
