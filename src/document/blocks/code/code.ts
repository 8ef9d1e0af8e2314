/*
 * Describes the code block as data, with its written forms. Both use the plain text from codeOf
 * instead of the text handed in, so formatting adds no signs to the code.
 */
import { attributeOf } from '~/editor/core/attributes.ts';
import { element } from '~/editor/core/html_node.ts';
import type { Node } from '~/editor/core/node.ts';
import type { DocumentBlockType } from '../document_block_type.ts';

export const code: DocumentBlockType = {
  type: 'code',
  hasText: true,
  takesChildren: false,
  isMultiline: true,
  hasTextDirection: true,
  toMarkdown: (_, node) => {
    const text = codeOf(node);
    // The fence must be longer than any run of backticks in the code, or the block would end
    // early. Code without backticks gets 2 + 1 = 3, code containing three in a row gets 4.
    const longest = Math.max(2, ...(text.match(/`+/g) ?? []).map(({ length }) => length));
    const fence = '`'.repeat(longest + 1);
    // A backtick or line break in the name would break the opening fence line.
    const language = languageOf(node)?.replace(/[`\n]/g, '') ?? '';
    return `${fence}${language}\n${text}\n${fence}`;
  },
  toHtml: (_, beneath, node) => {
    const language = languageOf(node);
    const text = element('code', [codeOf(node)], { class: language ? `language-${language}` : undefined });
    return [element('pre', [text]), ...beneath];
  },
  tiles: [
    {
      label: 'editor.codeBlockShortForm',
      icon: '16x/m_add_block_code',
      keywords: ['code', 'codeblock'],
      color: 'purple',
    },
  ],
};

export const codeOf = ({ delta }: Node): string => delta?.toPlainText() ?? '';

/** Null where it is to be found out. */
export function languageOf({ attributes }: Node): string | null {
  const language = attributeOf(attributes, 'language');
  return typeof language === 'string' && language ? language : null;
}
