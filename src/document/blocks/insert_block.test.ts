/*
 * Checks where insertBlock puts a new block, what becomes of the selected line and its children,
 * and where the caret ends up. Each row of the table is a document with a caret in it, and the
 * document and caret expected afterwards. One test body runs them all through checkEdit.
 */
import { test } from 'vitest';
import type { Attributes } from '~/editor/core/attributes.ts';
import type { BlockType } from '~/editor/core/block_type.ts';
import type { NodeJson } from '~/editor/core/node.ts';
import { caretAt, type Selection } from '~/editor/core/selection.ts';
import { paragraph } from '~/editor/core/testing/check_transaction.ts';
import { checkEdit } from '~/editor/services/testing/check_edit.ts';
import { block, bullet, divider, heading, table } from '~/editor/services/testing/stored_blocks.ts';
import { bulletedList } from './bulleted_list/bulleted_list.ts';
import { divider as dividerType } from './divider/divider.ts';
import { heading as headingType } from './heading/heading.ts';
import { image } from './image/image.ts';
import { insertBlock } from './insert_block.ts';
import { paragraph as paragraphType } from './paragraph/paragraph.ts';

/**
 * Steps of a numbered list, which take a picture in as a child instead of letting it stand between
 * them.
 */
const step = (text: string, ...children: NodeJson[]) => block('numbered_list', text, ...children);

// The columns are the name, the type, its attributes, the blocks and selection before, and the
// blocks and selection after. Take the divider put on the first of two empty lines: it replaces
// that line, and since the next one is empty already no further line is added, so the caret goes
// to [1]. With a picture under the last step there is nothing below the list, so an empty
// paragraph is added at [1] and takes the caret. Between two steps no paragraph may come, so the
// caret stays on the picture itself, at [0, 1].
test.each<[string, BlockType, Attributes, NodeJson[], Selection, NodeJson[], Selection]>([
  [
    'behind a line with words',
    headingType,
    { level: 2 },
    [paragraph('a', bullet('b')), paragraph('c')],
    caretAt([0], 1),
    [paragraph('a', bullet('b')), heading('', 2), paragraph('c')],
    caretAt([1]),
  ],
  [
    'in the place of an empty one, whose children follow where it takes none',
    headingType,
    { level: 1 },
    [paragraph('', bullet('b'))],
    caretAt([0]),
    [heading(''), bullet('b')],
    caretAt([0]),
  ],
  [
    'and stay beneath it where it does',
    bulletedList,
    {},
    [paragraph('', bullet('b'))],
    caretAt([0]),
    [bullet('', bullet('b'))],
    caretAt([0]),
  ],
  [
    'as another line, where an empty one is of its kind already',
    paragraphType,
    {},
    [paragraph('')],
    caretAt([0]),
    [paragraph(''), paragraph('')],
    caretAt([1]),
  ],
  [
    'with a line below to write on in',
    dividerType,
    {},
    [paragraph('a'), heading('b')],
    caretAt([0], 1),
    [paragraph('a'), divider, paragraph(''), heading('b')],
    caretAt([2]),
  ],
  [
    'or in the one that is there',
    dividerType,
    {},
    [paragraph(''), paragraph('')],
    caretAt([0]),
    [divider, paragraph('')],
    caretAt([1]),
  ],
  [
    'behind a table, never in its cell',
    headingType,
    { level: 1 },
    [table(['']), paragraph('a')],
    caretAt([0, 0, 0]),
    [table(['']), heading(''), paragraph('a')],
    caretAt([1]),
  ],
  [
    'beneath the step of a numbered list when it is a picture, so that the next step counts on',
    image,
    { url: '' },
    [step('a', bullet('b')), step('c')],
    caretAt([0], 1),
    [step('a', bullet('b'), { type: 'image', data: { url: '' } }), step('c')],
    caretAt([0, 1]),
  ],
  [
    'there, too, with a line below the list where that ends',
    image,
    { url: '' },
    [step('a')],
    caretAt([0], 1),
    [step('a', { type: 'image', data: { url: '' } }), paragraph('')],
    caretAt([1]),
  ],
  [
    'beneath an empty step, too',
    image,
    { url: '' },
    [step('a'), step(''), step('c')],
    caretAt([1]),
    [step('a'), step('', { type: 'image', data: { url: '' } }), step('c')],
    caretAt([1, 0]),
  ],
])('a new block comes %s', (_, type, attributes, before, selection, after, selectionAfter) => {
  checkEdit({
    before,
    selection,
    // Rows with a caret in a table cell or an empty line go through the same call, as insertBlock
    // decides from the selection alone whether to replace, follow or nest.
    edit: (state) => insertBlock(state, type, attributes),
    after,
    selectionAfter,
  });
});
