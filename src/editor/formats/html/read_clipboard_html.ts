import type { BlockTypes } from '~/editor/core/block_types.ts';
import { listFrom, recordFrom } from '~/editor/core/json_shape.ts';
import { deepestLevel } from '~/editor/core/levels.ts';
import { Node, type NodeJson, nodeFromJson } from '~/editor/core/node.ts';
import type { CopiedBlocks } from '../copied_blocks.ts';
import { attributeIn } from './element_looks.ts';
import { copyAttribute, inAppJsonAttribute } from './in_app_json.ts';
import { isMereText } from './mere_text.ts';
import { bodyOf, type Element, isElement, nodesWithin, parseHtml } from './parse_html.ts';
import { blocksIn, tableIn } from './read_html.ts';
import { lettersRead, sumOf } from './seen_letters.ts';
import { textsAt, withTexts } from './shown_texts.ts';
import { shownAttribute } from './write_html.ts';

/**
 * The blocks in copied HTML: the app's own as they were, or else what the page says. None when the plain text beside it
 * says as much, or more than could be read of a large page.
 */
export function readClipboardHtml(
  { html, text }: { html: string; text: string },
  types: BlockTypes,
): CopiedBlocks & { isOwn: boolean } {
  const page = parseHtml(html);
  const body = bodyOf(page);
  const own = ownIn(body);
  const blocks = own ? ownBlocksIn(own, types) : [];
  if (own && blocks.length > 0) {
    return { ...copyFactsIn(own), blocks, inPlaceOf: shownIn(own.element), isOwn: true };
  }
  const isInText = text !== '' && (!page.isWhole || (body !== undefined && isMereText(body, text)));
  return { blocks: isInText ? [] : blocksIn(page, text), isOwn: false };
}

/** What the app itself has written, in a page with these letters. */
type Own = {
  readonly element: Element;
  readonly facts: Readonly<Record<string, unknown>>;
  readonly letters: string;
};

/**
 * Undefined once somebody has changed the text in another program, as in the draft of a mail: then the page counts, and
 * not the blocks that are still stored in it.
 */
function ownIn(body: Element | undefined): Own | undefined {
  const isMarked = (element: Element) =>
    [inAppJsonAttribute, copyAttribute].some((name) => attributeIn(element, name) !== undefined);
  const element = body?.childNodes.filter(isElement).find(isMarked);
  if (!element) return undefined;
  const [facts, letters] = [factsIn(element), lettersRead(body!)];
  return facts.sum === undefined || facts.sum === sumOf(letters) ? { element, facts, letters } : undefined;
}

/**
 * Any page could have written them, so they are read like a document from elsewhere: what this app doesn't know
 * stays as it is, and shows as not supported. None when they have the wrong shape.
 */
function ownBlocksIn({ element, letters }: Own, types: BlockTypes): Node[] {
  try {
    const textAt = textsAt(letters);
    const json = JSON.parse(attributeIn(element, inAppJsonAttribute)!);
    const blocks = listFrom(json, 'Copied blocks').map((block) =>
      nodeFromJson(withTexts(block as NodeJson, textAt)),
    );
    return blocks.every((block) => isInPlace(block, types, 0)) ? blocks : [];
  } catch {
    return [];
  }
}

/** What was written in place of blocks that show what lies elsewhere: a table, or a picture. */
function shownIn(own: Element): Map<string, Node[]> {
  const found = new Map<string, Node[]>();
  for (const node of nodesWithin(own)) {
    const shown = isElement(node) && attributeIn(node, shownAttribute);
    if (shown) found.set(shown, node.tagName === 'img' ? pictureIn(node) : tableIn(node));
  }
  return found;
}

const pictureIn = (image: Element): Node[] => [
  new Node({ type: 'image', attributes: { url: attributeIn(image, 'src') ?? '' } }),
];

/** The words of the app's own blocks in the page, where its plain text has more than those. */
export function ownWordsIn(body: Element): string | undefined {
  const own = ownIn(body);
  return own && copyFactsIn(own).words;
}

function copyFactsIn({ facts, letters }: Own): Omit<CopiedBlocks, 'blocks'> {
  try {
    const words = textsAt(letters)(facts.words);
    const { start, end } = recordFrom(facts.openEnds ?? {}, 'The open ends of a copy');
    return {
      openEnds: { start: start === true, end: end === true },
      isTitle: facts.isTitle === true,
      wordsFor: listFrom(facts.wordsFor, 'The words of a copy').map((pair) => {
        const [shown, words] = listFrom(pair, 'What is shown, and its words');
        return [String(shown), String(textsAt(letters)(words))];
      }),
      words: typeof words === 'string' ? words : undefined,
      mark: facts.mark,
    };
  } catch {
    return {};
  }
}

function factsIn(element: Element): Record<string, unknown> {
  try {
    return recordFrom(JSON.parse(attributeIn(element, copyAttribute) ?? '{}'), 'What is known of a copy');
  } catch {
    return {};
  }
}

/** Nobody could reach the words of a page in a page, or in a frame that isn't whole. */
const isInPlace = (node: Node, types: BlockTypes, depth: number): boolean =>
  depth < deepestLevel &&
  node.type !== 'page' &&
  (!types.named(node.type)?.isFrame || types.of(node) !== null) &&
  node.children.every((child) => isInPlace(child, types, depth + 1));
