import type { BlockTypes } from '~/editor/core/block_types.ts';
import { element } from '~/editor/core/html_node.ts';
import type { Node } from '~/editor/core/node.ts';
import { blocksToHtml, htmlText } from './write_html.ts';

/** Holds the blocks themselves in copied HTML: no browser carries a form that it doesn't know. */
export const inAppJsonAttribute = 'data-in-app-json';

export function blocksToClipboardHtml(blocks: readonly Node[], types: BlockTypes): string {
  const json = JSON.stringify(blocks.map((block) => block.toJson()));
  return htmlText([element('div', blocksToHtml(blocks, types), { [inAppJsonAttribute]: json })]);
}
