import { attributeOf } from '~/editor/core/attributes.ts';
import type { Node } from '~/editor/core/node.ts';
import { setShown } from '~/editor/formats/html/write_html.ts';
import { addressWithPicture } from '~/platform/pictures/picture_in_address.ts';
import { largestPicture } from '~/platform/pictures/picture_limits.ts';
import { isStoredPicture, readStoredPicture } from '~/platform/pictures/picture_store.ts';
import { smallerPicture } from '~/platform/pictures/smaller_picture.ts';

/** What a clipboard takes of pictures, in bytes. */
const room = 2 * largestPicture;
/** So many at once: a photo needs fifty megabytes while it's made smaller. */
const atOnce = 4;

/** The picture of the device's own that a block shows. Nobody else can read it. */
export function ownPictureOf({ type, attributes }: Node): string | null {
  const url = type === 'image' ? attributeOf(attributes, 'url') : null;
  return typeof url === 'string' && isStoredPicture(url) ? url : null;
}

/**
 * Puts the device's own pictures into the blocks, smaller ones in place of the largest where these are too much for a
 * clipboard. Answers whether all are there.
 */
export async function putPicturesInto(blocks: readonly Node[], signal: AbortSignal): Promise<boolean> {
  const all = await Promise.all(blocks.flatMap(within).map(withPicture));
  const found = all.filter((one) => one !== null);
  const size = found.reduce((sum, { picture }) => sum + picture.size, 0);
  const share = size > room ? room / found.length : room;
  const waiting = found.values();
  let left = room;
  let isWhole = true;
  const putIn = async () => {
    for (const { block, name, picture } of waiting) {
      const fitting =
        picture.size > share && !signal.aborted
          ? await smallerPicture(picture, share).catch(() => picture)
          : picture;
      if (fitting.size > left || signal.aborted) {
        isWhole = false;
        continue;
      }
      left -= fitting.size;
      setShown(block, name);
      block.updateAttributes({ url: await addressWithPicture(fitting) });
    }
  };
  await Promise.all(Array.from({ length: atOnce }, putIn));
  return isWhole;
}

const within = (block: Node): Node[] => [block, ...block.children.flatMap(within)];

async function withPicture(block: Node) {
  const name = ownPictureOf(block);
  const picture = name && (await readStoredPicture(name));
  return name && picture ? { block, name, picture } : null;
}
