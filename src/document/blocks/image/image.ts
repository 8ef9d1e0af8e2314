/*
 * Describes a picture block, whose picture is a single string in the `url` attribute: empty, a
 * data address, a name in the app's store or an address on the web. `pictureOf` reads it for the
 * exports, the check that the picture exists and the actions. A new block starts with an empty
 * `url` and is noted in `justAdded`, from where its placeholder takes it to ask for a picture.
 */
import { attributeOf } from '~/editor/core/attributes.ts';
import { element } from '~/editor/core/html_node.ts';
import type { Node } from '~/editor/core/node.ts';
import { lostPicture } from '~/editor/formats/address.ts';
import { webPictureAddress } from '~/platform/pictures/load_picture.ts';
import { isStoredPicture, readStoredPicture } from '~/platform/pictures/picture_store.ts';
import type { DocumentBlockType } from '../document_block_type.ts';
import { insertBlock } from '../insert_block.ts';
import { copyPictureLink, savePicture } from './take_picture.ts';

export const image: DocumentBlockType = {
  type: 'image',
  hasText: false,
  takesChildren: false,
  joinsStep: true,
  hasAlignment: true,
  shows: pictureOf,
  // Only a picture in the app's own store is looked up; any other counts as there.
  isThere: async (node) =>
    !isStoredPicture(pictureOf(node)) || (await readStoredPicture(pictureOf(node))) !== undefined,
  toMarkdown: (_, node) => {
    const picture = pictureOf(node);
    if (picture === lostPicture) return '';
    // An address with spaces or brackets needs angle brackets around it: `a b.png` becomes `![](<a
    // b.png>)`. A block without a picture gives an empty string.
    return picture && `![](${/[\s()<>]/.test(picture) ? `<${encodeAngles(picture)}>` : picture})`;
  },
  // Other programs can't read the app's own store, so a picture from there is only written when the copy holds it.
  toHtml: (_, beneath, node) => {
    const picture = pictureOf(node);
    const address = picture.startsWith('data:image/') ? picture : webPictureAddress(picture);
    // Without an address that others can read the picture is left out, but the nested blocks are
    // still written.
    if (!address) return [...beneath];
    const [width, height] = ['width', 'height'].map((key) => {
      const size = attributeOf(node.attributes, key);
      return typeof size === 'number' ? `${size}` : undefined;
    });
    const align = attributeOf(node.attributes, 'align');
    const looks = { width, height, align: typeof align === 'string' ? align : undefined };
    return [element('img', [], { src: address, ...looks }), ...beneath];
  },
  tiles: [
    {
      label: 'editor.image',
      icon: '16x/m_add_block_image',
      keywords: ['image', 'picture', 'img', 'photo'],
      color: 'green',
      insert: (state) => {
        const added = insertBlock(state, image, { url: '' });
        // Marked right after the insertion, since the placeholder looks for the mark when it
        // appears.
        if (added) justAdded.add(added);
      },
    },
  ],
  actions: [
    {
      label: 'editor.copyLink',
      icon: '16x/url',
      isOffered: (node) => webPictureAddress(pictureOf(node)) !== undefined,
      run: (_, node) => void copyPictureLink(pictureOf(node)),
    },
    {
      label: 'document.imageBlock.saveImageToGallery',
      icon: '16x/image_placeholder',
      isOffered: (node) => pictureOf(node) !== '',
      run: (_, node) => void savePicture(pictureOf(node)),
    },
  ],
};

/** Those that ask for their picture as soon as they are on the screen. */
export const justAdded = new WeakSet<Node>();

/** What the block names as its picture; empty while it has none. */
export function pictureOf({ attributes }: Node): string {
  // A `url` that isn't a string counts as no picture, so callers can rely on string methods.
  const url = attributeOf(attributes, 'url');
  return typeof url === 'string' ? url : '';
}

/**
 * These signs would end or break an address between angle brackets: `>` becomes `%3E`.
 */
const encodeAngles = (address: string): string =>
  address.replace(/[<>\n\r]/g, (sign) => encodeURIComponent(sign));
