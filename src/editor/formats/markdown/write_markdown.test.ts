import type { Nodes, RootContent } from 'mdast';
import { fromMarkdown } from 'mdast-util-from-markdown';
import { gfmFromMarkdown } from 'mdast-util-gfm';
import { toString as textOf } from 'mdast-util-to-string';
import { gfm } from 'micromark-extension-gfm';
import { expect, test } from 'vitest';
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
import { pageOf, task, types } from '../testing/sample_page.ts';
import { documentToMarkdown } from './write_markdown.ts';

/** What another program makes of the page: a word for each block, with those in it. */
function readElsewhere(...blocks: readonly NodeJson[]): unknown[] {
  const markdown = documentToMarkdown(pageOf(...blocks), types);
  const { children } = fromMarkdown(markdown, { extensions: [gfm()], mdastExtensions: [gfmFromMarkdown()] });
  return children.flatMap(seen);
}

function seen(node: RootContent): unknown[] {
  if (node.type === 'html') return [];
  if (node.type === 'paragraph' && node.children[0]?.type === 'image')
    return [`image ${node.children[0].url}`];
  if (node.type === 'heading') return [`heading ${node.depth} ${textOf(node)}`];
  if (node.type === 'code') return [`code ${node.lang} ${node.value}`];
  if (node.type === 'list')
    return [{ [node.ordered ? `from ${node.start}` : 'list']: node.children.flatMap(seen) }];
  if (node.type === 'listItem' && node.checked !== null)
    return [node.checked ? 'done' : 'open', ...within(node)];
  if (node.type === 'listItem' || node.type === 'blockquote') return [{ [node.type]: within(node) }];
  if (node.type === 'table')
    return [{ table: node.children.map((row) => row.children.map((cell) => textOf(cell))) }];
  return [textOf(node) || node.type];
}

const within = (node: Nodes): unknown[] => ('children' in node ? node.children.flatMap(seen) : []);

const code = (text: string) => blockWith('code', text, { language: 'js' });
const numbered = (text: string, ...children: NodeJson[]) => block('numbered_list', text, ...children);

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
    'heading 2 Why #',
    'image https://x.de/a.png',
    { blockquote: ['☁️\nMind the steam'] },
    '$$a^2$$',
    { list: [{ listItem: ['More', 'inside'] }] },
    'https://x.de',
  ]);
});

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

test('prices are no formula', () => {
  const line = (text: string) => documentToMarkdown(pageOf(paragraph(text)), types);
  expect([line('$5 or $6'), line('$5')]).toEqual(['\\$5 or \\$6\n', '$5\n']);
});
