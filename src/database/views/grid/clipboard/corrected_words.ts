import { correctionsIn, type WordsPlace } from '~/base/writing/corrections.ts';
import { looksWithin, plainLooks } from '~/editor/formats/html/element_looks.ts';
import { type Element, isText, isUnread, nearest, nodesWithin } from '~/editor/formats/html/parse_html.ts';
import { isBlock } from '~/editor/formats/html/read_html.ts';

/** The struck words beside which others stand in their place, which a document only underlines. A cell can't strike them. */
export function correctedWords(body: Element): readonly Element[] {
  // Few sheets have any, and long ones have many cells to look at.
  if (![...nodesWithin(body)].some(({ nodeName }) => nodeName === 'del')) return [];
  return [...correctionsIn(wordsOf(body))];
}

function* wordsOf(body: Element): Iterable<WordsPlace<Element> | undefined> {
  const lineOf = nearest(isBlock);
  const struckAround = nearest(({ tagName }) => tagName === 'del');
  const newAround = nearest(({ tagName }) => /^(ins|u)$/.test(tagName));
  // Other programs put either into elements of its own, and words that nobody sees between them.
  for (const node of nodesWithin(body, isUnseen)) {
    const place = { line: lineOf(node), struck: struckAround(node), isNew: newAround(node) !== undefined };
    if (node.nodeName === 'br') yield undefined;
    if (isText(node) && node.value.trim()) yield place;
  }
}

const isUnseen = (element: Element): boolean =>
  isUnread(element) || looksWithin(element, plainLooks).isHidden === true;
