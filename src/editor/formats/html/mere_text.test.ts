/*
 * Checks what the HTML and the plain text of a clipboard become together: no blocks at all where
 * the text alone says everything, otherwise paragraphs or code. Each row hands both to the reader,
 * and only the types of the blocks are compared, not their words.
 */
import { expect, test } from 'vitest';
import { types } from '../testing/sample_page.ts';
import { readClipboardHtml } from './read_clipboard_html.ts';

const file = (text: string) =>
  `<pre style="color: rgb(0, 0, 0); overflow-wrap: break-word; white-space: pre-wrap;">${text}</pre>`;
/**
 * None of the five filled lines may look like code, since a single match is enough: 1 × 6 ≥ 5.
 * Hence near misses such as a bracket after a space and a semicolon after a letter.
 */
const notes =
  'Packing list\n\nTent (the green one); pegs\nhttps://camp.example/site?id=4\n - stove = borrowed;\n - cups -> Ann (4).';
const program = 'def add(a, b):\n    return a + b\n\nprint(add(1, 2))';
/**
 * Two of four lines have gaps of three or more spaces; 2 × 6 ≥ 4 makes them columns.
 */
const chords = 'C          G\nOver the hills\nAm         F\nand far away';

// The words "npm install x" don't look like code, so those rows rest on the markup alone.
test.each<[string, string, string, string[]]>([
  ['a text file', file(notes), notes, []],
  ['a text file of a browser that copies no styles', `<pre>${notes}</pre>`, notes, []],
  [
    'a plain mail with what it answers',
    `<div class="moz-text-plain"><pre class="moz-quote-pre" wrap="">Yes! <a class="moz-txt-link-freetext" href="https://a.example">https://a.example</a></pre><blockquote type="cite"><pre class="moz-quote-pre">Coming?</pre></blockquote></div>`,
    'Yes! https://a.example\n\n> Coming?',
    [],
  ],
  [
    'a plain mail in a letter',
    `<p>See below</p><pre class="moz-quote-pre">Dear Ann,\nthe hall is free</pre>`,
    'See below\nDear Ann,\nthe hall is free',
    ['paragraph', 'paragraph'],
  ],
  ['a program that is a file', file(program), program, ['code']],
  ['chords above their words', file(chords), chords, ['code']],
  ['code of a page', '<pre style="font: 12px monospace">npm install x</pre>', 'npm install x', ['code']],
  ['code that says so', '<pre><code>npm install x</code></pre>', 'npm install x', ['code']],
  ['code in a language', '<pre class="language-sh">npm install x</pre>', 'npm install x', ['code']],
  ['coloured code', '<pre><span class="k">npm</span> install x</pre>', 'npm install x', ['code']],
  ['code beside words', '<p>Run</p><pre>npm install x</pre>', 'Run\nnpm install x', ['paragraph', 'code']],
])('%s comes as what it is', (_, html, text, expected) => {
  const { blocks } = readClipboardHtml({ html, text }, types);
  expect(blocks.map(({ type }) => type)).toEqual(expected);
});
