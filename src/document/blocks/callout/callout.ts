/*
 * Describes the callout as data: its behaviour, its forms in Markdown and HTML, and its menu tile.
 * Both written forms put the emoji before the text, and get it from calloutIcon, as the drawn
 * block does.
 */
import { attributeOf } from '~/editor/core/attributes.ts';
import { element } from '~/editor/core/html_node.ts';
import type { Node } from '~/editor/core/node.ts';
import type { DocumentBlockType } from '../document_block_type.ts';

const usualIcon = '📌';

export const callout: DocumentBlockType = {
  type: 'callout',
  hasText: true,
  takesChildren: false,
  hasTextDirection: true,
  backspaceMakesParagraph: true,
  markdownSign: () => '> ',
  toMarkdown: (text, node) => `${calloutIcon(node)}\n${text}`,
  toHtml: (text, beneath, node) => [element('blockquote', [calloutIcon(node), ' ', ...text, ...beneath])],
  hasColor: true,
  tiles: [
    {
      label: 'document.plugins.callout',
      icon: '16x/m_add_block_callout',
      keywords: ['callout'],
      color: 'purple',
      attributes: { icon: usualIcon },
    },
  ],
};

/** The emoji in front of it, whether or not somebody has chosen one. */
export function calloutIcon({ attributes }: Node): string {
  const icon = attributeOf(attributes, 'icon');
  // A missing or empty icon, or one that isn't a string, gives the usual one.
  return typeof icon === 'string' && icon ? icon : usualIcon;
}
