import { listFrom } from '~/editor/core/json_shape.ts';
import { type Node, nodeFromJson } from '~/editor/core/node.ts';
import { attributeIn } from './element_looks.ts';
import { inAppJsonAttribute } from './in_app_json.ts';
import { bodyOf, htmlToDocument, isElement } from './read_html.ts';

/** The blocks in copied HTML: the app's own as they were, or else what the page says. */
export function readClipboardHtml(html: string): { blocks: readonly Node[]; isOwn: boolean } {
  const own = html.includes(inAppJsonAttribute) ? ownBlocksIn(html) : [];
  if (own.length > 0) return { blocks: own, isOwn: true };
  return { blocks: htmlToDocument(html).root.children, isOwn: false };
}

/**
 * Any page could have written them, so they are read like a document from elsewhere: what this app doesn't know
 * stays as it is, and shows as not supported. None when they have the wrong shape.
 */
function ownBlocksIn(html: string): Node[] {
  const elements = bodyOf(html)?.childNodes.filter(isElement) ?? [];
  const [json] = elements.flatMap((element) => attributeIn(element, inAppJsonAttribute) ?? []);
  try {
    const blocks = listFrom(JSON.parse(json ?? '[]'), 'Copied blocks').map(nodeFromJson);
    return blocks.every((block) => isInPlace(block, 0)) ? blocks : [];
  } catch {
    return [];
  }
}

/** So deep copied blocks may be. */
const deepest = 200;

/** Nobody could reach the words of a cell outside of a table, or of a page in a page. */
const isInPlace = (node: Node, depth: number): boolean =>
  depth < deepest &&
  node.type !== 'page' &&
  (node.type === 'table/cell') === (node.parent?.type === 'table') &&
  node.children.every((child) => isInPlace(child, depth + 1));
