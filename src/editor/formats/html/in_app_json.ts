import type { BlockTypes } from '~/editor/core/block_types.ts';
import { element } from '~/editor/core/html_node.ts';
import type { CopiedBlocks } from '../copied_blocks.ts';
import { sumOfWritten } from './sum_of_words.ts';
import { blocksToHtml, htmlText } from './write_html.ts';

/** Holds the blocks themselves in copied HTML: no browser carries a form that it doesn't know. */
export const inAppJsonAttribute = 'data-in-app-json';
/** Holds what else is known of them. */
export const copyAttribute = 'data-copy';

/** `written` are the same blocks with more in them, for other programs. */
export function blocksToClipboardHtml(
  { blocks, ...copy }: CopiedBlocks,
  types: BlockTypes,
  written = blocks,
): string {
  const content = blocksToHtml(written, types);
  const attributes = {
    [inAppJsonAttribute]: JSON.stringify(blocks.map((block) => block.toJson())),
    [copyAttribute]: JSON.stringify({ ...copy, sum: sumOfWritten(content) }),
  };
  return htmlText([element('div', content, attributes)]);
}
