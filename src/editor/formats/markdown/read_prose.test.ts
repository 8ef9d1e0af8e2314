/*
 * Checks `proseToBlocks` against a table of texts and the blocks expected of them, compared as
 * stored JSON. Unlike the reader that goes line by line, this one is expected to make no block of
 * a blank line and to join lines that were merely wrapped. The small builders below keep the
 * expected blocks short.
 */
import { expect, test } from 'vitest';
import type { NodeJson } from '~/editor/core/node.ts';
import { block, blockWith, bullet, divider, heading } from '~/editor/services/testing/stored_blocks.ts';
import { rich } from '../testing/sample_page.ts';
import { proseToBlocks } from './read_prose.ts';

const line = (text: string) => block('paragraph', text);
/**
 * A formula within a line takes up one letter, "$", however long it is; its TeX stands in the
 * attribute. One that stands alone is a block, as `math` builds it.
 */
const formula = (tex: string) => ({ insert: '$', attributes: { formula: tex } });
const math = (tex: string): NodeJson => ({ type: 'math_equation', data: { formula: tex } });

// A wrapped line goes on with a blank, even inside bold text, while the break behind "Yours,"
// stays. Of the items 3 and 4 the first alone carries a number, since the second counts on from
// it. The 5000 quote signs must come back as one paragraph with its text unchanged, not as nested
// blocks.
test.each<[string, string, NodeJson[]]>([
  [
    'a blank line parts two blocks and is none',
    '# Tea\n\nBoil the water,  \nthen **pour**.\n\n\nWait.\n',
    [
      heading('Tea'),
      rich(
        { insert: 'Boil the water,\nthen ' },
        { insert: 'pour', attributes: { bold: true } },
        { insert: '.' },
      ),
      line('Wait.'),
    ],
  ],
  [
    'on where a line was merely wrapped, and ends it where somebody wanted it to end',
    'The kettle stands on the stove. Right next to it lies the **box\nwith tea**, which you will need when the water boils.\n\nYours,\nAnna',
    [
      rich(
        { insert: 'The kettle stands on the stove. Right next to it lies the ' },
        { insert: 'box with tea', attributes: { bold: true } },
        { insert: ', which you will need when the water boils.' },
      ),
      line('Yours,\nAnna'),
    ],
  ],
  [
    'lists in lists, with tasks, numbers and more than a line',
    '3. a\n\n   more\n   - b\n4. c\n\n- [x] d\n- [ ] e',
    [
      blockWith('numbered_list', 'a', { number: 3 }, line('more'), bullet('b')),
      block('numbered_list', 'c'),
      blockWith('todo_list', 'd', { checked: true }),
      blockWith('todo_list', 'e', { checked: false }),
    ],
  ],
  [
    'formulas, in a line and alone',
    'So \\(a_1 * b_2 * c\\) and $x^2$:\n\n\\[\nE = mc^2\n\\]\n\n$$a$$',
    [
      rich({ insert: 'So ' }, formula('a_1 * b_2 * c'), { insert: ' and ' }, formula('x^2'), { insert: ':' }),
      math('E = mc^2'),
      math('a'),
    ],
  ],
  [
    'prices and code, which are none',
    'From $5 to $10, or US$ 6.\n\n`\\(a\\)`\n\n```tex\n\\[b\\]\n```\n\n***',
    [
      line('From $5 to $10, or US$ 6.'),
      rich({ insert: '\\(a\\)', attributes: { code: true } }),
      blockWith('code', '\\[b\\]', { language: 'tex' }),
      divider,
    ],
  ],
  [
    'what has no form of its own here stays as it is written',
    '<details>\n\nA note[^1] of [this][2].\n\n[2]: https://x.de',
    [line('<details>'), line('A note[^1] of [this][2].'), line('[2]: https://x.de')],
  ],
  ['more quotes in each other than anybody writes', `${'> '.repeat(5000)}a`, [line(`${'> '.repeat(5000)}a`)]],
])('reads %s', (_, markdown, blocks) => {
  // Nothing is filtered out before comparing, so an empty paragraph left over from a blank line
  // fails the row.
  expect(proseToBlocks(markdown).map((node) => node.toJson())).toEqual(blocks);
});
