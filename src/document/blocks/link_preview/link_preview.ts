/*
 * Describes the link card as a block: when a stored one is valid, how it is written in other
 * formats, and the action that copies its link. All of it reads the address through linkOf, so a
 * missing or malformed one counts as empty everywhere.
 */
import { copyLink } from '~/editor/commands/link_commands.ts';
import { attributeOf } from '~/editor/core/attributes.ts';
import { element } from '~/editor/core/html_node.ts';
import type { Node } from '~/editor/core/node.ts';
import { addressForOutside } from '~/editor/formats/address.ts';
import type { DocumentBlockType } from '../document_block_type.ts';

export const linkPreview: DocumentBlockType = {
  type: 'link_preview',
  hasText: false,
  takesChildren: false,
  validate: (node) => linkOf(node) !== '',
  fromAddress: (url) => ({ url }),
  // Angle brackets only around an address that may go outside; otherwise its bare text is written.
  toMarkdown: (_, node) => (addressForOutside(linkOf(node)) ? `<${linkOf(node)}>` : linkOf(node)),
  toHtml: (_, beneath, node) => {
    const href = addressForOutside(linkOf(node));
    return [element('p', [href ? element('a', [linkOf(node)], { href }) : linkOf(node)]), ...beneath];
  },
  toPlainText: (node) => linkOf(node),
  actions: [
    { label: 'editor.copyLink', icon: '16x/m_aa_link', run: (_, node) => void copyLink(linkOf(node)) },
  ],
};

/** Where the card leads, as it is stored. */
export function linkOf({ attributes }: Node): string {
  const url = attributeOf(attributes, 'url');
  return typeof url === 'string' ? url : '';
}
