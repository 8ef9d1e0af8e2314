import { attributeOf } from '~/editor/core/attributes.ts';
import type { WrittenForms } from '~/editor/core/block_type.ts';
import type { BlockTypes } from '~/editor/core/block_types.ts';
import { element } from '~/editor/core/html_node.ts';
import type { Node } from '~/editor/core/node.ts';
import { addressForOutside } from './address.ts';

/** How the block is written: as its record says or, while its kind has none, as below. */
export const formsOf = (types: BlockTypes, { type }: Node): WrittenForms =>
  types.named(type) ?? withoutRecord[type] ?? {};

const textAttribute = ({ attributes }: Node, key: string): string => {
  const value = attributeOf(attributes, key);
  return typeof value === 'string' ? value : '';
};

/** What documents from elsewhere may hold. A record that is written for one of these takes its forms over. */
const withoutRecord: Readonly<Record<string, WrittenForms>> = {
  image: {
    toMarkdown: (_, node) => {
      const address = textAttribute(node, 'url');
      return address && `![](${/[\s()<>]/.test(address) ? `<${encodeAngles(address)}>` : address})`;
    },
    toHtml: (_, beneath, node) => {
      const address = addressForOutside(attributeOf(node.attributes, 'url'));
      return address ? [element('img', [], { src: address }), ...beneath] : [...beneath];
    },
  },
};

const encodeAngles = (address: string): string =>
  address.replace(/[<>\n\r]/g, (sign) => encodeURIComponent(sign));
