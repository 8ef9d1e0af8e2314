/*
 * Holds the rules of a heading: which signs make one, what Enter does at its start, and how it is
 * written as Markdown and HTML. Everything turns on the `level` attribute, which `validate` wants
 * as a whole number of any size and `levelOf` brings within 1 to 6 for writing.
 */
import { attributeOf, textUnder } from '~/editor/core/attributes.ts';
import { element } from '~/editor/core/html_node.ts';
import { insertLineAbove } from '~/editor/core/insert_new_line.ts';
import type { Node } from '~/editor/core/node.ts';
import type { DocumentBlockType } from '../document_block_type.ts';

export const heading: DocumentBlockType = {
  type: 'heading',
  hasText: true,
  takesChildren: false,
  hasTextDirection: true,
  variedBy: 'level',
  // A heading with a child is refused as well, in keeping with `takesChildren`.
  validate: (node) => !node.childAt(0) && Number.isInteger(attributeOf(node.attributes, 'level')),
  // The closing space counts in the length: `### ` has four signs and gives level 3. Seven `#`
  // match nothing.
  fromSigns: (signs) => (/^#{1,6} $/.test(signs) ? { level: signs.length - 1 } : null),
  // At the start, the line is added above, also for an empty heading.
  enter: (state, { node, offset }) => {
    if (offset === 0) insertLineAbove(state, node);
    return offset === 0;
  },
  backspaceMakesParagraph: true,
  toMarkdown: (text, node) => {
    // At the end of a heading the signs of its start mean nothing, and other programs leave them out.
    const shown = text.replace(/(^|\s)(#+\s*)$/, '$1\\$2');
    // By now `Notes ##` has become `Notes \##`, while `C#` is unchanged, as no space stands before
    // its sign.
    return `${'#'.repeat(levelOf(node))} ${shown}`;
  },
  // A missing level gives `h1` and a level of 9 gives `h6`. Nested blocks follow the heading
  // instead of going inside it.
  toHtml: (text, beneath, node) => [element(`h${levelOf(node)}`, text), ...beneath],
  choices: [
    { menu: 'kinds', label: 'editor.h1', icon: '16x/m_aa_h1', attributes: { level: 1 } },
    { menu: 'kinds', label: 'editor.h2', icon: '16x/m_aa_h2', attributes: { level: 2 } },
    { menu: 'kinds', label: 'editor.h3', icon: '16x/m_aa_h3', attributes: { level: 3 } },
  ],
  tiles: [
    {
      label: 'editor.heading1',
      icon: '16x/m_add_block_h1',
      keywords: ['h1', 'heading 1'],
      color: 'blue',
      attributes: { level: 1 },
    },
    {
      label: 'editor.heading2',
      icon: '16x/m_add_block_h2',
      keywords: ['h2', 'heading 2'],
      color: 'blue',
      attributes: { level: 2 },
    },
    {
      label: 'editor.heading3',
      icon: '16x/m_add_block_h3',
      keywords: ['h3', 'heading 3'],
      color: 'blue',
      attributes: { level: 3 },
    },
  ],
};

/** Other programs know six. */
const levelOf = ({ attributes }: Node): number =>
  Math.min(Math.max(Number(textUnder(attributes, 'level')) || 1, 1), 6);
