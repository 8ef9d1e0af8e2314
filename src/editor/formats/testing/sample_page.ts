/*
 * Holds a stored page with marked text, nested lists, a table and code, together with the
 * shorthands that build such blocks. The shorthands return plain stored JSON, and `pageOf` is the
 * step that turns blocks into a document. Several texts carry signs that Markdown or HTML would
 * read as markup, such as `# no heading`, though here they are mere letters.
 */
import { blockTypes } from '~/document/blocks/block_types.ts';
import { BlockTypes } from '~/editor/core/block_types.ts';
import { type Document, documentFromJson } from '~/editor/core/document.ts';
import type { NodeJson } from '~/editor/core/node.ts';
import type { TextInsert } from '~/editor/core/text_operation.ts';
import { blockWith, bullet, divider, heading, table } from '~/editor/services/testing/stored_blocks.ts';

export const types = new BlockTypes(blockTypes);

export const pageOf = (...children: readonly NodeJson[]): Document =>
  documentFromJson({ document: { type: 'page', children } });

/**
 * Called without runs it gives a paragraph whose delta is an empty list, which is how the sample
 * gets its empty paragraph.
 */
export const rich = (...delta: readonly TextInsert[]): NodeJson => ({ type: 'paragraph', data: { delta } });

export const task = (text: string, checked: boolean, ...children: NodeJson[]): NodeJson =>
  blockWith('todo_list', text, { checked }, ...children);

/**
 * Leaves the key out when no number is given, instead of storing `undefined`: 'five' is stored
 * with `number: 5`, 'six' with no data of that name.
 */
const numbered = (text: string, number?: number): NodeJson =>
  blockWith('numbered_list', text, number === undefined ? {} : { number });

/** What Markdown and HTML can both tell. */
export const samplePage: readonly NodeJson[] = [
  heading('Tea', 1),
  rich(
    { insert: 'Water, ' },
    { insert: 'hot ', attributes: { bold: true } },
    { insert: 'and', attributes: { bold: true, italic: true } },
    { insert: ' ' },
    { insert: 'still', attributes: { strikethrough: true, underline: true } },
    { insert: ', see ' },
    { insert: 'the well', attributes: { href: 'https://example.com/well?a=1&b=2' } },
    { insert: ' or ' },
    { insert: 'pour()', attributes: { code: true } },
    { insert: '\nand *wait* <b>2 & 3</b> min_utes_' },
  ),
  bullet('Pots', bullet('blue', bullet('chipped')), bullet('white'), numbered('one'), numbered('two')),
  bullet('Cups'),
  numbered('five', 5),
  numbered('six'),
  task('Buy leaves', false, task('green', true)),
  blockWith('quote', 'No milk.', {}),
  divider,
  heading('Steps', 4),
  blockWith('code', 'if (hot) {\n\n\t# *pour*\n```\n}', { language: 'js' }),
  sampleTable(),
  rich({ insert: '# no heading' }),
  rich({ insert: '- no item' }),
  rich(),
  rich({ insert: 'The end.' }),
];

/**
 * A function declaration, because `samplePage` calls it while the module is still being loaded,
 * above this place; a `const` would not be set yet.
 */
function sampleTable(): NodeJson {
  // The cells hold what is hard to write in a table: a bar inside the text, nothing at all, and a
  // single backslash.
  const plain = table(['Leaf', 'a | b', ''], ['Minutes', '3', '\\']);
  const sizes = { colDefaultWidth: 80, rowDefaultHeight: 40, colMinimumWidth: 40 };
  // Copies the block and its data, so the sizes join what `table` has stored and win over entries
  // of the same name.
  return { ...plain, data: { ...plain.data, ...sizes } };
}
