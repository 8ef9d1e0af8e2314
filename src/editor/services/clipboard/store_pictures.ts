import { attributeOf, textUnder } from '~/editor/core/attributes.ts';
import type { Node } from '~/editor/core/node.ts';
import { pictureAttributes } from '~/editor/core/node_builders.ts';
import { lostPicture } from '~/editor/formats/address.ts';
import { pictureInAddress } from '~/platform/pictures/picture_in_address.ts';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { addPicture } from '~/ui_kit/pictures/add_picture.ts';

/**
 * Puts whole pictures, which pasted blocks can hold in place of an address, into the app's own store. One that can't be
 * stored is left out, and the person is told. Where only the other program has the picture, its block stays and shows
 * that it is missing, unless the clipboard has the picture itself, too (`comesItself`).
 */
export async function storePictures(blocks: readonly Node[], comesItself: boolean): Promise<Node[]> {
  const refused = new Set<string>();
  const lost = (block: Node) =>
    comesItself ? null : block.copyWith({ attributes: { ...block.attributes, url: lostPicture } });
  const storeIn = async (block: Node): Promise<Node | null> => {
    const source = block.type === 'image' ? textUnder(block.attributes, 'url') : '';
    if (source === lostPicture) return lost(block);
    if (!/^(data|blob):/i.test(source)) {
      return holdsPicture(block) ? block.copyWith({ children: await storeAll(block.children) }) : block;
    }
    const content = /^blob:/i.test(source) ? await heldByBrowser(source) : pictureInAddress(source);
    if (!content) return lost(block);
    const picture = await addPicture(content);
    if (picture.kind === 'failure') {
      refused.add(picture.failure);
      return null;
    }
    // Pages keep things apart with pictures of a single dot.
    if (Math.max(picture.value.width, picture.value.height) < 3) return null;
    const own = pictureAttributes(picture.value);
    // It keeps the size that it had in the page.
    const width = attributeOf(block.attributes, 'width') ?? own.width;
    return block.copyWith({ attributes: { ...block.attributes, ...own, width } });
  };
  const storeAll = async (all: readonly Node[]): Promise<Node[]> => {
    const stored: Node[] = [];
    for (const block of all) stored.push(...[await storeIn(block)].filter((one) => one !== null));
    return stored;
  };
  const stored = await storeAll(blocks);
  for (const reason of refused) showMessage(reason);
  return stored;
}

/** Safari holds the pictures from another program's text, for this page alone. Null for those of other pages. */
const heldByBrowser = (address: string): Promise<Blob | null> =>
  fetch(address)
    .then((answer) => answer.blob())
    .catch(() => null);

const holdsPicture = (block: Node): boolean =>
  block.children.some((child) => child.type === 'image' || holdsPicture(child));
