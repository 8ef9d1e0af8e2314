import { copyAttributes } from '~/editor/core/attributes.ts';
import type { BlockTypes } from '~/editor/core/block_types.ts';
import { Delta } from '~/editor/core/delta.ts';
import type { Node } from '~/editor/core/node.ts';
import { isEmptyLine, paragraphNode } from '~/editor/core/node_builders.ts';
import { isInsert, makeInsert } from '~/editor/core/text_operation.ts';
import type { CopiedBlocks } from '~/editor/formats/copied_blocks.ts';
import { readClipboardHtml } from '~/editor/formats/html/read_clipboard_html.ts';
import { isLastMark } from '~/platform/clipboard.ts';

export { storePictures } from './store_pictures.ts';

/** What a paste of HTML brings, without empty lines around it. */
export async function pastedBlocks(
  content: { html: string; text: string },
  types: BlockTypes,
): Promise<CopiedBlocks> {
  const { isOwn, ...copied } = readClipboardHtml(content, types);
  if (isOwn) {
    const isKnown = await isLastMark(copied.mark);
    const blocks = isKnown ? copied.blocks : copied.blocks.map((block) => fromStranger(block, types));
    return {
      ...copied,
      blocks: copied.inPlaceOf?.size ? await withoutLost(blocks, copied.inPlaceOf, types) : blocks,
    };
  }
  const known = copied.blocks.flatMap((block) => asKnown(block, types));
  const first = known.findIndex((block) => !isEmptyLine(block));
  const last = known.findLastIndex((block) => !isEmptyLine(block));
  return { blocks: first < 0 ? [] : known.slice(first, last + 1) };
}

/** What a block shows may be gone by now, or somebody else's: then comes what other programs get of it. */
async function withoutLost(
  blocks: readonly Node[],
  inPlaceOf: CopiedBlocks['inPlaceOf'],
  types: BlockTypes,
): Promise<Node[]> {
  const all = blocks.map(async (block) => {
    const type = types.named(block.type);
    const others = type?.shows && inPlaceOf?.get(type.shows(block));
    if (others && !(await type.isThere?.(block))) return others;
    return [block.copyWith({ children: await withoutLost(block.children, inPlaceOf, types) })];
  });
  return (await Promise.all(all)).flat();
}

/** The block without what nobody but the person may bring into a text, such as a reminder. */
function fromStranger(block: Node, types: BlockTypes): Node {
  const objects = types.textObjects.filter((object) => object.fromStranger);
  const runs = block.delta?.operations.filter(isInsert).map((run) => {
    const attributes = copyAttributes(run.attributes);
    for (const { attribute, fromStranger: left } of objects) {
      if (Object.hasOwn(attributes, attribute)) attributes[attribute] = left!(attributes[attribute]);
    }
    return makeInsert(run.insert, attributes);
  });
  return block.copyWith({
    ...(runs && { attributes: { ...block.attributes, delta: new Delta(runs).toJson() } }),
    children: block.children.map((child) => fromStranger(child, types)),
  });
}

/** A block of a kind that this app can't make is pasted as its lines. */
function asKnown(block: Node, types: BlockTypes): Node[] {
  if (types.named(block.type)) {
    const children = block.children.flatMap((child) => asKnown(child, types));
    // A cell always has a line to write in.
    return [block.copyWith({ children: children[0] || !types.isCell(block) ? children : [paragraphNode()] })];
  }
  const lines = block.delta?.toPlainText().split('\n') ?? [];
  return [
    ...lines.map((text) => paragraphNode({ text })),
    ...block.children.flatMap((child) => asKnown(child, types)),
  ];
}
