import { looksWithin, plainLooks } from '~/editor/formats/html/element_looks.ts';
import {
  type Element,
  type HtmlChild,
  isText,
  isUnread,
  nearest,
  nodesWithin,
} from '~/editor/formats/html/parse_html.ts';
import { isBlock } from '~/editor/formats/html/read_html.ts';

/**
 * The struck words beside which others stand in their place, which a document only underlines. A cell can't strike them
 * through: "12" in place of "10" would be 1012.
 */
export function correctedWords(body: Element): readonly Element[] {
  // Few sheets have any, and long ones have many cells to look at.
  if (![...nodesWithin(body)].some(({ nodeName }) => nodeName === 'del')) return [];
  const lineOf = nearest(isBlock);
  const struckAround = nearest(({ tagName }) => tagName === 'del');
  const newAround = nearest(({ tagName }) => /^(ins|u)$/.test(tagName));
  const placeOf = (node: HtmlChild) => ({
    line: lineOf(node),
    struck: struckAround(node),
    isNew: newAround(node) !== undefined,
  });
  const corrected = new Set<Element>();
  let last: ReturnType<typeof placeOf> | undefined;
  // Other programs put either into elements of its own, and words that nobody sees between them.
  for (const node of nodesWithin(body, isUnseen)) {
    const place = placeOf(node);
    if (node.nodeName === 'br') last = undefined;
    if (!isText(node) || !node.value.trim()) continue;
    if (last && last.line === place.line && last.isNew !== place.isNew) {
      const { struck } = place.isNew ? last : place;
      if (struck) corrected.add(struck);
    }
    last = place;
  }
  return [...corrected];
}

const isUnseen = (element: Element): boolean =>
  isUnread(element) || looksWithin(element, plainLooks).isHidden === true;
