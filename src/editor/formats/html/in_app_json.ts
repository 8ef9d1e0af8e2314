import type { BlockTypes } from '~/editor/core/block_types.ts';
import { element, type HtmlNode } from '~/editor/core/html_node.ts';
import type { CopiedBlocks } from '../copied_blocks.ts';
import { mostElements } from './parse_html.ts';
import { lettersWritten, sumOf } from './seen_letters.ts';
import { placesIn, withTexts } from './shown_texts.ts';
import { blocksToHtml, htmlText } from './write_html.ts';

/** Holds the blocks themselves in copied HTML: no browser carries a form that it doesn't know. */
export const inAppJsonAttribute = 'data-in-app-json';
/** Holds the rest of `CopiedBlocks`, and a checksum of the letters. */
export const copyAttribute = 'data-copy';

/** `written` are the same blocks with more in them, for other programs. */
export function blocksToClipboardHtml(
  { blocks, words, wordsFor, ...copy }: CopiedBlocks,
  types: BlockTypes,
  written = blocks,
): string {
  const content = blocksToHtml(written, types);
  const letters = lettersWritten(content);
  // Of a larger page, only a part is read when it is pasted. There, the blocks keep their texts.
  const isRead = countElements(content) < mostElements / 2;
  const hider = () => (isRead ? placesIn(letters) : (text: string) => text);
  const hide = hider();
  const attributes = {
    [inAppJsonAttribute]: JSON.stringify(blocks.map((block) => withTexts(block.toJson(), hide))),
    [copyAttribute]: JSON.stringify({
      ...copy,
      sum: isRead ? sumOf(letters) : undefined,
      words: words && hider()(words),
      wordsFor: wordsFor?.map(([shown, words]) => [shown, hider()(words)]),
    }),
  };
  return htmlText([element('div', content, attributes)]);
}

const countElements = (nodes: readonly HtmlNode[]): number =>
  nodes.reduce(
    (count, node) => (typeof node === 'string' ? count : count + 1 + countElements(node.content)),
    0,
  );
