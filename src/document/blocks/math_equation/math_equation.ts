/*
 * Describes the formula block: its text in other formats, and the tile that inserts an empty one.
 * Everything reads the formula through formulaOf, which gives an empty text when none is stored.
 */
import { attributeOf } from '~/editor/core/attributes.ts';
import { element } from '~/editor/core/html_node.ts';
import type { Node } from '~/editor/core/node.ts';
import type { DocumentBlockType } from '../document_block_type.ts';
import { insertBlock } from '../insert_block.ts';

export const mathEquation: DocumentBlockType = {
  type: 'math_equation',
  hasText: false,
  takesChildren: false,
  // Line breaks become spaces to keep the formula on one line: a, a break and b give $$a b$$.
  toMarkdown: (_, node) => `$$${formulaOf(node).replaceAll('\n', ' ')}$$`,
  toHtml: (_, beneath, node) => [element('p', [formulaOf(node)]), ...beneath],
  toPlainText: (node) => formulaOf(node),
  tiles: [
    {
      label: 'editor.mathEquationShortForm',
      icon: '16x/m_add_block_formula',
      keywords: ['formula', 'math equation', 'tex', 'latex', 'katex'],
      color: 'purple',
      insert: (state) => {
        const added = insertBlock(state, mathEquation, { formula: '' });
        // Marks the very node that now stands in the document; insertBlock gives null when nothing
        // is selected.
        if (added) justAdded.add(added);
      },
    },
  ],
};

/** Formulas whose field opens as soon as they are on the screen. */
export const justAdded = new WeakSet<Node>();

export function formulaOf({ attributes }: Node): string {
  const formula = attributeOf(attributes, 'formula');
  return typeof formula === 'string' ? formula : '';
}
