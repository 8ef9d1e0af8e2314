/*
 * Checks the Markdown writer and reader against each other and against fixed examples. Blocks go
 * through `write` to text and through `read` back to stored JSON, first as a sample page, then as
 * random runs with random looks. The later tests mostly take one side alone: texts for the reader,
 * exact output for the writer, and random signs that the reader must survive.
 */
import { expect, test } from 'vitest';
import { fc } from '~/base/testing/chance.ts';
import type { NodeJson } from '~/editor/core/node.ts';
import { block, blockWith, bullet, heading } from '~/editor/services/testing/stored_blocks.ts';
import { pageOf, rich, samplePage, task, types } from '../testing/sample_page.ts';
import { markdownToDocument } from './read_markdown.ts';
import { documentToMarkdown } from './write_markdown.ts';

const read = (markdown: string) => markdownToDocument(markdown).toJson();
const write = (...blocks: readonly NodeJson[]) => documentToMarkdown(pageOf(...blocks), types);

test('a page is the same after a way through Markdown, but for its empty lines', () => {
  // The snapshot holds the text itself, which the way back can't: a change made to both sides
  // alike would still bring the same page.
  const markdown = write(...samplePage);
  expect(markdown).toMatchSnapshot();
  // A blank line between two written blocks is read as a paragraph with an empty delta. Both sides
  // lose such paragraphs, at each depth; one with further data stays.
  const isLine = ({ type, data }: NodeJson) =>
    type !== 'paragraph' || JSON.stringify(data) !== '{"delta":[]}';
  const withoutEmptyLines = (node: NodeJson): NodeJson =>
    node.children ? { ...node, children: node.children.filter(isLine).map(withoutEmptyLines) } : node;
  expect(withoutEmptyLines(read(markdown).document)).toEqual(
    withoutEmptyLines(pageOf(...samplePage).toJson().document),
  );
});

test('whatever is written in a line, its words come back, and their looks', () => {
  const looks = fc.subarray(['bold', 'italic', 'strikethrough', 'underline', 'code', 'href']);
  const run = fc.record({ insert: fc.stringMatching(/^[ab *_~`<>|\\$#.\-[\]()!&1\n]{1,9}$/), looks });
  /** Blanks look the same with most marks and without, and those at a line's edges mean nothing. */
  const letters = (json: { document: NodeJson }) =>
    (json.document.children ?? []).map(({ type, data }) => {
      const runs = data!.delta as { insert: string; attributes?: object }[];
      const text = runs.map(({ insert }) => insert).join('');
      // One entry for each letter, so it doesn't matter where runs are split: a bold "ab" gives
      // the same two entries as one run or as two. The places fit those in `text.slice` because
      // the letters here are ASCII.
      const looks = runs.flatMap(({ insert, attributes = {} }) =>
        [...insert].map(() => JSON.stringify(Object.entries(attributes).sort())),
      );
      const isAtEdge = (at: number) =>
        /(^|\n) *$/.test(text.slice(0, at)) || /^ *(\n|$)/.test(text.slice(at));
      // Of " a \n b" the letters a and b and the line break remain. Blanks further in stay too,
      // but like line breaks they are compared without their looks.
      return [
        type,
        [...text].flatMap((letter, at) =>
          letter === ' ' && isAtEdge(at) ? [] : [[letter, letter.trim() && looks[at]]],
        ),
      ];
    });
  fc.assert(
    fc.property(fc.array(run, { minLength: 1, maxLength: 4 }), (runs) => {
      const line = rich(
        ...runs.map(({ insert, looks }) => ({
          insert,
          attributes: Object.fromEntries(
            looks.map((look) => [look, look === 'href' ? 'https://example.com' : true]),
          ),
        })),
      );
      // The type is compared as well, so a line that begins with "# " must come back as one
      // paragraph, not as a heading. Runs of nothing but blanks are skipped.
      fc.pre(runs.some(({ insert }) => insert.trim()));
      expect(letters(read(write(line)))).toEqual(letters(pageOf(line).toJson()));
    }),
    { numRuns: 500 },
  );
});

test('blanks at the edges of a line stay out', () => {
  expect(
    write(bullet('Milk '), rich({ insert: ' a \n b' }, { insert: ' ', attributes: { bold: true } })),
  ).toBe('* Milk\n\na<br>b\n');
});

// In the first row 0, 2, 4 and 0 blanks give the levels 0, 1, 2 and 0, so "d" stands beside "a"
// again. The row about the end of a table takes its expected table from `read` itself: it checks
// where the table stops, not what it looks like.
test.each<[string, string, ...NodeJson[]]>([
  [
    'blanks make levels, too',
    '- a\n  - b\n    1. c\n- d',
    bullet('a', bullet('b', block('numbered_list', 'c'))),
    bullet('d'),
  ],
  ['a heading holds nothing', '# a\n\t- b', heading('a'), bullet('b')],
  ['a fence that stays open is a line', '```js\n# a', block('paragraph', '```js'), heading('a')],
  ['the language is said by the fence alone', '```\nprint(1)\n```', block('code', 'print(1)')],
  [
    'a picture alone',
    '![a](https://x.de/a.png)',
    { type: 'image', data: { url: 'https://x.de/a.png', align: 'center' } },
  ],
  [
    'a picture among words',
    'see ![a](https://x.de/a.png) there',
    rich(
      { insert: 'see ' },
      { insert: 'a', attributes: { href: 'https://x.de/a.png' } },
      { insert: ' there' },
    ),
  ],
  [
    'links that lead nowhere are text',
    '[a](javascript:b) [c](#d)',
    block('paragraph', '[a](javascript:b) [c](#d)'),
  ],
  [
    'markup from outside says nothing',
    '<x mention=\'{"page":1}\' formula="1">a</x> <img src=x onerror=b>',
    block('paragraph', 'a '),
  ],
  ['a capital x ticks nothing', '- [X] a', bullet('[X] a')],
  [
    'rows of another length end a table',
    '|a|\n|-|\n|b|c|',
    ...read('|a|\n|-|').document.children!,
    block('paragraph', '|b|c|'),
  ],
  [
    'Windows ends its lines in its own way',
    '- [x] a\r\n\r\n---\r\n',
    task('a', true),
    block('paragraph', ''),
    { type: 'divider' },
  ],
])('%s', (_, markdown, ...blocks) => {
  expect(read(markdown)).toEqual(pageOf(...blocks).toJson());
});

test('no word is missing of blocks that Markdown knows nothing of', () => {
  // The unknown type keeps its words, and its child comes behind it. The blank in the picture's
  // address needs the angle brackets, as the reader takes none without them.
  const page: NodeJson[] = [
    blockWith('callout', 'Mind the steam', { icon: '☁️' }),
    { type: 'math_equation', data: { formula: 'a^2' } },
    block('toggle_list', 'More', block('paragraph', 'inside')),
    block('from_tomorrow', 'unknown', bullet('beneath')),
    { ...heading('with'), children: [block('paragraph', 'a child')] },
    { type: 'image', data: { url: 'https://x.de/a b.png' } },
  ];
  expect(write(...page)).toMatchInlineSnapshot(`
    "> ☁️
    > Mind the steam

    $$a^2$$

    - More

        inside

    unknown

    * beneath

    # with

    a child

    ![](<https://x.de/a b.png>)
    "
  `);
});

test('nothing that comes from outside stops the reading', () => {
  const signs = fc.constantFrom(
    ...'#-*>`|![]()<>_~\\&\t\n\r .1ax'.split(''),
    '```',
    '|-|',
    '<u>',
    '\n\t- ',
    'https://a.b',
  );
  // Only a throw fails here; what was read isn't looked at.
  fc.assert(
    fc.property(fc.array(signs, { maxLength: 60 }), (parts) => void markdownToDocument(parts.join(''))),
    { numRuns: 10_000 },
  );
});
