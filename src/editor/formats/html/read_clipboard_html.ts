import type { BlockTypes } from '~/editor/core/block_types.ts';
import { listFrom } from '~/editor/core/json_shape.ts';
import { deepestLevel } from '~/editor/core/levels.ts';
import { type Node, nodeFromJson } from '~/editor/core/node.ts';
import { attributeIn } from './element_looks.ts';
import { inAppJsonAttribute } from './in_app_json.ts';
import { bodyOf, type HtmlPage, isElement, parseHtml } from './parse_html.ts';
import { blocksIn } from './read_html.ts';

/**
 * The blocks in copied HTML: the app's own as they were, or else what the page says. None when the page is too large
 * and its words have come as a text, too: that one is whole.
 */
export function readClipboardHtml(
  { html, text }: { html: string; text: string },
  types: BlockTypes,
): { blocks: readonly Node[]; isOwn: boolean } {
  const page = parseHtml(html);
  const own = ownBlocksIn(page, types);
  if (own.length > 0) return { blocks: own, isOwn: true };
  return { blocks: page.isWhole || !text ? blocksIn(page) : [], isOwn: false };
}

/**
 * Any page could have written them, so they are read like a document from elsewhere: what this app doesn't know
 * stays as it is, and shows as not supported. None when they have the wrong shape.
 */
function ownBlocksIn(page: HtmlPage, types: BlockTypes): Node[] {
  const elements = bodyOf(page)?.childNodes.filter(isElement) ?? [];
  const [json] = elements.flatMap((element) => attributeIn(element, inAppJsonAttribute) ?? []);
  try {
    const blocks = listFrom(JSON.parse(json ?? '[]'), 'Copied blocks').map(nodeFromJson);
    return blocks.every((block) => isInPlace(block, types, 0)) ? blocks : [];
  } catch {
    return [];
  }
}

/** Nobody could reach the words of a page in a page, or in a frame that isn't whole. */
const isInPlace = (node: Node, types: BlockTypes, depth: number): boolean =>
  depth < deepestLevel &&
  node.type !== 'page' &&
  (!types.named(node.type)?.isFrame || types.of(node) !== null) &&
  node.children.every((child) => isInPlace(child, types, depth + 1));
