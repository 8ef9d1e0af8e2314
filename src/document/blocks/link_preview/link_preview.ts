import { attributeOf } from '~/editor/core/attributes.ts';
import { element } from '~/editor/core/html_node.ts';
import type { Node } from '~/editor/core/node.ts';
import { addressForOutside } from '~/editor/formats/address.ts';
import { writeClipboard } from '~/platform/clipboard.ts';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';
import type { DocumentBlockType } from '../document_block_type.ts';

export const linkPreview: DocumentBlockType = {
  type: 'link_preview',
  hasText: false,
  takesChildren: false,
  validate: (node) => linkOf(node) !== '',
  fromAddress: (url) => ({ url }),
  toMarkdown: (_, node) => (addressForOutside(linkOf(node)) ? `<${linkOf(node)}>` : linkOf(node)),
  toHtml: (_, beneath, node) => {
    const href = addressForOutside(linkOf(node));
    return [element('p', [href ? element('a', [linkOf(node)], { href }) : linkOf(node)]), ...beneath];
  },
  toPlainText: (node) => linkOf(node),
  actions: [{ label: 'editor.copyLink', icon: '16x/m_aa_link', run: (_, node) => void copyLink(node) }],
};

/** Where the card leads, as it is stored. */
export function linkOf({ attributes }: Node): string {
  const url = attributeOf(attributes, 'url');
  return typeof url === 'string' ? url : '';
}

async function copyLink(node: Node): Promise<void> {
  const isCopied = await writeClipboard({ text: linkOf(node) });
  showMessage(t(isCopied ? 'document.plugins.urlPreview.copiedToPasteBoard' : 'message.failed'));
}
