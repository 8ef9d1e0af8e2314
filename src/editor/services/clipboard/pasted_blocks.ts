/*
 * Turns clipboard HTML into blocks that this editor can hold, along one of two paths. Blocks of
 * the app's own keep their structure: `fromStranger` rewrites some of their text objects unless
 * `isLastMark` accepts the mark, then `withoutLost` swaps what can't be found here. Blocks from
 * elsewhere go through `asKnown`, which breaks unknown kinds into paragraphs, and lose the empty
 * lines at both ends. All helpers walk nested blocks recursively.
 */
import { attributeOf, copyAttributes } from '~/editor/core/attributes.ts';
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
    return { ...copied, blocks: await withoutLost(blocks, copied, types) };
  }
  const known = copied.blocks.flatMap((block) => asKnown(block, types));
  // Empty lines between others stay: of empty, "a", empty, "b", empty, the indexes are 1 and 3,
  // and the middle three are kept.
  const first = known.findIndex((block) => !isEmptyLine(block));
  const last = known.findLastIndex((block) => !isEmptyLine(block));
  return { blocks: first < 0 ? [] : known.slice(first, last + 1) };
}

/** Puts what other programs get in place of what is gone by now, or belongs to somebody else. */
async function withoutLost(
  blocks: readonly Node[],
  copied: Omit<CopiedBlocks, 'blocks'>,
  types: BlockTypes,
): Promise<Node[]> {
  const wordsFor = new Map(copied.wordsFor);
  const all = blocks.map(async (block) => {
    const type = types.named(block.type);
    const others = type?.shows && copied.inPlaceOf?.get(type.shows(block));
    // A type without `isThere` counts as lost as soon as the copy holds a replacement for what it
    // shows. Without a replacement the block stays, lost or not.
    const isLost = others && !(await type.isThere?.(block));
    const [other] = others ?? [];
    // A replacement of another type takes the place of the whole block, children included; an
    // empty one removes it. One of the same type only lends its attributes below, so the block
    // keeps its children and its other attributes.
    if (isLost && other?.type !== block.type) return others;
    const delta =
      block.delta && wordsFor.size > 0 && (await withoutLostObjects(block.delta, wordsFor, types));
    return [
      block.copyWith({
        attributes: {
          ...block.attributes,
          ...(isLost && other!.attributes),
          ...(delta && { delta: delta.toJson() }),
        },
        children: await withoutLost(block.children, copied, types),
      }),
    ];
  });
  return (await Promise.all(all)).flat();
}

async function withoutLostObjects(
  text: Delta,
  wordsFor: ReadonlyMap<string, string>,
  types: BlockTypes,
): Promise<Delta> {
  const runs = text.operations.filter(isInsert).map(async (run) => {
    for (const { attribute, shows, isThere } of types.textObjects) {
      const shown = shows?.(attributeOf(run.attributes, attribute));
      const words = shown === undefined ? undefined : wordsFor.get(shown);
      // An object stays as it is when the copy has no words for it or when it is still there.
      if (words === undefined || (await isThere?.(shown!))) continue;
      const { [attribute]: _, ...looks } = run.attributes!;
      // Each character of the run stands for one object, so a run of length 2 gets its words
      // twice. The other attributes stay, so the words look like the text around them.
      return makeInsert(words.repeat(run.insert.length), looks);
    }
    return run;
  });
  return new Delta().addAll(await Promise.all(runs));
}

/** The block without what mustn't come from other devices or programs, such as a reminder. */
function fromStranger(block: Node, types: BlockTypes): Node {
  const objects = types.textObjects.filter((object) => object.fromStranger);
  const runs = block.delta?.operations.filter(isInsert).map((run) => {
    const attributes = copyAttributes(run.attributes);
    for (const { attribute, fromStranger: left } of objects) {
      // Without this check, text that never had the attribute would get one.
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
  // Looks are dropped here. A block with the text "a\nb" and one known child becomes three blocks
  // side by side; one without a delta leaves just its children.
  const lines = block.delta?.toPlainText().split('\n') ?? [];
  return [
    ...lines.map((text) => paragraphNode({ text })),
    ...block.children.flatMap((child) => asKnown(child, types)),
  ];
}
