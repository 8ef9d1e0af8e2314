/*
 * Checks the Markdown writer mostly by reading its output back with a separate parser. Stored
 * blocks become a page, the page becomes Markdown, and the parsed tree is boiled down to short
 * words and nested lists that are easy to compare. Fixed pages cover the kinds of block and the
 * numbering of lists, while random runs of awkward words cover escaping and links. Only the test
 * for prices looks at the written string itself.
 */
import type { Nodes, RootContent } from 'mdast';
import { fromMarkdown } from 'mdast-util-from-markdown';
import { gfmFromMarkdown } from 'mdast-util-gfm';
import { toString as textOf } from 'mdast-util-to-string';
import { gfm } from 'micromark-extension-gfm';
import { expect, test } from 'vitest';
import { fc } from '~/base/testing/chance.ts';
import type { NodeJson } from '~/editor/core/node.ts';
import { paragraph } from '~/editor/core/testing/check_transaction.ts';
import {
  block,
  blockWith,
  bullet,
  divider,
  heading,
  table,
} from '~/editor/services/testing/stored_blocks.ts';
import { pageOf, rich, task, types } from '../testing/sample_page.ts';
import { documentToMarkdown } from './write_markdown.ts';

/** What another program makes of the page: a word for each block, with those in it. */
const readElsewhere = (...blocks: readonly NodeJson[]): unknown[] => readPage(...blocks).flatMap(seen);

function readPage(...blocks: readonly NodeJson[]): readonly RootContent[] {
  const markdown = documentToMarkdown(pageOf(...blocks), types);
  // With its default options this parser takes even single tildes for strikethrough, so a tilde
  // that the writer left bare could show up as a difference.
  return fromMarkdown(markdown, { extensions: [gfm()], mdastExtensions: [gfmFromMarkdown()] }).children;
}

/**
 * Gives a list, not a single value, so that `flatMap` can drop a node or put several entries in
 * its place. The order of the checks counts: pictures and tasks have to be caught before the more
 * general cases below them.
 */
function seen(node: RootContent): unknown[] {
  // Comments such as the one that parts two lists are no block of the page.
  if (node.type === 'html') return [];
  if (node.type === 'paragraph' && node.children[0]?.type === 'image')
    return [`image ${node.children[0].url}`];
  if (node.type === 'heading') return [`heading ${node.depth} ${textOf(node)}`];
  if (node.type === 'code') return [`code ${node.lang} ${node.value}`];
  if (node.type === 'list')
    return [{ [node.ordered ? `from ${node.start}` : 'list']: node.children.flatMap(seen) }];
  // A task's state and content stand flat in the list around it, so a ticked "green" gives 'done',
  // 'green' with no object of its own.
  if (node.type === 'listItem' && node.checked !== null)
    return [node.checked ? 'done' : 'open', ...within(node)];
  if (node.type === 'listItem' || node.type === 'blockquote') return [{ [node.type]: within(node) }];
  // `textOf` counts inline HTML as text, which is why a `<br>` shows up in the expected cells.
  if (node.type === 'table')
    return [{ table: node.children.map((row) => row.children.map((cell) => textOf(cell))) }];
  // A node without text, such as a divider, goes by its type.
  return [textOf(node) || node.type];
}

const within = (node: Nodes): unknown[] => ('children' in node ? node.children.flatMap(seen) : []);

const code = (text: string) => blockWith('code', text, { language: 'js' });
const numbered = (text: string, ...children: NodeJson[]) => block('numbered_list', text, ...children);

// Each argument of `table` is a column, while the expected tables are listed by rows: 'Leaf' and
// 'Minutes' end up side by side. What stands beneath a plain paragraph comes out behind it, as
// Markdown has no place inside one. Two quotes in a row must stay two, but tasks in a row form one
// list. The parser knows no formulas, so the equation is read as a text with its dollars.
test('other programs find the same blocks', () => {
  expect(
    readElsewhere(
      divider,
      heading('Tea'),
      paragraph('one'),
      paragraph('two', paragraph('beneath')),
      divider,
      block('quote', 'No milk.'),
      block('quote', 'No sugar.'),
      paragraph('three'),
      bullet('Pots', bullet('blue', code('a\n\n\tb')), bullet(''), paragraph('old'), numbered('first')),
      bullet('Cups'),
      paragraph('four'),
      task('Buy', false, task('green', true)),
      task('Pour', true),
      code('# x'),
      table(['Leaf', 'a | b'], ['Minutes', '']),
      table([task('Ann', true), task('', false)], [numbered('a', bullet('b')), { type: 'divider' }]),
      heading('Why #', 2),
      { type: 'image', data: { url: 'https://x.de/a.png' } },
      blockWith('callout', 'Mind the steam', { icon: '☁️' }),
      { type: 'math_equation', data: { formula: 'a^2' } },
      block('toggle_list', 'More', paragraph('inside')),
      { type: 'link_preview', data: { url: 'https://x.de' } },
    ),
  ).toEqual([
    'thematicBreak',
    'heading 1 Tea',
    'one',
    'two',
    'beneath',
    'thematicBreak',
    { blockquote: ['No milk.'] },
    { blockquote: ['No sugar.'] },
    'three',
    {
      list: [
        {
          listItem: [
            'Pots',
            { list: [{ listItem: ['blue', 'code js a\n\n\tb'] }, { listItem: [] }] },
            'old',
            { 'from 1': [{ listItem: ['first'] }] },
          ],
        },
        { listItem: ['Cups'] },
      ],
    },
    'four',
    { list: ['open', 'Buy', { list: ['done', 'green'] }, 'done', 'Pour'] },
    'code js # x',
    {
      table: [
        ['Leaf', 'Minutes'],
        ['a | b', ''],
      ],
    },
    {
      table: [
        ['☑ Ann', '1. a<br>• b'],
        ['☐', '---'],
      ],
    },
    'heading 2 Why #',
    'image https://x.de/a.png',
    { blockquote: ['☁️\nMind the steam'] },
    '$$a^2$$',
    { list: [{ listItem: ['More', 'inside'] }] },
    'https://x.de',
  ]);
});

// Items without a number carry on from 98, even where one has blocks beneath it. The empty
// paragraph writes no line but parts the lists, so 'f' starts again from 1. The list from 7 needs
// a blank line above it: in Markdown only a numbered list that starts with 1 can interrupt a
// paragraph.
test('a list goes on, and begins anew, where it does on the page', () => {
  const from98 = blockWith('numbered_list', 'a', { number: 98 });
  expect(
    readElsewhere(
      from98,
      numbered('b'),
      numbered('c', paragraph('d'), bullet('e')),
      paragraph(''),
      numbered('f', blockWith('numbered_list', 'g', { number: 7 })),
    ),
  ).toEqual([
    {
      'from 98': [
        { listItem: ['a'] },
        { listItem: ['b'] },
        { listItem: ['c', 'd', { list: [{ listItem: ['e'] }] }] },
      ],
    },
    { 'from 1': [{ listItem: ['f', { 'from 7': [{ listItem: ['g'] }] }] }] },
  ]);
});

// Dollars are escaped only where a text has at least two of them, so a single price stays
// readable. The parser would show no difference, hence the look at the string.
test('prices are no formula', () => {
  const line = (text: string) => documentToMarkdown(pageOf(paragraph(text)), types);
  expect([line('$5 or $6'), line('$5')]).toEqual(['\\$5 or \\$6\n', '$5\n']);
});

const addresses = [
  'https://x.de/v?a=b_1&t=30',
  'https://uni.edu/~anna/',
  'http://x.de/*a*_b_',
  'https://x.de/a|b',
  'www.x.de/~a_b&c',
];
/**
 * Raw, so that backslashes count as they stand. The test splits it at the blanks, which makes `![`
 * and `](b)` two words that meet only by chance.
 */
const signs = String.raw`|x| |-| \ \| a|b a\ * A*B _b_ a_b ~~ ~5 [x] [^1] ![ ](b) <i> <br> &amp; & # - + = 1. a) $ {a}`;

test('others read the same words in a line and in a cell, and open the same addresses', () => {
  const words = fc.array(fc.constantFrom(...addresses, ...signs.split(' ')), { minLength: 1, maxLength: 4 });
  const look = fc.constantFrom('', 'bold', 'italic', 'strikethrough', 'code');
  const seenIn = (node: Nodes) => ({ text: textOf(node), links: linksIn(node) });
  const linksIn = (node: Nodes): string[] =>
    node.type === 'link' ? [node.url] : 'children' in node ? node.children.flatMap(linksIn) : [];
  fc.assert(
    fc.property(fc.array(fc.record({ words, look }), { minLength: 1, maxLength: 3 }), (runs) => {
      // The plain blank behind each run keeps words of different looks apart. The last one is at
      // the edge of the line, where the writer drops it, so the expected text has none at its end.
      const line = rich(
        ...runs.flatMap(({ words, look }) => [
          { insert: words.join(' '), attributes: look ? { [look]: true } : {} },
          { insert: ' ' },
        ]),
      );
      // One column with two cells, a head and a body, so the same line is tried in both.
      const grid = table(['a', 'b']);
      const cellsWithLine = grid.children!.map((cell) => ({ ...cell, children: [line] }));
      const linked = runs.flatMap(({ words, look }) => (look === 'code' ? [] : words));
      // With this sign it is no code in a cell, and its addresses are links.
      fc.pre(
        !runs.some(({ words, look }) => look === 'code' && words.includes('\\|') && words.some(isAddress)),
      );
      // Worked out from the random words alone, without the writer. Addresses within code are left
      // out, as no link is made of them there.
      const seen = {
        text: runs.flatMap(({ words }) => words).join(' '),
        links: linked.filter(isAddress).map(openedBy),
      };
      const [paragraph, rows] = readPage(line, { ...grid, children: cellsWithLine }) as [Nodes, Nodes];
      expect(seenIn(paragraph)).toEqual(seen);
      // If the second block was not read as a table, this leaves one entry where two are expected,
      // and the comparison fails.
      const cells = rows.type === 'table' ? rows.children.flatMap((row) => row.children) : [rows];
      expect(cells.map(seenIn)).toEqual([seen, seen]);
    }),
    { numRuns: 200 },
  );
});

const isAddress = (word: string) => addresses.includes(word);
const openedBy = (address: string) => address.replace(/^www/, 'http://www').replace('|', '%7C');
