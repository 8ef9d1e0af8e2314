import type { BlockTypes } from '~/editor/core/block_types.ts';
import type { Node } from '~/editor/core/node.ts';
import { isEmptyLine, paragraphNode } from '~/editor/core/node_builders.ts';
import { readClipboardHtml } from '~/editor/formats/html/read_clipboard_html.ts';

export { storePictures } from './store_pictures.ts';

/** What a paste of HTML brings, without empty lines around it. */
export function pastedBlocks(content: { html: string; text: string }, types: BlockTypes): readonly Node[] {
  const { blocks, isOwn } = readClipboardHtml(content, types);
  if (isOwn) return blocks;
  const known = blocks.flatMap((block) => asKnown(block, types));
  const first = known.findIndex((block) => !isEmptyLine(block));
  const last = known.findLastIndex((block) => !isEmptyLine(block));
  return first < 0 ? [] : known.slice(first, last + 1);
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
